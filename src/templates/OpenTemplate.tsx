import { LinkButton } from '../kit/Button';
import { FailedState, LoadingState } from '../kit/states';
import { useLoad } from '../kit/use-load';
import { cloneInvoiceTemplate, type InvoiceTemplate } from '../state/invoice-template';
import { InvoiceTemplateEditor } from './editor/InvoiceTemplateEditor';
import { PROVIDED_TEMPLATES } from './provided-templates';
import { type TemplateListEntry, updatedToday } from './template-entry';
import type { SendVia, ServerTemplateOperations, SharedEditorInputs, TemplateEdits } from './template-operations';

export type OpenTemplateInputs = {
  editorInputs: SharedEditorInputs;
  /** The settings of the default template. */
  liveDefaults: InvoiceTemplate;
  canChangeDefaults: boolean;
  /** Resolves to the template as it was saved. */
  onSaveLive: (edits: TemplateEdits) => Promise<InvoiceTemplate>;
  /** Changes the list as it is at that moment. */
  onChange: (change: (templates: TemplateListEntry[]) => TemplateListEntry[]) => void;
  /** Absent in the sample workspace. */
  server?: ServerTemplateOperations;
};

type OpenTemplateProps = OpenTemplateInputs & { entry: TemplateListEntry; onBack: () => void };

/** One template in the editor, below the way back to the list. */
export function OpenTemplate(props: OpenTemplateProps) {
  const { entry, server, onBack } = props;
  const { templateId } = entry;
  const read = server && templateId ? () => server.onLoadTemplate(templateId).then(() => true) : null;
  // Every opening waits for a fresh read: a save sends all settings, and would put back an old next number.
  const { value: isRead, loading, error, reload } = useLoad(read, [templateId]);
  const isReady = isRead || !read;
  return (
    <div>
      <p className="mb-3 flex items-baseline gap-3">
        <LinkButton autoFocus className="tap shrink-0" onClick={onBack}>
          ← Templates
        </LinkButton>
        <span className="truncate text-ink-2">{entry.name}</span>
      </p>
      {isReady && <InvoiceTemplateEditor {...bindEditor(props)} paperFailed={!loading} onRetryPaper={reload} />}
      {!isReady && error && <FailedState title="The template could not be read." why={error} onRetry={reload} />}
      {!isReady && !error && <LoadingState label="Loading this template…" />}
    </div>
  );
}

/** The editor's inputs for one entry. */
function bindEditor(props: OpenTemplateProps) {
  const { entry, editorInputs, liveDefaults, canChangeDefaults, onSaveLive, onChange, server } = props;
  const { id, templateId, live, paperHtml, paperDraftHtml, paperLogoUrl } = entry;
  const isProvided = PROVIDED_TEMPLATES.includes(entry);
  const changeEntry = (changes: (now: TemplateListEntry) => Partial<TemplateListEntry>) =>
    onChange((list) => list.map((one) => (one.id === id ? { ...one, ...changes(one) } : one)));

  function store(edits: TemplateEdits) {
    if (live) return onSaveLive(edits);
    return server && templateId ? server.onSaveTemplate(templateId, edits) : edits.typed;
  }
  async function onSave(edits: TemplateEdits) {
    if (isProvided) return edits.typed;
    const saved = cloneInvoiceTemplate(await store(edits));
    changeEntry(() => ({ defaults: saved, updatedAt: updatedToday() }));
    return saved;
  }

  const inputs = {
    ...editorInputs,
    value: live ? liveDefaults : entry.defaults,
    readOnly: live && !canChangeDefaults,
    customPaper: Boolean(entry.hasDraft || entry.hasPaper || paperDraftHtml || paperHtml),
    paperHtml,
    paperDraftHtml,
    paperLogoUrl,
    onSave,
    savedMessage: isProvided ? 'This template is provided by Plovrin. Your templates are unchanged.' : undefined,
  };
  if (!server || !templateId) return inputs;
  return {
    ...inputs,
    onUpdatePaperDraft: (change: (layout: string) => string) => server.onUpdatePaperDraft(templateId, change),
    onSavePaper: () => server.onSavePaper(templateId),
    onDiscardPaper: () => server.onDiscardPaper(templateId),
    onUploadPaperLogo: (file: File) => server.onUploadPaperLogo(templateId, file),
    onClearPaperLogo: () => server.onClearPaperLogo(templateId),
    async onSetSendFrom(via: SendVia) {
      const sendFrom = await server.onSetSendFrom(live ? null : templateId, via);
      changeEntry(({ defaults }) => ({ defaults: { ...defaults, sendFrom } }));
      return sendFrom;
    },
  };
}
