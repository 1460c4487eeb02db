import { useEffect, useRef, useState } from 'react';
import type { Mood } from '../../assistant/AssistantAvatar';
import { useAuth } from '../../auth/AuthProvider';
import type { ClientTerms } from '../../companies/company-rules';
import { GmailAttachmentSearch } from '../../connections/gmail/GmailAttachmentSearch';
import { getGoogleStatus } from '../../connections/google-api';
import type { StoredFile } from '../../files/file-api';
import { LocalFilePreview, PreviewCard, PreviewSheet } from '../../files/LocalFilePreview';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { isFocusLost } from '../../kit/focus';
import { Overlay } from '../../kit/pop-ups/Overlay';
import { useLoad } from '../../kit/use-load';
import { isMobileBuild } from '../../lib/build-settings';
import type { Dropped } from '../../lib/device/dropped-files';
import { useFileDrop } from '../../lib/device/use-file-drop';
import { useIsWide } from '../../lib/device/use-matches';
import { AssistantHead } from './AssistantHead';
import { AssistantBubble, UserBubble } from './Bubbles';
import { FileStep } from './FileStep';
import { type DocumentTemplate, SOURCE_TITLES, SourceStep, TemplateStep } from './SourceStep';
import { type ContinuedType, TypeStep } from './TypeStep';
import { type Phase, useConversation } from './use-conversation';
import { WhereItGoes } from './WhereItGoes';

const PHASES: Record<Phase, { step: number; mood: Mood }> = {
  source: { step: 0, mood: 'hello' },
  gmail: { step: 0, mood: 'hello' },
  templates: { step: 0, mood: 'helping' },
  files: { step: 0, mood: 'helping' },
  working: { step: 0, mood: 'thinking' },
  type: { step: 1, mood: 'idea' },
  party: { step: 2, mood: 'focused' },
  saving: { step: 3, mood: 'celebrating' },
};

/** How long the dialog refuses to close after opening the file chooser, whose last press may reach the page too. */
const CHOOSER_MS = 1500;

const NOTHING_DROPPED: Dropped = { files: [], hasFolder: false };

export type ContinueFlowRequest = { type: ContinuedType; files: File[] };

type NewDocumentAssistantProps = {
  templates?: DocumentTemplate[];
  /** The files that the dialog was opened with. */
  dropped?: Dropped;
  newClientTerms?: ClientTerms;
  onClose: () => void;
  /** Called with the first file's record, once all files are stored. */
  onDone: (file: StoredFile) => void;
  /** Called after a failed attempt, which may still have created records. */
  onRefresh: () => void;
  onOpenIntegrations?: () => void;
  /** Takes over a contract, bill or receipt. The dialog then stores nothing, and the host closes it. */
  onContinueFlow?: (flow: ContinueFlowRequest) => void;
  /** The types that `onContinueFlow` takes, when it does not take them all. The dialog stores the others itself. */
  continuedTypes?: readonly string[];
};

