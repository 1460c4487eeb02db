/*
 * Holds the editing session for one invoice template and puts the previews, the settings column,
 * the save bar and the dialogs around it. A store created on mount keeps the draft, the saved copy
 * and the state of saving; children receive the draft and send patches back to it. Newly loaded
 * values enter through takeSaved, and requests leave through functions that are given the store
 * and the inputs. Saving starts at requestTemplateSave, while a list in `review` opens a dialog
 * whose button calls saveTemplate directly.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { coverMark } from '../../kit/focus';
import { SparklesIcon } from '../../kit/icons';
import { Note } from '../../kit/Note';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { SectionTitle } from '../../kit/SectionTitle';
import { FailedState, LoadingState } from '../../kit/states';
import { Tabs } from '../../kit/Tabs';
import { askToLeave, useUnsaved } from '../../kit/use-unsaved';
import { ChangeLines } from './controls';
import { changeLines, changesBilling } from './describe-changes';
import { EmailTemplatePreview } from './EmailTemplatePreview';
import {
  changeSendFrom,
  createEditor,
  discardTemplateChanges,
  type Editor,
  type EditorInputs,
  isNumberingChanged,
  isUnsaved,
  layoutOf,
  matchTemplateSample,
  type Patch,
  patchDraft,
  problemsOf,
  requestTemplateSave,
  saveTemplate,
  takeSaved,
  togglePaperRegion,
} from './editor-state';
import { InvoiceLayoutPreview } from './InvoiceLayoutPreview';
import { PaperTemplatePreview } from './PaperTemplatePreview';
import { presentRegions, removeHiddenRegions, renderPaperPreview } from './paper-layout';
import { SampleDialog } from './SampleDialog';
import { emailSampleValues, paperPreviewValues } from './sample-invoice';
import { TemplateSettings } from './TemplateSettings';

/**
 * The tabs are rendered outside the disabled fieldset, so a reader without the right to edit can
 * still switch previews.
 */
const TABS = [
  { id: 'invoice', label: 'Invoice preview' },
  { id: 'email', label: 'Email preview' },
] as const;

