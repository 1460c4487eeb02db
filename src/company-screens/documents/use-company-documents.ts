import { use } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { getVendorCompliance } from '../../companies/vendor-compliance';
import { SignatureRevisionContext } from '../../esign/signature-contexts';
import { listFiles } from '../../files/file-api';
import { mergeCompanyDocuments, type StoredFile } from '../../files/stored-file';
import { useLoad } from '../../kit/use-load';
import { useOnChange } from '../../kit/use-on-change';
import { answerTogether } from '../../lib/requests/answer-together';
import type { TokenGetter } from '../../lib/requests/api';
import { emptyIfForbidden } from '../../lib/requests/api-error';

/** A project whose files the person may not see contributes none. */
const listWorkFiles = async (workIds: number[], getToken: TokenGetter) =>
  (await Promise.all(workIds.map((id) => listFiles('work', id, getToken).catch(emptyIfForbidden)))).flat();

type Subject = {
  /** Null for a company that no server knows. */
  companyId: number | null;
  workIds: number[];
  hasChecklist: boolean;
  /** Called whenever the documents have changed. */
  onChanged?: () => void;
};

/** A company's files, its projects' contracts and its checklist, for its header, its tab count and its panel. */
export function useCompanyDocuments({ companyId, workIds, hasChecklist, onChanged }: Subject) {
  const { getToken } = useAuth();
  const isLive = companyId !== null && getToken;
  const own = useLoad(isLive ? () => answerTogether(listFiles('company', companyId, getToken)) : null, [
    companyId,
    getToken,
  ]);
  const ofWorks = useLoad(isLive ? () => answerTogether(listWorkFiles(workIds, getToken)) : null, [
    workIds.join(),
    getToken,
  ]);
  const checklist = useLoad(
    isLive && hasChecklist ? () => answerTogether(getVendorCompliance(companyId, getToken)) : null,
    [companyId, getToken],
  );

  const error = own.error ?? ofWorks.error;

  function reload() {
    own.reload();
    ofWorks.reload();
    checklist.reload();
    onChanged?.();
  }

  useOnChange(use(SignatureRevisionContext), reload);

  return {
    /** The files are undefined until the company's own have loaded. */
    files: own.value && mergeCompanyDocuments(own.value, ofWorks.value ?? []),
    error,
    areFilesCurrent: !own.loading && !ofWorks.loading && !error,
    checklist,
    reload,
    /** Shows a file's new kind before the lists have loaded again. */
    takeKind: ({ id, document_kind, sensitive }: StoredFile) =>
      own.put((files = []) => files.map((file) => (file.id === id ? { ...file, document_kind, sensitive } : file))),
  };
}
export type CompanyDocuments = ReturnType<typeof useCompanyDocuments>;
