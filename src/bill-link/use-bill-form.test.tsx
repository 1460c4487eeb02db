import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { deferred } from '../../tests/deferred';
import { useSaving } from '../kit/use-saving';
import { hasUnsaved } from '../lib/leaving';
import { readBillDraft } from './bill-draft';
import { newBillLine } from './bill-form';
import type { BillLinkState } from './bill-link';
import { type BillAction, useBillForm } from './use-bill-form';

vi.mock('../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));
afterEach(() => {
  sessionStorage.clear();
  vi.unstubAllGlobals();
});

const FILE = { id: 1, filename: 'oak.pdf' };

/** The form of a link whose server keeps its answer back until `answer` is called. */
function openForm(files = [FILE]) {
  const { promise, resolve } = deferred<Response>();
  const fetch = vi.fn(() => promise);
  vi.stubGlobal('fetch', fetch);
  const link = { lines: [], files } as unknown as BillLinkState;
  const opened = { link, isBackFromBank: false, extracts: false };
  const { result } = renderHook(() => useBillForm('t', opened, useSaving<BillAction>(), () => {}));
  async function answer(body: object) {
    await vi.waitFor(() => expect(fetch).toHaveBeenCalled());
    await act(async () => resolve(Response.json(body)));
  }
  return { form: result, answer };
}

it('what is typed while the bank opens is there on the way back', async () => {
  const { form, answer } = openForm();
  act(() => void form.current.connectBank(false));
  act(() => form.current.change({ notes: 'Call first' }));
  expect(hasUnsaved()).toBe(false);
  await answer({ url: '' });
  expect(readBillDraft('t')?.notes).toBe('Call first');
});

it('a bill is not left without a word once something was typed', () => {
  const { form } = openForm();
  expect(hasUnsaved()).toBe(false);
  act(() => form.current.change({ notes: 'Call first' }));
  expect(hasUnsaved()).toBe(true);
});

it('the lines of a file leave those that were typed while it was read', async () => {
  const { form, answer } = openForm();
  act(() => void form.current.fillLinesFromFile(FILE));
  act(() => form.current.change({ lines: [newBillLine('Typed', '5'), newBillLine('Typed too', '6')] }));
  await answer({ lines: ['Read', 'Read too'].map((description) => ({ description, amount: '1,200.00' })) });
  const descriptions = () => form.current.form.lines.map((line) => line.description);
  await expect.poll(descriptions).toEqual(['Read', 'Read too', 'Typed', 'Typed too']);
});

it('a file whose answer was lost is listed once after the next try', async () => {
  const { form } = openForm();
  let gone = 2;
  vi.stubGlobal('fetch', async () => {
    if (gone-- > 0) throw new TypeError('Failed to fetch');
    return Response.json({ files: [FILE, { id: 2, filename: 'elm.pdf' }] });
  });
  const attach = () => act(() => form.current.attachBillFiles([new File(['x'], 'elm.pdf')]));
  await attach();
  await attach();
  expect(form.current.files.map(({ id }) => id)).toEqual([1, 2]);
});

it('takes the middle one of three files off the bill', async () => {
  const [first, middle, last] = [FILE, { id: 2, filename: 'elm.pdf' }, { id: 3, filename: 'ash.pdf' }] as const;
  const { form, answer } = openForm([first, middle, last]);
  act(() => void form.current.removeAttachedFile(middle));
  await answer({});
  await expect.poll(() => form.current.files).toEqual([first, last]);
});
