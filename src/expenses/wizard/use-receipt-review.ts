import { useState } from 'react';
import type { Saving } from '../../kit/use-saving';
import { openWhenReady } from '../../lib/device/open-external';
import { unreadableNumber } from '../../lib/formats/typed-number';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { changedSinceOpened, looksSame, mergeEdits, saveOver } from '../../lib/requests/same-record';
import { confirmExpenseReport, getExpenseReport, saveExpenseReview } from '../expense-api';
import { dedupeByFileId, type ExpenseReport, isEditable, type ReceiptReviewRow } from '../expense-report';
import { readReceipts, untickRepeated } from './read-receipts';
import {
  addressOf,
  amountOf,
  claimsOf,
  keyOf,
  listOf,
  type ReceiptRows,
  reviewOf,
  rowsOf,
  tickFreed,
} from './receipt-review';
import { useDateJudging } from './use-date-judging';

export type ReviewButton = 'save' | 'confirm' | 'read' | 'judge';

const partsOf = (rows: ReceiptRows) => Object.fromEntries(Object.keys(rows).map((key) => [key, 'fields' as const]));

/** JSON would turn an unreadable amount into null, and the receipt would be claimed with nothing. */
function refuseUnreadable(rows: ReceiptRows) {
  for (const row of listOf(rows)) {
    const unreadable = unreadableNumber({ [`The amount of ${row.merchant || row.filename}`]: amountOf(row) });
    if (unreadable) throw new Error(unreadable);
  }
}

/** The rows that a claimant corrects. The same report may be open on their phone, and get receipts there meanwhile. */
export function useReceiptReview(opened: ExpenseReport, getToken: TokenGetter, saving: Saving<ReviewButton>) {
  const { id } = opened;
  const [report, setReport] = useState(opened);
  const [rows, setRows] = useState(() => rowsOf(opened));
  const shown = rowsOf(report);

  function showAnswer(answer: ExpenseReport) {
    setReport(answer);
    setRows(rowsOf(answer));
  }

  /** While a date is judged, the person types on. */
  const showBelowTyping = (stored: ReceiptRows) =>
    setRows((typed) => mergeEdits({ shown: rows, typed, stored }, partsOf(typed)).value);

  async function save() {
    refuseUnreadable(rows);
    let now = report;
    async function read() {
      now = await getExpenseReport(id, getToken);
      return rowsOf(now);
    }
    async function send(merged: ReceiptRows, stored: ReceiptRows) {
      if (looksSame(merged, stored)) return now;
      const judged = await saveExpenseReview(id, reviewOf(now, merged), getToken);
      const ticked = tickFreed(rowsOf(judged), stored);
      if (looksSame(ticked, rowsOf(judged))) return judged;
      return saveExpenseReview(id, reviewOf(judged, ticked), getToken);
    }
    // While nobody knows what a reading has made of the rows, those on the screen hold.
    if (!report.review) {
      const stored = await read();
      return send(untickRepeated({ ...stored, ...rows }, now, rows), stored);
    }
    return saveOver({
      shown,
      typed: rows,
      parts: partsOf(rows),
      read,
      send,
      show(merged) {
        setReport(now);
        showBelowTyping(merged);
      },
      what: 'this report',
    });
  }

  async function saveAndShow() {
    const answer = await save();
    showAnswer(answer);
    return answer;
  }

  useDateJudging({
    rows,
    shown,
    isJudging: saving.busyWith === 'judge',
    judge: () =>
      saving.save(async () => {
        const answer = await save();
        setReport(answer);
        showBelowTyping(rowsOf(answer));
      }, 'judge'),
  });

  return {
    rows,
    isChanged: !looksSame(rows, shown),
    unread: dedupeByFileId(report.receipts.filter((file) => !(keyOf(file) in rows))),
    files: report.receipts,
    addressOf: (row: ReceiptReviewRow) => addressOf(report, row),
    /** The address that was read with the page may have ended. */
    openReceipt: (row: ReceiptReviewRow) =>
      openWhenReady(async () => addressOf(await getExpenseReport(id, getToken), row) ?? '', row.filename).catch(
        (failure) => saving.setError(describeApiError(failure)),
      ),
    updateReceipt(row: ReceiptReviewRow, changes: Partial<ReceiptReviewRow>) {
      const key = keyOf(row);
      setRows((now) => ({ ...now, [key]: { ...row, ...changes } }));
    },
    save: saveAndShow,
    /** Claims what is on the screen. What a save brings in, such as a receipt added on the phone, is shown first. */
    async confirm() {
      const saved = await saveAndShow();
      const stored = rowsOf(saved);
      if (!looksSame(claimsOf(stored), claimsOf(rows))) throw changedSinceOpened('This report');
      // An earlier press may have confirmed it, although its answer was lost.
      if (isEditable(saved)) await confirmExpenseReport(id, reviewOf(saved, stored), getToken);
    },
    /** Saves, adds files if there are any, and has the server read what is new. */
    async read(attach?: (onAttached: typeof showAnswer) => Promise<unknown>) {
      await saveAndShow();
      await attach?.(showAnswer);
      // The server may read all receipts again. If its answer gets lost, the next save must not compare with older rows.
      setReport((now) => ({ ...now, review: null }));
      showAnswer(await readReceipts(id, rows, getToken));
    },
  };
}
