import type { ReactNode } from 'react';
import { useStore } from 'zustand';
import { FileButton } from '../../files/FileButton';
import { FileRow, FileRows } from '../../files/FileRow';
import { LinkButton } from '../../kit/Button';
import { RadioGroup } from '../../kit/fields/RadioGroup';
import { SelectField } from '../../kit/fields/SelectField';
import { ToggleRow } from '../../kit/fields/Switch';
import { Surface } from '../../kit/Surface';
import { useSaving } from '../../kit/use-saving';
import { fileSizeLabel } from '../../lib/formats/file-sizes';
import { CURRENCY_SELECT_OPTIONS } from '../../state/currencies';
import { type DraftProps, InvoiceNumberField } from './controls';
import {
  addDefaultAttachments,
  type Editor,
  type EditorInputs,
  removeDefaultAttachment,
  resetToRecommendedDefaults,
} from './editor-state';
import { ReminderSettings } from './ReminderSettings';

type EditorProps = { editor: Editor; inputs: EditorInputs };

const PROVIDERS = [
  { value: 'stripe', label: 'Stripe' },
  { value: 'quickbooks', label: 'QuickBooks' },
] as const;
const HINT = 'text-ink-2 text-xs';

const EditorSection = ({ title, children }: { title: string; children: ReactNode }) => (
  <section aria-label={title} className="space-y-3 p-4 [&>label]:p-0">
    <h2 className="font-semibold text-base">{title}</h2>
    {children}
  </section>
);

/** The settings that have no place on the invoice itself. */
export function TemplateSettings({ editor, inputs, ...props }: EditorProps & DraftProps) {
  const { draft, onPatch } = props;
  return (
    <Surface className="divide-y divide-line">
      <fieldset disabled={inputs.readOnly} className="min-w-0 divide-y divide-line">
        <EditorSection title="Template">
          <TemplateLayoutPicker {...props} />
        </EditorSection>
        <DefaultAttachments editor={editor} inputs={inputs} />
        <EditorSection title="Invoice defaults">
          {inputs.customPaper && (
            <div>
              <p className="mb-1.5 font-medium text-xs">Next invoice number</p>
              <InvoiceNumberField {...props} />
            </div>
          )}
          <SelectField
            label="Currency"
            options={CURRENCY_SELECT_OPTIONS}
            placeholder={draft.currency}
            value={draft.currency}
            onChange={(currency) => onPatch({ currency })}
          />
          <ToggleRow
            label="Include payment link"
            checked={draft.includePaymentLink}
            onChange={(on) => onPatch({ includePaymentLink: on, emailIncludePaymentLink: on })}
          />
          {draft.includePaymentLink ? (
            <SelectField
              label="Payment link provider"
              options={PROVIDERS}
              value={draft.paymentLinkProvider}
              onChange={(paymentLinkProvider) => onPatch({ paymentLinkProvider })}
            />
          ) : (
            <p className={HINT}>Sent invoices will not include a payment link.</p>
          )}
          <p className={HINT}>Payment terms and due date are edited on the preview (table above line items).</p>
        </EditorSection>
        <EditorSection title="Reminder defaults">
          <ToggleRow
            label="Automatic reminders"
            checked={draft.automaticReminders}
            onChange={(automaticReminders) => onPatch({ automaticReminders })}
          />
          {draft.automaticReminders && <ReminderSettings {...props} />}
        </EditorSection>
      </fieldset>
      <EditorSection title="Approval">
        <p className={HINT}>
          Who approves invoices before send is managed under Settings → Approvals (Invoice approval rule). Enable the
          rule and edit its chain there.
        </p>
        {inputs.onOpenApprovals && <LinkButton onClick={inputs.onOpenApprovals}>Open approval rules</LinkButton>}
      </EditorSection>
      <div className="p-4">
        <LinkButton disabled={inputs.readOnly} onClick={() => resetToRecommendedDefaults(editor, inputs)}>
          Reset to recommended defaults
        </LinkButton>
      </div>
    </Surface>
  );
}

const TEMPLATE_LAYOUTS = [
  { id: 'left', name: 'Logo on the left', detail: 'Logo and company on the left, a one-line footer.' },
  { id: 'right', name: 'Logo on the right', detail: 'Logo and company on the right, company details in the footer.' },
] as const;
const FOOTER_BY_LOGO = { left: 'simple', right: 'company' } as const;

const TemplateLayoutPicker = ({ draft, onPatch }: DraftProps) => (
  <RadioGroup
    label="Template"
    isLabelHidden
    value={FOOTER_BY_LOGO[draft.logoPosition] === draft.footerStyle ? draft.logoPosition : null}
    onChange={(logoPosition) => onPatch({ logoPosition, footerStyle: FOOTER_BY_LOGO[logoPosition] })}
    options={TEMPLATE_LAYOUTS.map(({ id, name, detail }) => ({
      value: id,
      label: (
        <span className="flex items-start gap-3">
          <LayoutSketch isRight={id === 'right'} />
          <span>
            {name} <span className="block text-ink-3 text-xs">{detail}</span>
          </span>
        </span>
      ),
    }))}
  />
);

const LayoutSketch = ({ isRight }: { isRight: boolean }) => (
  <svg aria-hidden="true" viewBox="0 0 44 56" className="w-11 shrink-0 rounded-sm border border-edge bg-paper">
    <rect x={isRight ? 29 : 6} y="6" width="9" height="9" rx="2" className="fill-paper-ink-2" />
    <path
      d={`M7 23h30M7 29h22${isRight ? 'M12 45h20M16 50h12' : 'M7 49h30'}`}
      strokeWidth="2.5"
      strokeLinecap="round"
      className="stroke-paper-line"
    />
  </svg>
);

function DefaultAttachments({ editor, inputs }: EditorProps) {
  const attachments = useStore(editor, ({ draft }) => draft.defaultAttachments);
  const deleting = useStore(editor, (state) => state.deleting);
  const { busy, save } = useSaving();
  return (
    <EditorSection title="Default attachments">
      <p className={HINT}>
        Files added here are attached automatically on every new invoice. You can still add more per invoice when
        creating one.
      </p>
      <div className="flex items-center gap-3">
        <FileButton
          label="Upload files"
          multiple
          busy={busy}
          onFiles={(files) => save(() => addDefaultAttachments(editor, inputs, files))}
        >
          {busy ? 'Uploading…' : 'Upload files'}
        </FileButton>
        <span className="text-ink-3 text-xs">Any file type</span>
      </div>
      {attachments.length === 0 ? (
        <p className="text-ink-3 text-xs">No default attachments yet.</p>
      ) : (
        <FileRows label="Default attachments">
          {attachments.map(({ id, name, size }) => (
            <FileRow key={id} name={name} detail={fileSizeLabel(size)}>
              <LinkButton
                aria-label={`Remove ${name}`}
                disabled={deleting.includes(id)}
                onClick={() => removeDefaultAttachment(editor, inputs, id)}
                className="tap text-xs"
              >
                Remove
              </LinkButton>
            </FileRow>
          ))}
        </FileRows>
      )}
    </EditorSection>
  );
}
