/*
 * Renders the e-mail side of the template editor as a controlled form: it keeps no state, shows
 * what the draft holds and sends edits up through onPatch as patches of the changed field. Subject
 * and message each pass through renderTemplate with the sample values, so the filled form under a
 * field follows the draft on the next render. The send-from choice takes another road: it goes to
 * the asynchronous onSendFromChange and not into a patch.
 */
import { SecondaryButton } from '../../kit/Button';
import { Checkbox, TextArea, TextField } from '../../kit/fields/Field';
import { Surface } from '../../kit/Surface';
import { DEFAULT_SENDER_ADDRESS } from '../../lib/build-settings';
import { SendFromPicker } from '../SendFromPicker';
import type { SendVia } from '../template-operations';
import { INVOICE_TEMPLATE_VARIABLES, renderTemplate } from '../template-rules';
import { type DraftProps, ErrorText } from './controls';
import { gmailAddressOf } from './editor-state';
import type { TemplateEmailSampleValues } from './sample-invoice';

type EmailTemplatePreviewProps = DraftProps & {
  sampleVars: TemplateEmailSampleValues;
  senderEmail: string;
  /**
   * When this is left out the send-from picker is not rendered, and the same holds while the draft
   * has no sendFrom.
   */
  onSendFromChange?: (via: SendVia) => Promise<void>;
};

/**
 * The filled texts are plain strings, so without pre-wrap the line breaks of a message would
 * collapse into spaces.
 */
const FILLED = 'whitespace-pre-wrap rounded-md bg-sunken px-3 py-2 [overflow-wrap:anywhere]';

/** The e-mail that carries an invoice: its texts, each above its filled form, and how it is sent. */
export function EmailTemplatePreview(props: EmailTemplatePreviewProps) {
  const { draft, errors, onPatch, sampleVars, senderEmail, onSendFromChange } = props;
  const { sendFrom, emailSubject, emailMessage } = draft;
  const gmail = gmailAddressOf(sendFrom);
  // The first non-empty address wins. Trimming matters for the order: a senderEmail of two spaces
  // becomes '' and lets the draft's own address through. If nothing is left, the header shows a
  // dash.
  const replyTo = gmail || senderEmail.trim() || draft.replyToEmail.trim();
  // Called with a field name, it returns the handler for that field's buttons, so both bars share
  // one rule. The variable goes to the end of the text, not to the cursor.
  const insertTemplateVariable = (field: 'emailSubject' | 'emailMessage') => (key: string) => {
    const text = draft[field];
    // Keeps a variable from sticking to the word before it: with the key 'total', 'Hi' becomes 'Hi
    // {{total}}', while '' and 'Hi ' get no further space. A text that ends in a line break does
    // get one.
    const gap = text === '' || text.endsWith(' ') ? '' : ' ';
    onPatch({ [field]: `${text}${gap}{{${key}}}` });
  };
  return (
    <Surface className="divide-y divide-line *:space-y-2.5 *:p-4">
      <div>
        <p className="text-ink-3 text-xs">Outlined fields are editable · insert variables into subject or message</p>
        <p className="[overflow-wrap:anywhere]">
          <span className="text-ink-2">From</span>{' '}
          <span className="font-medium">{draft.senderName || 'Your organization'}</span>
          {sendFrom && ` <${gmail || DEFAULT_SENDER_ADDRESS}>`} <span className="text-ink-2">· Reply-to</span>{' '}
          <span title={replyTo}>{replyTo || '—'}</span>
        </p>
        <p className="text-ink-2 text-xs">
          When someone sends an invoice, replies go to their connected Gmail (or signup email) and anyone on Cc — not a
          fixed address here. Automated sends use the mailbox under Send from
          {sendFrom?.via === 'gmail' ? '.' : ' (or this fallback when From is Plovrin).'}
        </p>
        <ErrorText>{errors.replyToEmail}</ErrorText>
      </div>
      <div>
        <TextField
          label="Subject"
          aria-label="Email subject"
          error={errors.emailSubject}
          value={emailSubject}
          onChange={({ target }) => onPatch({ emailSubject: target.value })}
        />
        <VariableInsertBar into="subject" onInsert={insertTemplateVariable('emailSubject')} />
        <p className={FILLED}>
          <span className="text-ink-2">Preview:</span> {renderTemplate(emailSubject, sampleVars)}
        </p>
      </div>
      <div>
        <TextArea
          label="Message"
          aria-label="Email message"
          rows={8}
          error={errors.emailMessage}
          value={emailMessage}
          onChange={({ target }) => onPatch({ emailMessage: target.value })}
        />
        <VariableInsertBar into="message" onInsert={insertTemplateVariable('emailMessage')} />
        <p className={FILLED}>
          <span className="block text-ink-2">Preview:</span>
          {renderTemplate(emailMessage, sampleVars)}
        </p>
      </div>
      <div>
        <Checkbox
          label="Send invoice as PDF"
          checked={draft.sendAsPdf}
          onChange={(sendAsPdf) => onPatch({ sendAsPdf })}
        />
        <div>
          <Checkbox
            label="Send me a copy"
            checked={draft.sendMeACopy}
            onChange={(on) => onPatch({ sendMeACopy: on })}
          />
          <p className="pl-6.5 text-ink-3 text-xs">CCs the email you signed in with.</p>
        </div>
      </div>
      {sendFrom && onSendFromChange && <SendFromPicker value={sendFrom} onChange={onSendFromChange} />}
    </Surface>
  );
}

/**
 * Hands up the bare key; the braces and the gap are added by the handler it is given. The name in
 * `into` only labels the group, which tells the two bars apart for a screen reader.
 */
const VariableInsertBar = ({ into, onInsert }: { into: string; onInsert: (key: string) => void }) => (
  <fieldset aria-label={`Insert variable into the ${into}`} className="flex flex-wrap items-center gap-1.5">
    <span className="mr-1 text-ink-3 text-xs">Insert variable</span>
    {INVOICE_TEMPLATE_VARIABLES.map(({ key, label }) => (
      <SecondaryButton key={key} size="sm" onClick={() => onInsert(key)}>
        {label}
      </SecondaryButton>
    ))}
  </fieldset>
);
