import type { ReactNode } from 'react';
import type { GoogleStatus } from '../../connections/google-api';
import { LinkButton, SecondaryButton } from '../../kit/Button';
import { IconTile } from '../../kit/IconTile';
import { FolderIcon, LayersIcon, MailIcon, UploadCloudIcon } from '../../kit/icons';
import { isMobileBuild } from '../../lib/build-settings';
import { pluralize } from '../../lib/formats/plural';
import { AssistantBubble } from './Bubbles';

export type DocumentTemplate = { id: string; name: string; kind: string };

export const SOURCE_TITLES = {
  upload: 'Upload file',
  drive: 'Google Drive',
  template: 'From a template',
  gmail: 'From Gmail',
};
export type Source = keyof typeof SOURCE_TITLES;

const CHECKING = 'Checking connection…';

function driveDetail(google?: GoogleStatus) {
  if (!google) return CHECKING;
  if (!google.drive) return 'Connect Google in Integrations';
  return google.picker_ready ? 'Pick a file from Drive' : 'Picker isn’t configured yet';
}

function gmailDetail(google?: GoogleStatus) {
  if (!google) return CHECKING;
  return google.gmail_read ? 'Bills, receipts and W-9s from your inbox' : 'Allow reading email in Integrations';
}

type SourceStepProps = {
  templates: DocumentTemplate[];
  /** Undefined until the status is known. */
  google: GoogleStatus | undefined;
  /** Given while the status could not be read. */
  onCheckAgain?: () => void;
  busy: boolean;
  onSource: (source: Exclude<Source, 'drive'>) => void;
  onDrive: () => void;
  onOpenIntegrations?: () => void;
};

/** Asks where the document comes from. */
export function SourceStep(props: SourceStepProps) {
  const { templates, google, onCheckAgain, busy, onSource, onDrive, onOpenIntegrations } = props;
  const isDriveReady = google?.drive && google.picker_ready;
  const isGmailReady = google?.gmail_read;
  const notChecked = onCheckAgain && 'The connection could not be checked';

  const link = (label: string, onClick: () => void) => (
    <LinkButton disabled={busy} onClick={onClick} className="tap">
      {label}
    </LinkButton>
  );
  function googleLink(isReady: boolean | undefined, label: string, onChoose: () => void) {
    if (onCheckAgain) return link('Try again', onCheckAgain);
    if (!google) return undefined;
    return isReady ? link(label, onChoose) : link('Open Integrations', () => onOpenIntegrations?.());
  }

  return (
    <div className="grid grid-cols-2 gap-3 *:odd:last:col-span-2">
      <SourceTile
        title={SOURCE_TITLES.upload}
        detail="PDF, Word, or image from this device"
        icon={<UploadCloudIcon size={18} />}
        disabled={busy}
        onClick={() => onSource('upload')}
      />
      {/* Google's picker does not run inside apps. The phone's own file chooser lists Drive. */}
      {!isMobileBuild && (
        <SourceTile
          title={SOURCE_TITLES.drive}
          detail={notChecked ?? driveDetail(google)}
          icon={<FolderIcon size={18} />}
          disabled={busy || !isDriveReady}
          action={googleLink(isDriveReady, 'Choose from Drive', onDrive)}
        />
      )}
      <SourceTile
        title={SOURCE_TITLES.template}
        detail={templates.length === 0 ? 'No templates yet' : `${pluralize(templates.length, 'template')} available`}
        icon={<LayersIcon size={18} />}
        disabled={busy || templates.length === 0}
        onClick={() => onSource('template')}
      />
      <SourceTile
        title={SOURCE_TITLES.gmail}
        detail={notChecked ?? gmailDetail(google)}
        icon={<MailIcon size={18} />}
        disabled={busy || !isGmailReady}
        action={googleLink(isGmailReady, 'Choose from Gmail', () => onSource('gmail'))}
      />
    </div>
  );
}

type TemplateStepProps = {
  templates: DocumentTemplate[];
  onUse: (template: DocumentTemplate) => void;
  onBack: () => void;
};

export const TemplateStep = ({ templates, onUse, onBack }: TemplateStepProps) => (
  <>
    <AssistantBubble mood="idea">Pick a template to start from.</AssistantBubble>
    <ul aria-label="Templates" className="divide-y divide-line rounded-lg border border-line bg-panel">
      {templates.map((template) => (
        <li key={template.id} className="flex items-center gap-3 px-3 py-2">
          <span className="min-w-0 flex-1">
            <span className="block font-medium [overflow-wrap:anywhere]">{template.name}</span>
            <span className="block text-ink-2 text-xs first-letter:uppercase">{template.kind}</span>
          </span>
          <SecondaryButton aria-label={`Use ${template.name}`} onClick={() => onUse(template)}>
            Use
          </SecondaryButton>
        </li>
      ))}
    </ul>
    <LinkButton onClick={onBack} className="self-start text-xs">
      Back
    </LinkButton>
  </>
);

type SourceTileProps = {
  title: string;
  detail: string;
  icon: ReactNode;
  disabled: boolean;
  /** With `onClick`, the whole tile is a button. Without it, only its `action` can be pressed. */
  onClick?: () => void;
  action?: ReactNode;
};

function SourceTile({ title, detail, icon, disabled, onClick, action }: SourceTileProps) {
  const look = `flex items-start gap-x-3 gap-y-2 rounded-lg border border-line bg-panel p-3 text-left max-sm:flex-col sm:min-h-24 ${
    disabled ? 'text-ink-3' : 'shadow-card'
  }`;
  const face = (
    <>
      <IconTile tone={disabled ? 'slate' : 'accent'}>{icon}</IconTile>
      <span className="min-w-0">
        <span className="block font-medium">{title}</span>
        <span className={`block text-xs ${disabled ? '' : 'text-ink-2'}`}>{detail}</span>
        {action && <span className="mt-1.5 block text-xs">{action}</span>}
      </span>
    </>
  );
  // The link of an unavailable tile still works, so the tile has no `aria-disabled`, which the link would inherit.
  if (!onClick) return <div className={look}>{face}</div>;
  return (
    <button
      type="button"
      disabled={disabled}
      onClick={onClick}
      className={`${look} transition-colors enabled:hover:border-ink-3`}
    >
      {face}
    </button>
  );
}
