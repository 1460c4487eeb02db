import { describeApiError } from '../../lib/requests/api-error';
import { CopyRecordLinkButton } from '../../records/page/CopyRecordLinkButton';
import { ManageAccessButton } from '../../records/sharing/ManageAccessButton';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { type AccessPatch, fromApiGrants, memberIdOf } from '../../state/sharing';
import { getInvoice, putInvoiceAccess } from '../invoice-api';
import type { Detail } from './invoice-actions';
import { ownerNames } from './invoice-facts';

async function saveAccess(detail: Detail, patch: AccessPatch) {
  const { invoice, getToken, saving, show, reload, onChanged, onToast } = detail;
  saving.setError(null);
  try {
    await putInvoiceAccess(invoice.id, patch, getToken);
  } catch (failure) {
    return saving.setError(describeApiError(failure));
  }
  onChanged();
  onToast(patch.ownerUserIds ? 'Owners saved.' : 'Access saved.');
  await getInvoice(invoice.id, getToken).then(show, reload);
}

type InvoiceOwnerRowProps = { detail: Detail; user?: WorkspaceUser; members?: TeamMember[] };

export function InvoiceOwnerRow({ detail, user, members = [] }: InvoiceOwnerRowProps) {
  const { invoice } = detail;
  const owners = ownerNames(invoice);
  return (
    <>
      <p
        title="Owners get every notification about this invoice."
        className="max-w-72 truncate text-ink-3 text-xs max-sm:sr-only"
      >
        {owners.length > 1 ? 'Owners' : 'Owner'}{' '}
        <span className="font-medium text-ink">{owners.join(', ') || 'No owner'}</span>
      </p>
      <CopyRecordLinkButton kind="invoice" id={invoice.id} size="sm" />
      {user && (
        <ManageAccessButton
          size="sm"
          noun="invoice"
          visibility={invoice.visibility}
          access={fromApiGrants(invoice.access)}
          ownerUserId={memberIdOf(invoice.created_by_user_id)}
          user={user}
          teamMembers={members}
          onSave={(patch) => saveAccess(detail, patch)}
        />
      )}
    </>
  );
}
