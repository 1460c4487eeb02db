import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { localToday } from '../../lib/formats/now';
import { apiGet, apiPut } from '../../lib/requests/api';
import { ScheduleLine } from './ScheduleLine';

vi.mock('../../lib/requests/api');

const STORED = { statuses: ['Paid'], clients: ['Orvik'], document_from: '2026-01-01', document_to: '2026-01-31' };
const SHOWN = { due: { from: '', to: '' }, document: { from: '2026-09-01', to: localToday() } };

async function open() {
  vi.mocked(apiGet).mockResolvedValue({
    enabled: true,
    interval_days: 30,
    filters: STORED,
    format: null,
    columns: null,
  });
  const notes = { onToast: vi.fn(), onError: vi.fn() };
  render(
    <ScheduleLine
      {...notes}
      filters={{ statuses: [], clients: [], dates: SHOWN, search: '' }}
      getToken={async () => ''}
      busy={false}
    />,
  );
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
  vi.mocked(apiPut).mockResolvedValue({});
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
  vi.mocked(apiPut).mockReset().mockReturnValueOnce(answer.promise).mockReturnValueOnce(second.promise);
  const { box, type, saved, onToast } = await open();
  await type('14');
  await userEvent.click(box);
  expect(box.checked).toBe(false);
  expect(saved()).toHaveLength(1);
  answer.resolve();
  await waitFor(() => expect(saved()[1]).toMatchObject({ enabled: false, interval_days: 14 }));
  expect(box.checked).toBe(false);
  second.resolve();
  await waitFor(() => expect(onToast).toHaveBeenLastCalledWith('Automatic reports turned off'));
});

it('refuses an unreadable interval, and keeps one that could not be saved', async () => {
  vi.mocked(apiPut).mockReset().mockRejectedValueOnce(new Error('Not yours to change.')).mockResolvedValue({});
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