/** The new-document dialog: a short conversation about the document's source, type and destination. */
export function NewDocumentAssistant(props: NewDocumentAssistantProps) {
  const { templates = [], dropped = NOTHING_DROPPED, onClose, onDone, onRefresh } = props;
  const { newClientTerms, onOpenIntegrations, onContinueFlow, continuedTypes } = props;
  const { getToken } = useAuth();
  const isWide = useIsWide();
  const google = useLoad(getToken && (() => getGoogleStatus(getToken)), [getToken]);
  const conversation = useConversation(getToken, { dropped, newClientTerms, onDone, onRefresh });
  const { phase, busy, mayClose, error, source, files, suggestion, type, popup, add, chooseSource } = conversation;
  const [isSheetOpen, setIsSheetOpen] = useState(false);
  const chooserOpened = useRef(0);
  const { work, company } = conversation.destination;
  const question = useQuestion([phase, files.length, type, work.by, company.by, busy].join());
  const isOver = useFileDrop((more) => {
    if (!busy && ['source', 'templates', 'files'].includes(phase)) add(more);
  });

  const isContinued = onContinueFlow !== undefined && (!continuedTypes || continuedTypes.includes(type));
  const handOn = (continued: ContinuedType) => {
    popup.close();
    onContinueFlow?.({ type: continued, files: [...files] });
  };
  const close = () => {
    if (mayClose && Date.now() - chooserOpened.current > CHOOSER_MS) onClose();
  };

  const [file] = files;
  const others = files.length - 1;
  const shown = ['working', 'type', 'party', 'saving'].includes(phase) ? file : undefined;
  const { step, mood } = PHASES[phase];
  return (
    <Overlay onClose={close} className="z-dialog flex items-center justify-center p-4">
      <div
        role="dialog"
        aria-modal="true"
        aria-label="New document"
        aria-busy={busy || undefined}
        tabIndex={-1}
        className={`relative flex max-h-full w-full animate-pop overflow-hidden rounded-xl border border-line bg-raised shadow-dialog outline-none ${
          shown && isWide ? 'h-200 max-w-6xl' : 'max-w-xl'
        }`}
      >
        <div
          className={`flex min-w-0 flex-col low:overflow-y-auto ${shown && isWide ? 'w-2/5 border-line border-r' : 'w-full'}`}
        >
          {/* In a low window, the head scrolls with the conversation, and a long refusal leaves room for both. */}
          <div className="flex min-h-0 flex-1 flex-col low:min-h-40 low:scroll-pb-14 low:overflow-y-auto">
            <AssistantHead
              mood={mood}
              step={step}
              onPreview={shown && !isWide ? () => setIsSheetOpen(true) : undefined}
            />
            <div
              role="log"
              aria-label="Document assistant"
              className="relative flex min-h-0 flex-1 scroll-pb-14 flex-col gap-3 overflow-y-auto overscroll-contain p-4 low:flex-none low:overflow-visible"
            >
              {shown && !isWide && <PreviewCard file={shown} others={others} onOpen={() => setIsSheetOpen(true)} />}
              <AssistantBubble mood="hello">
                How should we bring this document in? Upload from this device{!isMobileBuild && ', pick from Drive'}, or
                start from a template.
              </AssistantBubble>
              {source && <UserBubble>{SOURCE_TITLES[source]}</UserBubble>}
              {shown && phase !== 'working' && (
                <UserBubble>
                  <span className="mr-3 font-medium">
                    {shown.name}
                    {others > 0 && ` (+${others} more)`}
                  </span>
                  {phase !== 'saving' && (
                    <button type="button" onClick={conversation.changeFiles} className="tap text-xs underline">
                      {others > 0 ? 'Change files' : 'Change file'}
                    </button>
                  )}
                </UserBubble>
              )}
              <div ref={question} tabIndex={-1} className="flex flex-col gap-3 outline-none">
                {phase === 'source' && (
                  <SourceStep
                    templates={templates}
                    busy={busy}
                    onOpenIntegrations={onOpenIntegrations}
                    google={google.value}
                    onCheckAgain={google.error ? google.reload : undefined}
                    onSource={chooseSource}
                    onDrive={conversation.pickFromDrive}
                  />
                )}
                {phase === 'gmail' && getToken && (
                  <>
                    <AssistantBubble mood="helping">
                      Here are recent attachments from your Gmail. Import the one you need.
                    </AssistantBubble>
                    <GmailAttachmentSearch
                      getToken={getToken}
                      onOpenIntegrations={onOpenIntegrations}
                      onPick={(picked) => add({ files: [picked], hasFolder: false }, 'gmail')}
                      onCancel={() => chooseSource(null)}
                    />
                  </>
                )}
                {phase === 'templates' && (
                  <TemplateStep
                    templates={templates}
                    onUse={conversation.startFromTemplate}
                    onBack={() => chooseSource(null)}
                  />
                )}
                {phase === 'files' && (
                  <FileStep
                    files={files}
                    isWide={isWide}
                    isOver={isOver}
                    onAdd={(chosen) => {
                      chooserOpened.current = 0;
                      add({ files: chosen, hasFolder: false });
                    }}
                    onRemove={conversation.remove}
                    onChooser={() => {
                      chooserOpened.current = Date.now();
                    }}
                  />
                )}
                {phase === 'working' && (
                  <AssistantBubble mood="thinking">
                    Figuring out what this is…
                    <span className="block text-ink-2 text-xs">{file?.name}</span>
                  </AssistantBubble>
                )}
                {phase === 'type' && (
                  <TypeStep
                    suggested={suggestion.type}
                    isFromTemplate={conversation.isFromTemplate}
                    type={type}
                    onType={conversation.setType}
                    onContinue={conversation.askDestination}
                    onHandOn={isContinued ? handOn : undefined}
                  />
                )}
                {phase === 'party' && (
                  <WhereItGoes
                    suggestion={{ ...suggestion, type }}
                    destination={conversation.destination}
                    getToken={getToken}
                    onChange={conversation.setDestination}
                    onError={conversation.setError}
                    onCreate={conversation.create}
                  />
                )}
                {phase === 'saving' && (
                  <AssistantBubble mood="celebrating">
                    Creating document…
                    <span className="block text-ink-2 text-xs">Uploading and linking</span>
                  </AssistantBubble>
                )}
              </div>
            </div>
          </div>
          <div className="border-line border-t px-4 py-3">
            <FormError>{error}</FormError>
            <div className={`flex justify-end gap-2 ${error ? 'mt-3' : ''}`}>
              <SecondaryButton disabled={!mayClose} onClick={onClose}>
                Cancel
              </SecondaryButton>
              {phase === 'files' && (
                <PrimaryButton disabled={!file} onClick={conversation.suggest}>
                  {others > 0 ? `Continue with ${files.length} files` : 'Continue'}
                </PrimaryButton>
              )}
            </div>
          </div>
        </div>
        {shown && isWide && (
          <div className="flex w-3/5 flex-col bg-sunken">
            <LocalFilePreview file={shown} others={others} onOpenWindow={() => popup.show(shown)} />
          </div>
        )}
      </div>
      {shown && !isWide && isSheetOpen && <PreviewSheet file={shown} onClose={() => setIsSheetOpen(false)} />}
    </Overlay>
  );
}

/** When `name` changes, scrolls the conversation to its end, and focuses the question if the pressed button is gone. */
function useQuestion(name: string) {
  const question = useRef<HTMLDivElement>(null);
  const last = useRef(name);
  useEffect(() => {
    if (name === last.current) return;
    last.current = name;
    const focused = document.activeElement;
    if (isFocusLost() || focused?.matches(':disabled') || focused?.checkVisibility?.() === false) {
      question.current?.focus({ preventScroll: true });
    }
    const log = question.current?.parentElement;
    // In a low window, the column around the log scrolls in its place.
    for (const box of [log, log?.parentElement]) {
      if (box) box.scrollTop = box.scrollHeight;
    }
  }, [name]);
  return question;
}
