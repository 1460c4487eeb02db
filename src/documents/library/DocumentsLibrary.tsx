import { type ComponentProps, Suspense, useEffect, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { getEditorStatus } from '../../files/office/editor-api';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { PlusIcon, SendIcon } from '../../kit/icons';
import { late } from '../../kit/late';
import { SectionTitle } from '../../kit/SectionTitle';
import { EmptyState, FailedState, LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { useListPlace } from '../../records/page/use-list-place';
import type { PlatformCompany } from '../../state/company';
import { may } from '../../state/roles';
import { BatchPage } from './batches/BatchPage';
import { documentRowId } from './document-cells';
import { folderOwnerMap } from './folders';
import { LibraryDialogs } from './LibraryDialogs';
import { LibraryTabs } from './LibraryTabs';
import { type Library, type LibraryProps, useLibrary } from './use-library';

const DocumentDetail = late(async () => (await import('../detail/DocumentDetail')).DocumentDetail);
const NewDocumentAssistant = late(async () => (await import('../new/NewDocumentAssistant')).NewDocumentAssistant);

type AssistantProps = ComponentProps<typeof NewDocumentAssistant>;

type DocumentsLibraryProps = LibraryProps &
  Partial<
    Pick<AssistantProps, 'templates' | 'newClientTerms' | 'onOpenIntegrations' | 'onContinueFlow' | 'continuedTypes'>
  > & {
    /** Changing this to a number above 0 opens the new-document assistant. */
    uploadRequestKey?: number;
    /** Called when the assistant has stored something, which may include a company or a project. */
    onCreated?: () => void;
    companies?: PlatformCompany[];
    /** The way back from a document that was opened from another record's page. */
    previewBackLabel?: string;
    onPreviewBack?: () => void;
  };

const CREATE_RIGHTS = ['manage_companies', 'manage_invoices', 'manage_works'] as const;
const STACK = 'grid grid-cols-[minmax(0,1fr)] gap-4';

/** The Documents section: all stored documents, or one batch, or one document. */
export function DocumentsLibrary(props: DocumentsLibraryProps) {
  const { openDocId = null, uploadRequestKey = 0, companies = [], previewBackLabel, onPreviewBack } = props;
  const { me, getToken } = useAuth();
  const library = useLibrary(props);
  const { list, batch, actions, sending } = library;
  const { shown } = list;
  const { value: editorOn = false } = useLoad(getToken && (() => getEditorStatus(getToken)), [getToken]);
  const holder = useListPlace(shown ? documentRowId(shown) : (batch?.key ?? null));

  const mayCreate = !me || CREATE_RIGHTS.some((right) => may(right, me.user));
  const [isCreating, setIsCreating] = useState(false);
  const [seenRequest, setSeenRequest] = useState(uploadRequestKey);
  if (seenRequest !== uploadRequestKey) {
    setSeenRequest(uploadRequestKey);
    if (uploadRequestKey > 0 && mayCreate) setIsCreating(true);
  }

  const needsDetail = openDocId !== null || list.documents !== undefined;
  useEffect(() => {
    if (needsDetail) void DocumentDetail.fetch();
  }, [needsDetail]);

  const loadingDocument = <LoadingState label="Loading document…" />;
  function content() {
    if (shown) {
      return (
        <Suspense fallback={loadingDocument}>
          <DocumentDetail
            key={documentRowId(shown)}
            document={shown}
            editorOn={editorOn}
            backLabel={previewBackLabel ?? batch?.title ?? 'Documents'}
            onBack={() => {
              list.open(null);
              onPreviewBack?.();
            }}
            onOpened={list.openVersion}
            onConnected={() => {
              list.open(null);
              list.reload();
            }}
            onRefreshList={list.reload}
            deleting={actions.deletingId === shown.id}
            onDelete={() => library.remove(shown)}
            onOpenCompany={props.onOpenCompany}
            onOpenSubject={props.onOpenSubject}
          />
        </Suspense>
      );
    }
    if (openDocId !== null && list.loading) return loadingDocument;
    if (batch) {
      return (
        <div className={STACK}>
          <BatchPage
            key={batch.key}
            group={batch}
            actions={actions}
            onBack={() => library.openBatch(null)}
            onSend={() => sending.sendBatch(batch)}
            isSending={sending.isReading}
          />
          <Errors library={library} />
        </div>
      );
    }
    if (openDocId !== null) return <MissingDocument list={list} />;
    return (
      <>
        <Overview
          library={library}
          companies={companies}
          onCreate={mayCreate ? () => setIsCreating(true) : undefined}
        />
        {isCreating && <Assistant {...props} list={list} onClose={() => setIsCreating(false)} />}
      </>
    );
  }

  return (
    <div ref={holder} className="flex flex-1 flex-col">
      {content()}
      <LibraryDialogs library={library} />
    </div>
  );
}

type OverviewProps = { library: Library; companies: PlatformCompany[]; onCreate?: () => void };

function Overview({ library, companies, onCreate }: OverviewProps) {
  const { list, view, actions, selection, sending } = library;
  const { documents } = list;

  function content() {
    if (!documents && list.error) {
      return <FailedState title="The documents could not be loaded" why={list.error} onRetry={list.reload} />;
    }
    if (!documents) return <LoadingState label="Loading documents…" />;
    if (documents.length === 0) {
      return (
        <EmptyState
          title="No documents yet"
          detail="Create a document from a file, Drive, or template, and link it to a company."
        />
      );
    }
    return (
      <LibraryTabs
        documents={documents}
        view={view}
        actions={actions}
        selection={selection}
        owners={folderOwnerMap(companies)}
        onSelect={library.select}
        onOpenBatch={library.openBatch}
      />
    );
  }

  return (
    <div className={STACK}>
      <SectionTitle
        title="Documents"
        subtitle="Contracts, tax forms and letters, for both clients and vendors."
        action={
          <>
            <SecondaryButton
              disabled={selection.length === 0}
              busy={sending.isReading}
              onClick={() => sending.sendSelection(selection, documents ?? [])}
            >
              <SendIcon size={14} />
              Send for e-signature
            </SecondaryButton>
            {onCreate && (
              <PrimaryButton
                onClick={onCreate}
                onPointerEnter={NewDocumentAssistant.fetch}
                onFocus={NewDocumentAssistant.fetch}
              >
                <PlusIcon size={14} />
                New document
              </PrimaryButton>
            )}
          </>
        }
      />
      <Errors library={library} />
      {content()}
    </div>
  );
}

/** Why the last action failed, and why the documents on screen may be out of date. */
const Errors = ({ library: { error, list } }: { library: Library }) => (
  <>
    <FormError>{error}</FormError>
    {list.documents && list.error && (
      <FormError>
        {list.error} <LinkButton onClick={list.reload}>Try again</LinkButton>
      </FormError>
    )}
  </>
);

/** Shown for a link to a document that is not in the list. */
const MissingDocument = ({ list }: Pick<Library, 'list'>) => (
  <div className="grid gap-4 max-md:p-4">
    {list.error ? (
      <FailedState title="The document could not be loaded" why={list.error} onRetry={list.reload} />
    ) : (
      <EmptyState title="That document isn't available in this organization, or you don't have access." />
    )}
    <LinkButton className="tap justify-self-center" onClick={() => list.open(null)}>
      Back to Documents
    </LinkButton>
  </div>
);

function Assistant(props: DocumentsLibraryProps & Pick<Library, 'list'> & { onClose: () => void }) {
  const { templates = [], newClientTerms, onOpenIntegrations, onContinueFlow, continuedTypes } = props;
  const { onCreated, list, onClose } = props;
  const refresh = () => {
    list.reload();
    onCreated?.();
  };
  return (
    <Suspense>
      <NewDocumentAssistant
        templates={templates}
        newClientTerms={newClientTerms}
        onOpenIntegrations={onOpenIntegrations}
        continuedTypes={continuedTypes}
        onClose={onClose}
        onRefresh={refresh}
        onContinueFlow={
          onContinueFlow &&
          ((flow) => {
            onClose();
            onContinueFlow(flow);
          })
        }
        onDone={(file) => {
          onClose();
          refresh();
          // The reloaded list brings the names of what the file is linked to.
          list.open({ ...file, subject_label: '', subject_kind: '', uploaded_by: '' });
        }}
      />
    </Suspense>
  );
}
