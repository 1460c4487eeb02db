import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { localToday } from '../../lib/formats/now';
import { apiGet, apiPut } from '../../lib/requests/api';
import { ApiError } from '../../lib/requests/api-error';
import { ScheduleLine } from './ScheduleLine';

vi.mock('../../lib/requests/api');

const STORED = { statuses: ['Paid'], clients: ['Orvik'], document_from: '2026-01-01', document_to: '2026-01-31' };
const SHOWN = { due: { from: '', to: '' }, document: { from: '2026-09-01', to: localToday() } };

const FILTERS = { statuses: [], clients: [], dates: SHOWN, search: '' };
const SCHEDULE = { enabled: true, interval_days: 30, filters: STORED, format: null, columns: null };
let onServer: object;
async function store(_: string, body: unknown) {
  onServer = body as object;
}

async function open() {
  onServer = SCHEDULE;
  vi.mocked(apiGet).mockImplementation(async () => onServer);
  const notes = { onToast: vi.fn(), onError: vi.fn() };
  render(<ScheduleLine {...notes} filters={FILTERS} getToken={async () => ''} busy={false} />);
  const box = await screen.findByRole<HTMLInputElement>('checkbox');
  const field = screen.getByLabelText<HTMLInputElement>('Days between reports');
  const type = async (text: string) => {
    await userEvent.clear(field);
    await userEvent.type(field, text);
    await userEvent.tab();
  };
  const saved = () => vi.mocked(apiPut).mock.calls.map(([, body]) => body);
  return { ...notes, box, field, type, saved };
}

it('keeps the stored filters until the box is ticked anew, and then reports later invoices too', async () => {
  vi.mocked(apiPut).mockImplementation(store);
  const { box, type, saved } = await open();
  await type('30');
  await type('14');
  await userEvent.click(box);
  await userEvent.click(box);
  const common = { format: 'xlsx', columns: expect.arrayContaining(['customer', 'invoice_date']) };
  await waitFor(() =>
    expect(saved()).toEqual([
      { ...common, enabled: true, interval_days: 14, filters: STORED },
      { ...common, enabled: false, interval_days: 14, filters: STORED },
      {
        ...common,
        enabled: true,
        interval_days: 14,
        filters: expect.objectContaining({ document_from: '2026-09-01' }),
      },
    ]),
  );
  expect(saved()[2]).not.toHaveProperty('filters.document_to', localToday());
});

it('takes a press on the box while the interval is being saved, and sends it afterwards', async () => {
  const [answer, second] = [deferred(), deferred()];
  vi.mocked(apiPut)
    .mockReset()
    .mockImplementationOnce((path, body) => answer.promise.then(() => store(path, body)))
    .mockImplementationOnce((path, body) => second.promise.then(() => store(path, body)));
  const { box, type, saved, onToast } = await open();
  await type('14');
  await userEvent.click(box);
  expect(box.checked).toBe(false);
  await waitFor(() => expect(saved()).toHaveLength(1));
  answer.resolve();
  await waitFor(() => expect(saved()[1]).toMatchObject({ enabled: false, interval_days: 14 }));
  expect(box.checked).toBe(false);
  second.resolve();
  await waitFor(() => expect(onToast).toHaveBeenLastCalledWith('Automatic reports turned off'));
});

it('refuses an unreadable interval, and keeps one that could not be saved', async () => {
  vi.mocked(apiPut).mockReset().mockRejectedValueOnce(new Error('Not yours to change.')).mockImplementation(store);
  const { field, type, saved, onError, onToast } = await open();
  await type('2 weeks');
  expect(onError).toHaveBeenLastCalledWith(expect.stringMatching(/^Days between reports can't be read\./));
  expect([field.value, field.getAttribute('aria-invalid')]).toEqual(['2 weeks', 'true']);
  expect(saved()).toEqual([]);
  await type('14');
  await waitFor(() => expect(onError).toHaveBeenLastCalledWith('Not yours to change.'));
  await type('14');
  await waitFor(() => expect(onToast).toHaveBeenCalledWith('Schedule saved — every 14 days'));
});

it('Enter saves the interval, and leaving the field afterwards does not save it again', async () => {
  vi.mocked(apiPut).mockReset().mockRejectedValueOnce(new Error('Not yours to change.')).mockImplementation(store);
  const { field, saved, onError, onToast } = await open();
  await userEvent.clear(field);
  await userEvent.type(field, '2 weeks{Enter}');
  expect(onError).toHaveBeenLastCalledWith(expect.stringMatching(/^Days between reports can't be read\./));
  await userEvent.clear(field);
  await userEvent.type(field, '14{Enter}');
  await waitFor(() => expect(onError).toHaveBeenLastCalledWith('Not yours to change.'));
  await userEvent.tab();
  expect(onError).toHaveBeenLastCalledWith('Not yours to change.');
  await userEvent.type(field, '{Enter}');
  await waitFor(() => expect(onToast).toHaveBeenCalledWith('Schedule saved — every 14 days'));
  await userEvent.type(field, '0');
  await userEvent.tab();
  await waitFor(() => expect(onToast).toHaveBeenCalledWith('Schedule saved — every 140 days'));
  expect(saved()).toMatchObject([{ interval_days: 14 }, { interval_days: 14 }, { interval_days: 140 }]);
});

it('an interval leaves off what a colleague has turned off, and asks before it replaces theirs', async () => {
  vi.mocked(apiPut).mockReset().mockImplementation(store);
  const { box, field, type, saved, onError } = await open();
  onServer = { ...SCHEDULE, enabled: false, interval_days: 7 };
  await type('14');
  await waitFor(() => expect(onError).toHaveBeenLastCalledWith(expect.stringMatching(/^A colleague has changed/)));
  expect([field.value, saved()]).toEqual(['14', []]);
  await type('14');
  await waitFor(() => expect(saved()).toEqual([expect.objectContaining({ enabled: false, interval_days: 14 })]));
  await waitFor(() => expect(box.checked).toBe(false));
});

it('does not call a schedule off that could not be read', async () => {
  vi.mocked(apiGet).mockReset().mockRejectedValueOnce(new Error('Out of order.')).mockResolvedValue(SCHEDULE);
  const none = () => {};
  render(<ScheduleLine filters={FILTERS} getToken={async () => ''} busy={false} onToast={none} onError={none} />);
  await userEvent.click(await screen.findByRole('button', { name: 'Try again' }));
  expect((await screen.findByRole<HTMLInputElement>('checkbox')).checked).toBe(true);
});

it('can be turned on while nothing is scheduled', async () => {
  vi.mocked(apiGet).mockReset().mockRejectedValue(new ApiError(404, 'No report is scheduled.'));
  vi.mocked(apiPut).mockReset();
  const onToast = vi.fn();
  render(<ScheduleLine filters={FILTERS} getToken={async () => ''} busy={false} onToast={onToast} onError={onToast} />);
  await userEvent.click(await screen.findByRole('checkbox', { checked: false }));
  await waitFor(() => expect(onToast).toHaveBeenLastCalledWith('Schedule saved — every 30 days'));
});
