import { Suspense, useDeferredValue, useState } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { late } from '../../kit/late';
import { FullWindow } from '../../kit/pop-ups/FullWindow';
import { LoadingState } from '../../kit/states';
import type { Load } from '../../kit/use-load';
import { isApproved, type NegotiateLinkState } from '../review-records';
import { EditorUnavailableNotice } from './download-links';
import { EditorErrorBoundary } from './EditorErrorBoundary';
import { ReviewSidebar } from './ReviewSidebar';
import { readNegotiateLink } from './review-link';

const NegotiateEditorPane = late(async () => (await import('./NegotiateEditorPane')).NegotiateEditorPane);

type ReviewBodyProps = { token: string; link: Load<NegotiateLinkState>; isNarrow: boolean };

export function ReviewBody({ link, ...page }: ReviewBodyProps) {
  if (link.value) return <Review {...page} state={link.value} onState={link.put} />;
  return (
    <div className="mx-auto grid max-w-md justify-items-center gap-4 px-4 py-16">
      <h1 className="sr-only">Agreement review</h1>
      <FormError>{link.error}</FormError>
      <SecondaryButton onClick={link.reload}>Try again</SecondaryButton>
    </div>
  );
}

type ReviewProps = Omit<ReviewBodyProps, 'link'> & {
  state: NegotiateLinkState;
  onState: (state: NegotiateLinkState) => void;
};

function Review({ token, state, onState, isNarrow }: ReviewProps) {
  const [isEditorOpen, setEditorOpen] = useState(false);
  // The choice of a version holds only until there is a new current one.
  const [viewed, setViewed] = useState<{ id: number; currentId: number } | null>(null);
  const shownId = viewed?.currentId === state.file_id ? viewed.id : state.file_id;
  const shown = state.versions.find(({ id }) => id === shownId);
  const mode = shownId === state.file_id ? 'edit' : 'view';
  const editorKey = `${shownId}|${mode}`;

  // The editor's code is asked for once the sidebar is on screen.
  const isDrawn = useDeferredValue(true, false);
  const notice = <EditorUnavailableNotice token={token} />;
  const editor =
    state.editor_available && !isApproved(state) ? (
      <EditorErrorBoundary resetKey={editorKey} fallback={notice}>
        <Suspense fallback={<LoadingState label="Opening editor…" />}>
          <NegotiateEditorPane
            key={editorKey}
            {...{ token, mode }}
            fileId={shownId}
            filename={shown?.filename ?? state.filename}
            versionLabel={shown && `v${shown.version_number}`}
            onBackToCurrent={() => setViewed(null)}
            onSaved={async () => onState(await readNegotiateLink(token))}
          />
        </Suspense>
      </EditorErrorBoundary>
    ) : (
      notice
    );

  const closeEditor = () => setEditorOpen(false);
  return (
    <div className="flex min-h-0 flex-1">
      {!isNarrow && (
        <div className="flex min-w-0 flex-1 flex-col border-line border-r bg-sunken">{isDrawn && editor}</div>
      )}
      <div className={`relative min-w-0 bg-panel ${isNarrow ? 'flex-1' : 'w-95 shrink-0 overflow-y-auto'}`}>
        <ReviewSidebar
          {...{ token, state, onState, shownId }}
          onOpenEditor={isNarrow ? () => setEditorOpen(true) : undefined}
          onView={(id) => setViewed({ id, currentId: state.file_id })}
        />
      </div>
      {isNarrow && isEditorOpen && (
        <FullWindow label={state.filename} onClose={closeEditor}>
          <div className="flex items-center gap-3 border-line border-b px-4 py-2">
            <h2 className="min-w-0 flex-1 truncate font-semibold text-base">{state.filename}</h2>
            <SecondaryButton className="tap" onClick={closeEditor}>
              Close
            </SecondaryButton>
          </div>
          {editor}
        </FullWindow>
      )}
    </div>
  );
}
