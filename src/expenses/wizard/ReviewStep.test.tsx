import { fireEvent, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { strToU8, zipSync } from 'fflate';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { findBrokenFields } from '../../../tests/broken-fields';
import { deferred } from '../../../tests/deferred';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { ConfirmHost } from '../../kit/pop-ups/ConfirmHost';
import { turnPage } from '../../lib/leaving';
import type { TokenGetter } from '../../lib/requests/api';
import {
  attachExpenseReceipt,
  extractExpenseReport,
  getExpenseReport,
  listExpenseReports,
  saveExpenseReview,
  uploadExpenseReceipt,
} from '../expense-api';
import type { ExpenseReport, ReceiptReviewRow } from '../expense-report';
import { ReviewStep } from './ReviewStep';
import { listOf, reviewOf, rowsOf } from './receipt-review';
import { useReceiptUploads } from './use-receipt-uploads';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

let standIn: ReturnType<typeof createStandIn>;
beforeEach(() => {
  standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask)),
  );
  return () => vi.unstubAllGlobals();
});

const onDone = vi.fn();
const onSavedForLater = vi.fn();
function Review({ report, getToken }: { report: ExpenseReport; getToken: TokenGetter }) {
  const uploads = useReceiptUploads(getToken);
  return (
    <>
      <ReviewStep
        report={report}
        uploads={uploads}
        getToken={getToken}
        onDone={onDone}
        onSavedForLater={onSavedForLater}
        onCancel={() => {}}
      />
      <ConfirmHost />
    </>
  );
}

const textFile = (name: string, ...lines: string[]) => new File([lines.join('\n')], name, { type: 'text/plain' });
const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString().slice(0, 10);

/** Opens the review of the demo's report, with a lunch of $31.20 and a taxi of $18.00, after adding `files` to it. */
async function open(...files: File[]) {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const { id = 0 } = (await listExpenseReports(getToken)).find(({ number }) => number === 'EXP-106') ?? {};
  const stored = () => getExpenseReport(id, getToken);
  /** What the claimant does on the phone. */
  async function add(...added: File[]) {
    for (const file of added)
      await attachExpenseReceipt(id, (await uploadExpenseReceipt(id, file, getToken)).id, getToken);
    if (added.length > 0) await extractExpenseReport(id, getToken);
  }
  async function correct(name: string, changes: Partial<ReceiptReviewRow>) {
    const now = await stored();
    const review = reviewOf(now, rowsOf(now));
    const receipts = review.receipts.map((row) => (row.filename === name ? { ...row, ...changes } : row));
    await saveExpenseReview(id, { ...review, receipts }, getToken);
  }
  await add(...files);
  render(<Review report={await stored()} getToken={getToken} />);
  return { stored, add, correct };
}

const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));
const row = async (name: string) => within(await screen.findByRole('listitem', { name }));
async function type(name: string, label: string, text: string) {
  const field = (await row(name)).getByLabelText(label);
  await userEvent.clear(field);
  await userEvent.type(field, text);
}

it('shows what was added and corrected on the phone before it claims it', async () => {
  const { stored, add, correct } = await open();
  await type('Cafe Marlin.pdf', 'Merchant', 'Marlin');
  await add(textFile('hotel.txt', 'Hotel Brindle', 'Total 300.00'));
  await correct('Cafe Marlin.pdf', { amount: 13.2, amount_usd: 13.2 });
  await press('Confirm and create Excel');
  await screen.findByText('This report has changed since you opened it. Look at it again.');
  await screen.findByText('3 included · est. $331.20');
  expect(onDone).not.toHaveBeenCalled();
  await press('Confirm and create Excel');
  await expect.poll(() => onDone.mock.calls.length).toBe(1);
  const { total_usd, review } = await stored();
  expect([total_usd, review?.receipts?.[0]]).toMatchObject([331.2, { merchant: 'Marlin', amount_usd: 13.2 }]);
});

it('claims a receipt whose date was misread as too old, once its date is right', async () => {
  const { stored } = await open(textFile('hotel.txt', 'Hotel Brindle', daysAgo(400), 'Total 300.00'));
  await screen.findByText('2 included · est. $49.20');
  const hotel = await row('hotel.txt');
  expect(hotel.getByLabelText<HTMLInputElement>('Merchant').disabled).toBe(true);
  fireEvent.change(hotel.getByLabelText('Date'), { target: { value: daysAgo(4) } });
  await type('Cafe Marlin.pdf', 'Merchant', 'Marlin');
  await screen.findByText('3 included · est. $349.20', {}, { timeout: 3000 });
  expect(hotel.queryByText('Older than 60 days')).toBeNull();
  await press('Confirm and create Excel');
  await expect.poll(async () => (await stored()).total_usd).toBe(349.2);
});

