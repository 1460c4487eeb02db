import { expect, it, vi } from 'vitest';
import { openWorkspace, settled } from '../../../tests/open-workspace';
import { liveNumber } from '../../state/ids';
import { reload } from '../lists/loader';
import type { Workspace } from '../state';
import { runRecordAction } from './record-actions';
import { deleteWorkWithConfirm } from './works';

it('asks to save the documents of a project before it is deleted, if it has some', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  const ask = vi.fn((_question: string) => false);
  vi.stubGlobal('confirm', ask);
  const works = w.getState().lists.works.value;
  await deleteWorkWithConfirm(w, works.find(({ documents }) => documents.length > 0)?.id ?? '');
  await deleteWorkWithConfirm(w, works.find(({ documents }) => documents.length === 0)?.id ?? '');
  expect(ask.mock.calls.map(([question]) => question.split('\n\n')[1])).toEqual([
    'Its documents may go too: first download those that you need. This cannot be undone.',
    'This cannot be undone.',
  ]);
});

const deleteInvoice = (w: Workspace, id: string) => runRecordAction(w, { type: 'delete_invoice', id });

it.each([
  ['invoices', 'total', deleteInvoice],
  ['works', 'value', deleteWorkWithConfirm],
] as const)(
  'one of the %s is deleted at the second press, also if the list goes on telling another %s',
  async (list, field, remove) => {
    const { w } = await openWorkspace('ana@x.co', '/app/work');
    const id = w.getState().lists[list].value.find(({ canDelete }) => canDelete)?.id ?? '';
    const answerOf = fetch;
    vi.stubGlobal('confirm', () => true);
    vi.stubGlobal('fetch', async (path: string, ask: RequestInit) => {
      const answer = await answerOf(path, ask);
      const isReadAlone = path === `/${list}/${liveNumber(id)}` && ask.method !== 'DELETE';
      return isReadAlone ? Response.json({ ...(await answer.json()), [field]: 7 }) : answer;
    });
    await remove(w, id);
    expect(w.getState().notice?.message).toMatch(/has changed since you opened it/);
    reload(w, list);
    await settled();
    await remove(w, id);
    expect(w.getState().notice?.message).toMatch(/deleted$/);
  },
);
