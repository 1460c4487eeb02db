import { listInvoices } from '../../invoices/invoice-list';
import { pluralize } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { listWorks } from '../../work/work-list';

async function countOwned(memberId: number, getToken: TokenGetter) {
  const [works, invoices] = await Promise.all([listWorks(getToken), listInvoices(getToken)]);
  const projects = works.filter(({ owner_user_id }) => owner_user_id === memberId).length;
  const open = invoices.filter(
    ({ created_by_user_id, status }) => created_by_user_id === memberId && status !== 'paid' && status !== 'voided',
  ).length;
  return `${pluralize(projects, 'project')} and ${pluralize(open, 'open invoice')} are theirs.`;
}

/** Says what a member would leave behind. */
export const ownedWork = (memberId: number, getToken: TokenGetter) =>
  countOwned(memberId, getToken).catch((failure) => `What is theirs could not be read: ${describeApiError(failure)}`);
