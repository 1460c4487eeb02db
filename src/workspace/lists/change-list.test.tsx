import { expect, it } from 'vitest';
import { openWorkspace, settled } from '../../../tests/open-workspace';
import { liveNumber } from '../../state/ids';
import { patchWork } from '../../work/work-api';
import { showFound } from './change-list';
import { reload } from './loader';

it('keeps what a press has found until the list tells something new', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  const getToken = w.getState().server?.getToken as () => Promise<string>;
  const [{ id, name } = { id: '', name: '' }] = w.getState().lists.works.value;
  async function nameAfterReload() {
    reload(w, 'works');
    await settled();
    return w.getState().lists.works.value.find((work) => work.id === id)?.name;
  }
  showFound(w, 'works', id, { name: 'Menus' });
  expect(await nameAfterReload()).toBe('Menus');
  await patchWork(liveNumber(id), { name: 'Menus' }, getToken);
  expect(await nameAfterReload()).toBe('Menus');
  await patchWork(liveNumber(id), { name }, getToken);
  expect(await nameAfterReload()).toBe(name);
});
