import { getBill } from '../../bills/bill-api';
import { getCompany } from '../../companies/company-api';
import { getExpenseReport } from '../../expenses/expense-api';
import { getInvoice } from '../../invoices/invoice-api';
import { joinParts } from '../../lib/formats/names';
import type { TokenGetter } from '../../lib/requests/api';
import { getWork } from '../../work/work-api';
import { type RecordLink, recordKey } from './record-links';

type RecordCardData = { kind: string; title: string; detail?: string; status?: string };

function formatCardMoney(amount: number, currency: string | null = 'USD') {
  try {
    return amount.toLocaleString('en-US', { style: 'currency', currency: currency ?? '' });
  } catch {
    return amount.toFixed(2);
  }
}

async function readCard({ type, id }: RecordLink, getToken: TokenGetter): Promise<RecordCardData> {
  switch (type) {
    case 'invoice': {
      const { number, company_name, total, currency, status } = await getInvoice(id, getToken);
      const detail = joinParts([company_name, formatCardMoney(Number(total), currency)]);
      return { kind: 'Invoice', title: number || 'Draft invoice', detail, status };
    }
    case 'bill': {
      const { number, supplier_name, amount, status } = await getBill(id, getToken);
      const detail = joinParts([supplier_name, formatCardMoney(Number(amount))]);
      return { kind: 'Bill', title: number || 'Bill', detail, status };
    }
    case 'expense': {
      const { number, claimant_name, total_usd, status } = await getExpenseReport(id, getToken);
      const detail = joinParts([claimant_name, formatCardMoney(Number(total_usd))]);
      return { kind: 'Expense report', title: number, detail, status };
    }
    case 'company':
      return { kind: 'Client', title: (await getCompany(id, getToken)).name };
    case 'work':
      return { kind: 'Work', title: (await getWork(id, getToken)).name };
  }
}

// A token getter stands for one person's sign-in: the next person in the tab must not see the cards of the one before.
const cardsByPerson = new WeakMap<TokenGetter, Map<string, Promise<RecordCardData | null>>>();

/** How long an answer serves the other messages that link to the record, which may change at any time. */
const KEPT_MS = 5_000;

/** Asks for a record once, however many messages on the screen link to it. A failure gives null. */
export function recordCard(link: RecordLink, getToken: TokenGetter) {
  const cards = cardsByPerson.get(getToken) ?? new Map<string, Promise<RecordCardData | null>>();
  cardsByPerson.set(getToken, cards);
  const known = cards.get(recordKey(link));
  if (known) return known;
  const card = readCard(link, getToken).catch(() => null);
  cards.set(recordKey(link), card);
  setTimeout(() => cards.delete(recordKey(link)), KEPT_MS);
  return card;
}