it('goes on while a date is judged: another correction is judged after it, and the page can be left', async () => {
  await open(textFile('hotel.txt', 'Hotel Brindle', daysAgo(400), 'Total 300.00'));
  const date = (await row('hotel.txt')).getByLabelText('Date');
  const { fetch } = globalThis;
  const [asked, answer] = [deferred(), deferred()];
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    if (request[1]?.method === 'PUT') {
      asked.resolve();
      await answer.promise;
    }
    return fetch(...request);
  });
  fireEvent.change(date, { target: { value: daysAgo(300) } });
  await asked.promise;
  fireEvent.change(date, { target: { value: daysAgo(4) } });
  await new Promise((pause) => setTimeout(pause, 1200));
  const onLeft = vi.fn();
  turnPage(onLeft);
  await press('Leave');
  await expect.poll(() => onLeft.mock.calls.length).toBe(1);
  answer.resolve();
  await screen.findByText('3 included · est. $349.20', {}, { timeout: 3000 });
  expect(await findBrokenFields()).toEqual([]);
});

it('judges a date again that is typed again after the server has failed', async () => {
  await open(textFile('hotel.txt', 'Hotel Brindle', daysAgo(400), 'Total 300.00'));
  const date = (await row('hotel.txt')).getByLabelText('Date');
  const { fetch } = globalThis;
  let isUp = false;
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) =>
    isUp || request[1]?.method !== 'PUT' ? fetch(...request) : Response.json({ detail: 'Busy.' }, { status: 500 }),
  );
  fireEvent.change(date, { target: { value: daysAgo(4) } });
  await screen.findByText('Busy.', {}, { timeout: 3000 });
  isUp = true;
  fireEvent.change(date, { target: { value: '' } });
  fireEvent.change(date, { target: { value: daysAgo(4) } });
  await screen.findByText('3 included · est. $349.20', {}, { timeout: 3000 });
});

it('can be saved after a receipt was added while a date is judged', async () => {
  const { stored } = await open(textFile('hotel.txt', 'Hotel Brindle', daysAgo(400), 'Total 300.00'));
  const date = (await row('hotel.txt')).getByLabelText('Date');
  const { fetch } = globalThis;
  const [judging, answer] = [deferred(), deferred()];
  let isFirst = true;
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    const response = await fetch(...request);
    if (request[1]?.method === 'PUT' && isFirst) {
      isFirst = false;
      judging.resolve();
      await answer.promise;
    }
    return response;
  });
  // The date is changed last: a machine too slow for the pause after it would find "Add receipts" turned off.
  await press('Add receipts');
  await userEvent.upload(await screen.findByLabelText('Receipt files'), textFile('taxi.txt', 'Taxi', 'Total 8.00'));
  fireEvent.change(date, { target: { value: daysAgo(4) } });
  await judging.promise;
  await press('Upload and extract');
  await row('taxi.txt');
  answer.resolve();
  await screen.findByText('4 included · est. $357.20');
  await press('Save for later');
  await expect.poll(async () => (await stored()).total_usd).toBe(357.2);
  await expect.poll(() => onSavedForLater.mock.calls.length).toBe(1);
});

it('keeps a receipt whose date was corrected right before "Save for later"', async () => {
  const { stored } = await open(textFile('hotel.txt', 'Hotel Brindle', daysAgo(400), 'Total 300.00'));
  fireEvent.change((await row('hotel.txt')).getByLabelText('Date'), { target: { value: daysAgo(4) } });
  await press('Save for later');
  await expect.poll(async () => (await stored()).total_usd).toBe(349.2);
});

it('leaves out a receipt that is added again, and takes those that differ or that nobody could read', async () => {
  const photos = [textFile('image.jpg', ''), textFile('image.jpg', ' ')];
  const taxi = (total: string) => textFile('taxi.txt', 'Wren Taxi', `Total ${total}`);
  const { stored } = await open(taxi('32.50'));
  await press('Add receipts');
  await userEvent.upload(await screen.findByLabelText('Receipt files'), [taxi('32.50'), taxi('8.00'), ...photos]);
  await press('Upload and extract');
  await screen.findByText('6 included · est. $89.70');
  await screen.findByText('Already in this report');
  const { review } = await stored();
  expect(review?.receipts?.map(({ include }) => include)).toEqual([true, true, true, false, true, true, true]);
});

it('takes all receipts that are chosen one after another, also from archives, and attaches each once', async () => {
  await open();
  await press('Add receipts');
  const choose = async (...files: File[]) => userEvent.upload(await screen.findByLabelText('Receipt files'), files);
  const archive = (name: string, text: string) =>
    new File([new Uint8Array(zipSync({ [name]: strToU8(text) }))], 'a.zip');
  await choose(textFile('hotel.txt', 'Hotel Brindle', 'Total 300.00'));
  await choose(textFile('old.txt', 'Hotel Alder', 'Total 200.00'));
  await choose(archive('taxi.txt', 'Wren Taxi\nTotal 32.50'), archive('post.txt', 'Postage\nTotal 5.00'));
  await screen.findByText('Added 2 receipts from ZIP');
  await press('Remove old.txt');

  const { fetch } = globalThis;
  const attached: string[] = [];
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    if (/\/receipts\/\d+$/.test(path) && attached.push(path) === 3) throw new TypeError('Failed to fetch');
    return fetch(path, ask);
  });
  await press('Upload and extract');
  await screen.findByText(/can't be reached/);
  await press('Upload and extract');
  await screen.findByText('5 included · est. $386.70');
  const [hotel, taxi, post] = attached;
  expect(attached).toEqual([hotel, taxi, post, post]);
});

