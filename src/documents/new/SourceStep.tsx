import type { ReactNode } from 'react';
import { LinkButton, SecondaryButton } from '../../kit/Button';
import { IconTile } from '../../kit/IconTile';
import { LayersIcon, UploadCloudIcon } from '../../kit/icons';
import { AssistantBubble } from './Bubbles';

export type DocumentTemplate = { id: string; name: string; kind: string };

type SourceStepProps = { templates: DocumentTemplate[]; onUpload: () => void; onTemplates: () => void };

/** Asks where the document comes from. */
export const SourceStep = ({ templates, onUpload, onTemplates }: SourceStepProps) => (
  <div className="grid gap-3 sm:grid-cols-2">
    <SourceTile
      title="Upload file"
      detail="PDF, Word, or image from this device"
      icon={<UploadCloudIcon size={18} />}
      onClick={onUpload}
    />
    <SourceTile
      title="From a template"
      detail={
        templates.length === 0
          ? 'No templates yet'
          : `${templates.length} ${templates.length === 1 ? 'template' : 'templates'} available`
      }
      icon={<LayersIcon size={18} />}
      disabled={templates.length === 0}
      onClick={onTemplates}
    />
  </div>
);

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

type SourceTileProps = { title: string; detail: string; icon: ReactNode; disabled?: boolean; onClick: () => void };

const SourceTile = ({ title, detail, icon, ...button }: SourceTileProps) => (
  <button
    type="button"
    className="flex items-start gap-3 rounded-lg border border-line bg-panel p-3 text-left shadow-card transition-colors enabled:hover:border-ink-3 disabled:text-ink-3 disabled:shadow-none"
    {...button}
  >
    <IconTile tone={button.disabled ? 'slate' : 'accent'}>{icon}</IconTile>
    <span className="min-w-0">
      <span className="block font-medium">{title}</span>
      <span className={`block text-xs ${button.disabled ? '' : 'text-ink-2'}`}>{detail}</span>
    </span>
  </button>
);
