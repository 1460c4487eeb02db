import { useEffect, useEffectEvent, useState } from 'react';
import { keyOf, listOf, type ReceiptRows } from './receipt-review';

/** How long somebody may pause while typing a date, in milliseconds. */
const TYPING_PAUSE = 1000;
/** A year passes through 0002, 0020 and 0202 while it is typed. */
const WHOLE_DATE = /^[1-9]/;

type DateJudging = {
  rows: ReceiptRows;
  /** The rows as the server has judged them last. */
  shown: ReceiptRows;
  isJudging: boolean;
  judge: () => void;
};

/** The corrected dates of forbidden receipts, as one text: it differs once another date is typed. */
function correctedDates({ rows, shown }: Pick<DateJudging, 'rows' | 'shown'>) {
  return listOf(rows)
    .filter(({ blocked, transaction_date: date }) => blocked && WHOLE_DATE.test(date ?? ''))
    .filter((row) => row.transaction_date !== shown[keyOf(row)]?.transaction_date)
    .map((row) => `${row.id} ${row.transaction_date}`)
    .join();
}

/** Calls `judge` soon after a date was corrected: only the server knows whether the policy allows the receipt now. */
export function useDateJudging({ rows, shown, isJudging, judge }: DateJudging) {
  const corrected = correctedDates({ rows, shown });
  const [judged, setJudged] = useState('');
  // Otherwise a date that is typed again after a failure would never be judged.
  if (!isJudging && judged !== '' && corrected !== judged) setJudged('');
  const isWaiting = corrected !== judged && !isJudging;
  const judgeNow = useEffectEvent(() => {
    setJudged(corrected);
    judge();
  });
  // The pause begins anew with each date that is typed.
  useEffect(() => {
    if (corrected === '' || !isWaiting) return;
    const timer = setTimeout(judgeNow, TYPING_PAUSE);
    return () => clearTimeout(timer);
  }, [corrected, isWaiting]);
}