describe('when another receipt is added', () => {
  /** Adds a receipt and a copy of it. */
  async function addHotel() {
    const report = await open();
    await type('Cafe Marlin.pdf', 'Amount', '13.20');
    await press('Add receipts');
    const hotel = (...lines: string[]) => textFile('hotel.txt', 'Hotel Brindle', 'Total 300.00', ...lines);
    await userEvent.upload(await screen.findByLabelText('Receipt files'), [hotel(), hotel('Copy')]);
    return report;
  }

  it('keeps what was corrected, here and on the phone', async () => {
    const { stored, correct } = await addHotel();
    await correct('Tern Cabs.pdf', { note: 'With Ida' });
    await press('Upload and extract');
    await screen.findByText('3 included · est. $331.20');
    const { total_usd, review } = await stored();
    expect([total_usd, review?.receipts?.[1]?.note]).toEqual([331.2, 'With Ida']);
  });

  it('keeps what was corrected also if the server has read all receipts and its answer got lost', async () => {
    const { stored } = await addHotel();
    const { fetch } = globalThis;
    let isDown = false;
    vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
      const answer = await fetch(...request);
      isDown ||= request[0].toString().endsWith('/extract');
      return isDown ? Response.json({ detail: 'Busy.' }, { status: 504 }) : answer;
    });
    await press('Upload and extract');
    await screen.findByText('Busy.');
    isDown = false;
    await press('Cancel');
    await press('Save for later');
    await expect.poll(async () => (await stored()).total_usd).toBe(331.2);
  });
});

it('claims a receipt that was ticked although it is there twice, also once another is added', async () => {
  const taxi = () => textFile('taxi.txt', 'Wren Taxi', 'Total 32.50');
  await open(taxi());
  async function addReceipt(file: File) {
    await press('Add receipts');
    await userEvent.upload(await screen.findByLabelText('Receipt files'), file);
    await press('Upload and extract');
  }
  await addReceipt(taxi());
  await userEvent.click(await screen.findByRole('checkbox', { name: /^Include/, checked: false }));
  await screen.findByText('4 included · est. $114.20');
  await addReceipt(textFile('post.txt', 'Postage', 'Total 5.00'));
  await screen.findByText('5 included · est. $119.20');
});

it('stores the words that were typed for a receipt', async () => {
  const { stored } = await open();
  await type('Cafe Marlin.pdf', 'Merchant', 'Marlin');
  await type('Cafe Marlin.pdf', 'To / location', 'Pier 4');
  await type('Cafe Marlin.pdf', 'Notes', 'With Ida');
  await press('Save for later');
  const words = { merchant: 'Marlin', description: 'Pier 4', note: 'With Ida', notes: 'With Ida' };
  await expect.poll(async () => (await stored()).review?.receipts?.[0]).toMatchObject(words);
});

it('replaces the "0.00" of an amount that was not found, and claims what was typed', async () => {
  const { stored } = await open(textFile('post.txt', 'Postage'));
  const amount = (await row('post.txt')).getByLabelText('Amount');
  await userEvent.click(amount);
  await userEvent.keyboard('45');
  await screen.findByText('3 included · est. $94.20');
  await press('Confirm and create Excel');
  await expect.poll(async () => (await stored()).total_usd).toBe(94.2);
});

it('leaves wine that is not claimed out of the sum', async () => {
  const { stored } = await open(textFile('dinner.txt', 'Bistro Sel', 'Wine 18.00', 'Total 68.00'));
  await screen.findByText('3 included · est. $117.20');
  await userEvent.click(await screen.findByRole('checkbox', { name: /^Include wine/ }));
  await screen.findByText('3 included · est. $99.20');
  await press('Confirm and create Excel');
  await expect.poll(async () => (await stored()).total_usd).toBe(99.2);
});

it.each([
  [{}, true],
  [{ include: null }, true],
  [{ include: false }, false],
  [{ include: true, blocked: true }, false],
])('a receipt for which the server answers %j is claimed: %s', (answer, isClaimed) => {
  const read = { id: 1, filename: 'taxi.pdf', ...answer } as ReceiptReviewRow;
  const rows = rowsOf({ review: { receipts: [read] }, receipts: [] });
  expect(listOf(rows).map(({ include }) => include)).toEqual([isClaimed]);
});