/** Shapes one template on a sample invoice and its e-mail. Every request goes through the inputs. */
export function InvoiceTemplateEditor(inputs: EditorInputs) {
  const { value, readOnly, customPaper, paperHtml, paperDraftHtml, companyName } = inputs;
  // The initialiser runs once per mount, so the store outlives re-renders and a later `value` does
  // not replace it. Calling createEditor in the render body would drop the draft on every render.
  const [editor] = useState(() => createEditor(value));
  // Subscribes to the whole store: any change in it renders the editor anew, and the values
  // derived below are never older than the draft.
  const state = useStore(editor);
  const { draft, saved, review } = state;
  // The tab and the sample dialog are local state, because they are no part of the template and
  // must not count as unsaved changes.
  const [tab, setTab] = useState<'invoice' | 'email'>('invoice');
  const [asksForSample, setAsksForSample] = useState(false);

  // Brings a newly loaded template into the existing store after the render. It also runs after
  // the first one, with the value the store was created from. The effect below it empties the list
  // of hidden regions when either paper document changes, since ids chosen on one layout say
  // nothing about the next.
  useEffect(() => takeSaved(editor, value), [editor, value]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the switches belong to the layout they were set on.
  useEffect(() => editor.setState({ hidden: [] }), [editor, paperHtml, paperDraftHtml]);
  // Always false for a reader, which also keeps the question on leaving from appearing.
  const unsaved = !readOnly && isUnsaved(state, inputs);
  // During a save the guard is off, although the draft may still differ from the saved copy; it
  // comes back if the save ends and changes remain.
  useUnsaved(unsaved && !state.saving, () => askToLeave('You have unsaved invoice template changes.'));

  // The one way for the children to change the draft. A patch names only the fields that change,
  // so two parts of the form need not know of each other's.
  const onPatch: Patch = (fields) => patchDraft(editor, fields);
  // Problems stay hidden until isAttempted is set, so nobody is scolded for a half-typed field.
  // From then on they are computed on each render, and a message goes as soon as its field is put
  // right.
  const errors = state.isAttempted ? problemsOf(state, inputs) : {};
  // Empty when there are no errors, and the status line relies on that: problems come first, then
  // the unsaved text, then 'All changes saved'.
  const problems = Object.values(errors).join(' ');
  // With a custom paper the bar doesn't list the changed settings, so this text asks for a look at
  // the layout as well.
  const unsavedText = customPaper ? 'Review the layout and settings, then save.' : 'Unsaved changes';
  const howToEdit = customPaper
    ? 'Review the layout, then save.'
    : 'Edit the preview on the left. Use Create from sample to match an existing invoice.';
  // `review` is both the content of the dialog and the flag that it is open. Clearing it closes
  // the dialog and leaves the draft as it was.
  const closeReview = () => editor.setState({ review: null });

  return (
    <div className="@container space-y-3">
      <SectionTitle
        title="Invoice template"
        hideSubtitleOnMobile={false}
        subtitle={readOnly ? undefined : howToEdit}
        action={
          <SecondaryButton disabled={readOnly} onClick={() => setAsksForSample(true)}>
            <SparklesIcon size={14} />
            Create from sample
          </SecondaryButton>
        }
      />
      {readOnly && <Note>Ask an administrator to change the default template.</Note>}
      <div className="grid @4xl:grid-cols-[minmax(0,1fr)_17.5rem] grid-cols-[minmax(0,1fr)] items-start gap-5">
        <div className="space-y-4">
          <div className="*:px-1.5">
            <Tabs label="Previews" tabs={TABS} active={tab} onTab={setTab} />
          </div>
          <fieldset disabled={readOnly} className="min-w-0">
            {tab === 'email' && (
              <EmailTemplatePreview
                draft={draft}
                errors={errors}
                onPatch={onPatch}
                sampleVars={emailSampleValues(draft, companyName)}
                senderEmail={inputs.currentUser.email}
                onSendFromChange={inputs.onSetSendFrom && ((via) => changeSendFrom(editor, inputs, via))}
              />
            )}
            {tab === 'invoice' && customPaper && <CustomLayout editor={editor} inputs={inputs} />}
            {tab === 'invoice' && !customPaper && (
              <InvoiceLayoutPreview
                draft={draft}
                errors={errors}
                onPatch={onPatch}
                readOnly={readOnly}
                companyFallback={companyName}
                numberingChanged={isNumberingChanged(state)}
              />
            )}
          </fieldset>
        </div>
        <TemplateSettings editor={editor} inputs={inputs} draft={draft} errors={errors} onPatch={onPatch} />
      </div>
      {!readOnly && (
        <div
          data-action-bar
          {...coverMark}
          className="sticky -bottom-4 z-sticky flex flex-wrap items-end justify-end gap-2 border-line border-t bg-canvas py-3 md:-bottom-5 md:pr-16"
        >
          <div className="min-w-0 flex-1 basis-40 self-center">
            {/* The changes are listed here, because a box that grew above the preview would move the field being typed in. */}
            {unsaved && !customPaper && (
              <div className="mb-1 max-h-16 overflow-y-auto text-xs">
                <p className="font-medium text-warning">You have unsaved changes.</p>
                <ChangeLines lines={changeLines(saved, draft)} inline />
              </div>
            )}
            <p role="status" className={problems ? 'text-danger' : 'text-ink-2'}>
              {problems || (unsaved ? unsavedText : 'All changes saved')}
            </p>
          </div>
          <div className="flex gap-2">
            <SecondaryButton onClick={() => discardTemplateChanges(editor, inputs)}>Discard changes</SecondaryButton>
            <PrimaryButton
              disabled={!unsaved || state.deleting.length > 0}
              busy={state.saving !== null}
              onClick={() => requestTemplateSave(editor, inputs)}
            >
              {state.saving ? 'Saving…' : 'Save changes'}
            </PrimaryButton>
          </div>
        </div>
      )}
      {asksForSample && (
        <SampleDialog
          customPaper={customPaper}
          onMatch={(sample) => matchTemplateSample(editor, inputs, sample)}
          onToast={inputs.onToast}
          onClose={() => setAsksForSample(false)}
        />
      )}
      {review && (
        <Dialog
          title="Confirm financial defaults"
          onClose={closeReview}
          footer={
            <>
              <SecondaryButton onClick={closeReview}>Cancel</SecondaryButton>
              <PrimaryButton onClick={() => saveTemplate(editor, inputs)}>Save changes</PrimaryButton>
            </>
          }
        >
          <ChangeLines lines={review} mark="•" />
          {changesBilling(saved, draft) && (
            <p className="mt-3 text-ink-2">
              Clients that have payment terms or a currency of their own keep them. Change those on the client's page.
            </p>
          )}
        </Dialog>
      )}
    </div>
  );
}

/**
 * Shows a custom paper layout with switches for its regions. It reads the draft and the hidden ids
 * from the store itself, so the parent has only the store and the inputs to pass.
 */
function CustomLayout({ editor, inputs }: { editor: Editor; inputs: EditorInputs }) {
  const { draft, hidden } = useStore(editor);
  const layout = layoutOf(inputs);
  // The order of these two checks matters: a missing layout counts as loading until paperFailed is
  // set, and only then offers a retry. A layout that is there is shown even if paperFailed is set.
  if (!layout && !inputs.paperFailed) return <LoadingState label="Loading the template…" />;
  if (!layout) return <FailedState title="The template could not be read." why="" onRetry={inputs.onRetryPaper} />;
  // The logo uploaded for the paper wins over the organization's. Only the former counts as
  // uploaded below. The list of present regions is taken from the full layout and the html from
  // the reduced one, so a region that was switched off keeps its switch and can be brought back.
  const values = paperPreviewValues(draft, inputs.paperLogoUrl || inputs.organizationLogoUrl);
  return (
    <PaperTemplatePreview
      html={renderPaperPreview(removeHiddenRegions(layout, hidden), values)}
      present={presentRegions(layout)}
      hidden={hidden}
      onToggle={(id, show) => togglePaperRegion(editor, inputs, id, show)}
      hasUploadedLogo={Boolean(inputs.paperLogoUrl)}
      onUploadLogo={inputs.onUploadPaperLogo}
      onClearLogo={inputs.onClearPaperLogo}
    />
  );
}
