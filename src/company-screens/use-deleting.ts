import { DOCUMENTS_MAY_GO } from '../files/stored-file';
import { confirmDelete } from '../kit/pop-ups/ask';
import { useSaving } from '../kit/use-saving';
import { isolate, joinParts } from '../lib/formats/names';
import { ApiError, describeApiError } from '../lib/requests/api-error';
import type { PlatformCompany } from '../state/company';
import { isLiveId } from '../state/ids';
import type { CompanyActions } from './company-actions';
import { type CompanyRecords, lossWith } from './detail/company-records';

const whyNot = (failure: unknown) =>
  failure instanceof ApiError && failure.status === 405
    ? 'The server does not allow deleting a client yet.'
    : describeApiError(failure);

/** Deletes one company at a time, after confirmation. */
export function useDeleting(
  { onDelete, onLiveCompaniesChanged }: CompanyActions,
  records: CompanyRecords,
  onError: (why: string | null) => void,
) {
  const { busy, busyWith: deletingId = null, save } = useSaving();
  const canDelete = ({ id, canDelete: isAllowed }: PlatformCompany) => Boolean(isAllowed && onDelete && isLiveId(id));
  const deleteCompanyRecord = async ({ id, name }: PlatformCompany) => {
    if (!onDelete || busy) return;
    // The list of companies tells nothing of their documents, so the question names them for every company.
    const losses = joinParts([lossWith(id, records), DOCUMENTS_MAY_GO], ' ');
    if (!(await confirmDelete(isolate(name), losses))) return;
    onError(null);
    const refuse = (failure: unknown) => {
      onError(whyNot(failure));
      // Reloads after a failure too: somebody else may have deleted the company already.
      onLiveCompaniesChanged();
    };
    await save(() => onDelete(id, records).catch(refuse), id);
  };
  return { deletingId, canDelete, deleteCompanyRecord };
}
export type Deleting = ReturnType<typeof useDeleting>;
