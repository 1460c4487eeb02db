import { type ReactNode, type RefObject, Suspense, useDeferredValue, useEffect, useRef, useState } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { late } from '../../kit/late';
import { useModalInPlace } from '../../kit/pop-ups/use-modal-in-place';
import { LoadingState } from '../../kit/states';
import type { Load } from '../../kit/use-load';
import { useOnChange } from '../../kit/use-on-change';
import { useSaving } from '../../kit/use-saving';
import { wait } from '../../lib/wait';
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

/** Reads until nothing changes meanwhile: an answer from before a comment would take it off the page again. */
async function readLatest(token: string, shown: RefObject<NegotiateLinkState>) {
  for (;;) {
    const before = shown.current;
    const answer = await readNegotiateLink(token);
    if (shown.current === before) return answer;
  }
}

/**
 * The document server stores typed text a moment after it was asked to. Read before that, the link names the version
 * `before`, and the person's own text would later stop them as a new version that they have not opened.
 */
async function readStored(token: string, shown: RefObject<NegotiateLinkState>, before: number) {
  let answer = await readLatest(token, shown);
  for (let tries = 0; tries < 10 && answer.file_id === before; tries++) {
    await wait(500);
    answer = await readLatest(token, shown);
  }
  return answer;
}

/** A version that came between the one with the number `read` and the current one. */
function missedVersion({ file_id, versions }: NegotiateLinkState, read: number | undefined) {
  if (read === undefined) return undefined;
  return versions.find(({ id, version_number }) => id !== file_id && version_number > read);
}

type ReviewProps = Omit<ReviewBodyProps, 'link'> & {
  state: NegotiateLinkState;
  onState: Load<NegotiateLinkState>['put'];
};

function Review({ token, state, onState, isNarrow }: ReviewProps) {
  const [isEditorOpen, setEditorOpen] = useState(false);
  // The organization's new version does not open by itself: the editor may hold text that is being typed.
  const [openId, setOpenId] = useState(state.file_id);
  const [viewedId, setViewedId] = useState<number | null>(null);
  /** The version whose editor holds text that is not saved yet. */
  const [typedId, setTypedId] = useState<number | null>(null);
  const hasTyped = typedId === openId;
  function open(id: number) {
    setOpenId(id);
    setViewedId(null);
  }
  const shownId = viewedId ?? openId;
  const shown = state.versions.find(({ id }) => id === shownId);
  const mode = shownId === openId ? 'edit' : 'view';
  const editorKey = `${shownId}|${mode}`;
  /** The save of what is typed in the editor. */
  const saving = useSaving();
  useOnChange(editorKey, () => saving.setError(null));

  const latest = useRef(state);
  useEffect(() => {
    latest.current = state;
  });

  // The editor's code is asked for once the sidebar is on screen.
  const isDrawn = useDeferredValue(true, false);
  const isEditorShown = isNarrow ? isEditorOpen : isDrawn;
  // An editor that was on screen stays loaded while it is hidden, because it may hold unsaved edits.
  const [keptKey, setKeptKey] = useState<string | null>(null);
  if (isEditorShown && keptKey !== editorKey) setKeptKey(editorKey);
  const notice = <EditorUnavailableNotice token={token} />;
  const editor =
    state.editor_available && !isApproved(state) ? (
      <EditorErrorBoundary resetKey={editorKey} fallback={notice}>
        <Suspense fallback={<LoadingState label="Opening editor…" />}>
          <NegotiateEditorPane
            key={editorKey}
            token={token}
            mode={mode}
            saving={saving}
            fileId={shownId}
            filename={shown?.filename ?? state.filename}
            versionLabel={shown && `v${shown.version_number}`}
            onBackToCurrent={() => setViewedId(null)}
            onTyped={() => setTypedId(shownId)}
            onSaved={async () => {
              const saved = await (hasTyped ? readStored(token, latest, state.file_id) : readLatest(token, latest));
              setTypedId(null);
              open(saved.file_id);
              // What was typed went over a version that nobody here has read yet, so that one is shown next.
              setViewedId(missedVersion(saved, shown?.version_number)?.id ?? null);
              onState(saved);
            }}
          />
        </Suspense>
      </EditorErrorBoundary>
    ) : (
      notice
    );

  return (
    <div className="flex min-h-0 flex-1">
      <EditorPlace
        isNarrow={isNarrow}
        isEditorOpen={isEditorOpen}
        filename={state.filename}
        onClose={() => setEditorOpen(false)}
      >
        {(isEditorShown || keptKey === editorKey) && editor}
      </EditorPlace>
      <div className={`relative min-w-0 bg-panel ${isNarrow ? 'flex-1' : 'w-95 shrink-0 overflow-y-auto'}`}>
        <ReviewSidebar
          token={token}
          state={state}
          onState={onState}
          openId={openId}
          shownId={shownId}
          hasTyped={hasTyped}
          saving={saving}
          onOpenEditor={isNarrow ? () => setEditorOpen(true) : undefined}
          onOpen={open}
          onView={setViewedId}
        />
      </div>
    </div>
  );
}

function placeClass(isNarrow: boolean, isWindow: boolean) {
  if (isWindow) {
    return 'fixed inset-0 z-dialog flex animate-fade bg-panel pt-[env(safe-area-inset-top)] pb-[env(safe-area-inset-bottom)] outline-none';
  }
  return isNarrow ? 'hidden' : 'flex min-w-0 flex-1 border-line border-r bg-sunken';
}

type EditorPlaceProps = {
  isNarrow: boolean;
  isEditorOpen: boolean;
  filename: string;
  onClose: () => void;
  children: ReactNode;
};

/** The column beside the sidebar. On a narrow screen it is hidden, or covers the whole window. */
function EditorPlace({ isNarrow, isEditorOpen, filename, onClose, children }: EditorPlaceProps) {
  const place = useRef<HTMLDivElement>(null);
  const isWindow = isNarrow && isEditorOpen;
  const modal = useModalInPlace(place, { isOpen: isWindow, label: filename, onClose });
  return (
    <div ref={place} {...modal} className={`flex-col ${placeClass(isNarrow, isWindow)}`}>
      {isWindow && (
        <div className="flex items-center gap-3 border-line border-b px-4 py-2">
          <h2 className="min-w-0 flex-1 truncate font-semibold text-base">{filename}</h2>
          <SecondaryButton className="tap" onClick={onClose}>
            Close
          </SecondaryButton>
        </div>
      )}
      {children}
    </div>
  );
}
