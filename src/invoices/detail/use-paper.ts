import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { useLoad } from '../../kit/use-load';
import { answerTogether } from '../../lib/requests/answer-together';
import { getInvoicePreviewHtml } from '../invoice-api';
import type { InvoiceFile } from './detail-api';
import { invoiceRevisionKey, viewOf } from './invoice-facts';

/** A text that changes whenever the paper may have changed, or null for the view that shows no paper. */
function revisionOf({ invoice, balance }: InvoiceFile) {
  const view = viewOf(invoice);
  return view === 'approved' ? null : invoiceRevisionKey(invoice, view === 'issued' ? balance : undefined);
}

/**
 * Loads an invoice's paper, and again for each new revision, until which the old one stays. With `asksEarly`, the paper
 * is asked for while the invoice is still loading, which spares a round trip. That early paper is kept for the first
 * revision that arrives.
 */
export function usePaper(invoiceId: number, file: InvoiceFile | undefined, asksEarly: boolean) {
  const { getToken } = useAuth();
  const revision = file && revisionOf(file);
  const [first, setFirst] = useState(revision);
  if (first === undefined && revision !== undefined) setFirst(revision);
  const isFirst = first === undefined || revision === first;
  const isWanted = file ? revision !== null : asksEarly;
  const paper = useLoad(
    getToken && isWanted ? () => answerTogether(getInvoicePreviewHtml(invoiceId, getToken)) : null,
    [invoiceId, isFirst || revision, getToken],
  );
  const [last, setLast] = useState(paper.value);
  if (paper.value !== undefined && paper.value !== last) setLast(paper.value);
  return { ...paper, value: paper.value ?? last };
}
