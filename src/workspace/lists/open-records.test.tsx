import { expect, it } from 'vitest';
import { asked, openWorkspace, settled } from '../../../tests/open-workspace';
import { patchCompany } from '../../companies/company-api';
import { toPlatformCompany } from '../../companies/company-list';
import { liveId, liveNumber } from '../../state/ids';
import { createWork } from '../../work/work-api';
import { takeCompany } from '../actions/companies';
import { go } from '../place/go';
import { openWork } from '../place/steps';
import { openWorkShown } from './shown';

it('finds a record that is newer than its list, and looks once for one that is gone', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  const getToken = w.getState().server?.getToken as () => Promise<string>;
  const { id } = await createWork({ name: 'Menus', company_id: null }, getToken);
  go(w, openWork(liveId(id)));
  expect(w.getState().lists.works.state).toBe('loading');
  await settled();
  expect(openWorkShown(w.getState())?.name).toBe('Menus');

  asked.length = 0;
  go(w, openWork('live-999999'));
  await settled();
  expect(asked.filter((request) => request === 'GET /works')).toHaveLength(1);
  expect(w.getState().lists.works.state).toBe('ready');
});

it('shows the new name of a client on its projects and invoices', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  const getToken = w.getState().server?.getToken as () => Promise<string>;
  const companyId = w.getState().lists.invoices.value[0]?.companyId ?? '';
  const saved = await patchCompany(liveNumber(companyId), { name: 'Wren Oy' }, getToken);
  takeCompany(w, toPlatformCompany(saved));
  await settled();
  const { works, invoices } = w.getState().lists;
  const names = [...works.value, ...invoices.value]
    .filter((row) => row.companyId === companyId)
    .map(({ companyName }) => companyName);
  expect(new Set(names)).toEqual(new Set(['Wren Oy']));
});
