import { useEffect, useRef, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import type { DocumentSuggestion } from '../../contracts/classify-document';
import { addFiles } from '../../files/chosen-files';
import type { StoredFile } from '../../files/file-api';
import { LocalFilePreview, PreviewCard, PreviewSheet } from '../../files/LocalFilePreview';
import { createPreviewWindow } from '../../files/preview-window';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { Overlay } from '../../kit/pop-ups/Overlay';
import { useSaving } from '../../kit/use-saving';
import type { Dropped } from '../../lib/device/dropped-files';
import { useFileDrop } from '../../lib/device/use-file-drop';
import { useIsWide } from '../../lib/device/use-matches';
import { suggestDocument } from '../suggest-document';
import { AssistantHead } from './AssistantHead';
import { AssistantBubble, type Mood, UserBubble } from './Bubbles';
import { isComplete, startDestination } from './destination';
import { FileStep } from './FileStep';
import { type DocumentTemplate, SourceStep, TemplateStep } from './SourceStep';
import { TypeStep } from './TypeStep';
import { templateFile } from './template-file';
import { useCreation } from './use-creation';
import { WhereItGoes } from './WhereItGoes';

type Step = 'source' | 'templates' | 'files' | 'working' | 'type' | 'party' | 'saving';

const STEPS: Record<Step, { number: number; mood: Mood }> = {
  source: { number: 0, mood: 'hello' },
  templates: { number: 0, mood: 'helping' },
  files: { number: 0, mood: 'helping' },
  working: { number: 0, mood: 'thinking' },
  type: { number: 1, mood: 'idea' },
  party: { number: 2, mood: 'focused' },
  saving: { number: 3, mood: 'celebrating' },
};

/** How long the dialog refuses to close after opening the file chooser, whose last press may reach the page too. */
const CHOOSER_MS = 1500;

type NewDocumentAssistantProps = {
  templates: DocumentTemplate[];
  /** The files that the dialog was opened with. */
  dropped: Dropped;
  onClose: () => void;
  /** Called with the stored files, in the order in which they were chosen. */
  onDone: (files: StoredFile[]) => void;
  /** Called after a failed attempt, which may still have created records. */
  onRefresh: () => void;
};

/** The new-document dialog: a short conversation about the document's source, type and destination. */
export function NewDocumentAssistant({ templates, dropped, onClose, onDone, onRefresh }: NewDocumentAssistantProps) {
  const { getToken } = useAuth();
  const isWide = useIsWide();
  const [begun] = useState(() => addFiles([], dropped));
  const [files, setFiles] = useState(begun.files);
  const [fileError, setFileError] = useState(begun.error);
  const { busy, error: refusal, setError, save } = useSaving({ staysBusy: true });
  const error = refusal || fileError;
  const [reached, setStep] = useState<Step>(files.length > 0 ? 'files' : 'source');
  const step = busy ? 'saving' : reached;
  const [source, setSource] = useState<'upload' | 'template'>('upload');
  const [suggestion, setSuggestion] = useState<DocumentSuggestion>({ type: 'other' });
  const [type, setType] = useState(suggestion.type);
  const [isSheetOpen, setIsSheetOpen] = useState(false);
  const [popup] = useState(createPreviewWindow);
  useEffect(() => () => popup.close(), [popup]);
  const { destination, setDestination, create } = useCreation(files, getToken);
  const chooserOpened = useRef(0);
  const question = useQuestion(`${step} ${files.length}`);

  const add = (more: Dropped) => {
    const next = addFiles(files, more);
    setFileError(next.error);
    if (next.files.length === files.length) return;
    setFiles(next.files);
    setSource('upload');
    setStep('files');
  };
  const isOver = useFileDrop((more) => {
    if (['source', 'templates', 'files'].includes(step)) add(more);
  });
  const remove = (file: File) => {
    setFiles(files.filter((one) => one !== file));
  };

  const ask = (found: DocumentSuggestion) => {
    setSuggestion(found);
    setType(found.type);
    setStep('type');
  };
  const suggest = async (file: File) => {
    setFileError('');
    setStep('working');
    ask(await suggestDocument(file, getToken));
  };
  const begin = ({ name, kind }: DocumentTemplate) => {
    setFileError('');
    setFiles([templateFile(name)]);
    ask({ type: kind === 'invoice' ? 'bill' : 'other' });
  };
  const changeFiles = () => {
    popup.close();
    setError(null);
    setFileError('');
    setIsSheetOpen(false);
    setStep('files');
  };
  const place = () => {
    setDestination(startDestination(suggestion.partyName));
    setStep('party');
  };
  const store = () =>
    save(async () => {
      try {
        onDone(await create());
      } catch (failure) {
        onRefresh();
        throw failure;
      }
    });
  const close = () => {
    if (step !== 'saving' && Date.now() - chooserOpened.current > CHOOSER_MS) onClose();
  };

  const [file] = files;
  const others = files.length - 1;
  const shown = ['working', 'type', 'party', 'saving'].includes(step) ? file : undefined;
  const { number, mood } = STEPS[step];
  return (
    <Overlay onClose={close} className="z-dialog flex items-center justify-center p-4">
      <div
        role="dialog"
        aria-modal="true"
        aria-label="New document"
        aria-busy={step === 'saving' || undefined}
        tabIndex={-1}
        className={`relative flex max-h-full w-full animate-pop overflow-hidden rounded-xl border border-line bg-raised shadow-dialog outline-none ${
          shown && isWide ? 'h-200 max-w-6xl' : 'max-w-xl'
        }`}
      >
        <div className={`flex min-w-0 flex-col ${shown && isWide ? 'w-2/5 border-line border-r' : 'w-full'}`}>
          <AssistantHead
            mood={mood}
            step={number}
            onPreview={shown && !isWide ? () => setIsSheetOpen(true) : undefined}
          />
          <div
            role="log"
            aria-label="Document assistant"
            className="relative flex min-h-0 flex-1 flex-col gap-3 overflow-y-auto overscroll-contain p-4"
          >
            <AssistantBubble mood="hello">
              How should we bring this document in? Upload it from this device, or start from a template.
            </AssistantBubble>
            {step !== 'source' && <UserBubble>{source === 'upload' ? 'Upload file' : 'From a template'}</UserBubble>}
            {shown && !isWide && <PreviewCard file={shown} others={others} onOpen={() => setIsSheetOpen(true)} />}
            {shown && step !== 'working' && (
              <UserBubble>
                <span className="mr-3 font-medium">
                  {shown.name}
                  {others > 0 && ` (+${others} more)`}
                </span>
                {step !== 'saving' && (
                  <button type="button" onClick={changeFiles} className="tap text-xs underline">
                    {others > 0 ? 'Change files' : 'Change file'}
                  </button>
                )}
              </UserBubble>
            )}
            <div ref={question} tabIndex={-1} className="flex scroll-mt-4 flex-col gap-3 outline-none">
              {step === 'source' && (
                <SourceStep
                  templates={templates}
                  onUpload={() => {
                    setSource('upload');
                    setStep('files');
                  }}
                  onTemplates={() => {
                    setSource('template');
                    setStep('templates');
                  }}
                />
              )}
              {step === 'templates' && (
                <TemplateStep templates={templates} onUse={begin} onBack={() => setStep('source')} />
              )}
              {step === 'files' && (
                <FileStep
                  {...{ files, isWide, isOver }}
                  onAdd={(chosen) => {
                    chooserOpened.current = 0;
                    add({ files: chosen, hasFolder: false });
                  }}
                  onRemove={remove}
                  onChooser={() => {
                    chooserOpened.current = Date.now();
                  }}
                />
              )}
              {step === 'working' && (
                <AssistantBubble mood="thinking">
                  Figuring out what this is…
                  <span className="block text-ink-2 text-xs">{file?.name}</span>
                </AssistantBubble>
              )}
              {step === 'type' && (
                <TypeStep
                  suggested={suggestion.type}
                  isFromTemplate={source === 'template'}
                  type={type}
                  onType={setType}
                />
              )}
              {step === 'saving' && (
                <AssistantBubble mood="celebrating">
                  Creating document…
                  <span className="block text-ink-2 text-xs">Uploading and linking</span>
                </AssistantBubble>
              )}
              {step === 'party' && (
                <WhereItGoes
                  suggestion={{ ...suggestion, type }}
                  onChange={setDestination}
                  onError={setError}
                  {...{ destination, getToken }}
                />
              )}
            </div>
          </div>
          <div className="border-line border-t p-4">
            <FormError>{error}</FormError>
            <div className={`flex justify-end gap-2 ${error ? 'mt-3' : ''}`}>
              <SecondaryButton disabled={step === 'saving'} onClick={onClose}>
                Cancel
              </SecondaryButton>
              {step === 'files' && (
                <PrimaryButton disabled={!file} onClick={() => file && suggest(file)}>
                  {others > 0 ? `Continue with ${files.length} files` : 'Continue'}
                </PrimaryButton>
              )}
              {step === 'type' && <PrimaryButton onClick={place}>Continue</PrimaryButton>}
              {step === 'party' && (
                <PrimaryButton disabled={!isComplete(destination)} onClick={store}>
                  Create document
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

/** Scrolls each new question into view and focuses it, because the pressed button has been removed. */
function useQuestion(name: string) {
  const question = useRef<HTMLDivElement>(null);
  const last = useRef(name);
  useEffect(() => {
    if (name === last.current) return;
    last.current = name;
    const now = document.activeElement;
    if (!now || now === document.body || now.checkVisibility?.() === false) {
      question.current?.focus({ preventScroll: true });
    }
    question.current?.scrollIntoView?.({ block: 'start' });
  }, [name]);
  return question;
}
