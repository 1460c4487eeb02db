/*
 * Shows a company's files with the controls to upload, search, tick and send them. The caller
 * loads `documents`; this component passes them to the hook for the actions and hands the result
 * to the checklist and to one of two file lists. Ticks and the search text live here, and the
 * lists get them as props. `uploader` names the upload that is under way, and while it is set, the
 * controls that would start another are disabled.
 */
import { use, useState } from 'react';
import { DownloadVersionDialog } from '../../esign/DownloadVersionDialog';
import { RequestSignatureContext } from '../../esign/signature-contexts';
import { FileButton } from '../../files/FileButton';
import { SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { ListFilterBar } from '../../kit/list/filters/ListFilterBar';
import { emptySelection, toggleSelected } from '../../kit/list/selection';
import { matchesQuery } from '../../kit/matches-query';
import { EmptyState, FailedState, LoadingState } from '../../kit/states';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { CompanyFileList, VendorFileTable } from './company-files';
import { type DocumentActionInputs, useCompanyDocumentActions } from './use-company-document-actions';
import { VendorChecklist } from './VendorChecklist';

type CompanyDocumentsPanelProps = DocumentActionInputs & {
  /** Adds a contractor's checklist, a search, and what each file counts toward. */
  vendorMode?: boolean;
  /** An empty list is one line instead of a box. */
  compact?: boolean;
};

/** The files of one company, with the contracts of its projects. Key it by the company. */
export function CompanyDocumentsPanel({ vendorMode = false, compact = false, ...inputs }: CompanyDocumentsPanelProps) {
  // `inputs` is what remains of the props without the two display flags, so it can go to the hook
  // as it is.
  const { documents, canManage } = inputs;
  const actions = useCompanyDocumentActions(inputs);
  const { uploader, signedFile } = actions;
  // An upload or a change of kind disables the very control that started it, and a disabled
  // control can't keep the keyboard focus. The hook gets this flag and a ref to the panel to deal
  // with that.
  const panel = useKeptFocus<HTMLDivElement>(Boolean(uploader) || actions.isSavingKind);
  const requestSignature = use(RequestSignatureContext);
  // Holds ids as strings, which become numbers again in `fileIds`. Ticks "7" and "8" with file 8
  // deleted give `[7]`. The check uses all loaded files, so a ticked file that the search hides
  // still counts.
  const [ticked, setTicked] = useState(emptySelection);
  const [search, setSearch] = useState('');

  // The search field exists in vendor mode only. A search of nothing but spaces becomes empty and
  // so doesn't count as a search in `NoFiles`.
  const wanted = vendorMode ? search.trim() : '';
  // Stays undefined until the files have loaded, which keeps "loading" apart from an empty list.
  const files = documents.files?.filter(({ filename }) => matchesQuery(wanted, filename));
  // A file that was deleted after it was ticked must not be sent.
  const fileIds = [...ticked].map(Number).filter((id) => documents.files?.some((file) => file.id === id));
  const uploadLabel = vendorMode ? 'Upload' : 'Upload document';
  // What both file lists need in the same form. `onTick` stores the selection that
  // `toggleSelected` returns for the row's id.
  const rows = { ticked, actions, onTick: (id: string) => setTicked(toggleSelected(ticked, id)) };
  // The message and the list are chosen independently of each other. If files are still there
  // beside an error, the failure stands above them and the list remains usable.
  return (
    <div ref={panel} className="outline-none">
      {vendorMode && <VendorChecklist documents={documents} actions={actions} />}
      <div className="grid grid-cols-[minmax(0,1fr)] gap-3 px-4 py-3">
        <div className="flex flex-wrap items-start justify-end gap-2">
          {vendorMode && (
            <div className="min-w-0 flex-1 basis-52">
              <ListFilterBar
                search={search}
                onSearch={setSearch}
                searchPlaceholder="All files"
                searchLabel="All files"
              />
            </div>
          )}
          <SecondaryButton disabled={fileIds.length === 0} onClick={() => requestSignature({ fileIds })}>
            Send for e-signature
          </SecondaryButton>
          {canManage && !vendorMode && (
            <SecondaryButton busy={uploader === 'template'} disabled={!!uploader} onClick={actions.startFromTemplate}>
              {uploader ? 'Uploading…' : 'From W-9 template'}
            </SecondaryButton>
          )}
          {canManage && (
            <FileButton
              multiple
              label={uploader === 'picker' ? 'Uploading…' : uploadLabel}
              busy={uploader === 'picker'}
              disabled={!!uploader}
              onFiles={(chosen) => actions.upload(chosen)}
            />
          )}
        </div>
        <FormError>{actions.error}</FormError>
        {documents.error ? (
          <FailedState title="The documents could not be loaded" why={documents.error} onRetry={documents.reload} />
        ) : !files ? (
          <LoadingState label="Loading…" />
        ) : (
          files.length === 0 && <NoFiles vendorMode={vendorMode} compact={compact} isSearched={wanted !== ''} />
        )}
      </div>
      {files?.[0] &&
        (vendorMode ? (
          <VendorFileTable files={files} slots={documents.checklist.value?.slots ?? []} {...rows} />
        ) : (
          <CompanyFileList files={files} {...rows} />
        ))}
      {signedFile && (
        <DownloadVersionDialog
          fileId={signedFile.id}
          filename={signedFile.filename}
          sensitive={signedFile.sensitive}
          onClose={actions.closeSignedFile}
        />
      )}
    </div>
  );
}

/**
 * `compact` is tested first, as it changes the form of both messages. A search without a match
 * gets its own words, because there the files may exist and an invitation to upload would mislead.
 */
function NoFiles({ vendorMode, compact, isSearched }: Record<'vendorMode' | 'compact' | 'isSearched', boolean>) {
  if (compact) return <p className="py-1 text-ink-3">{isSearched ? 'No matching files.' : 'No documents yet.'}</p>;
  if (isSearched) return <EmptyState title="No matching files" detail="Try a different search." />;
  const detail = vendorMode
    ? 'Upload contracts and tax forms for this vendor.'
    : 'Contracts and other files for this client will appear here.';
  return <EmptyState title="No documents" detail={detail} />;
}
