import type { ComponentProps, ReactNode } from 'react';
import { Portrait } from '../../assistant/Portrait';
import { GhostButton } from '../../kit/Button';
import { IconTile } from '../../kit/IconTile';

export type Mood = ComponentProps<typeof Portrait>['mood'];

/** Says something on the assistant's side of the conversation. */
export const AssistantBubble = ({ mood, children }: { mood: Mood; children: ReactNode }) => (
  <div className="flex max-w-[85%] items-end gap-2 self-start">
    <Portrait mood={mood} size={32} />
    <div className="min-w-0 rounded-lg rounded-bl-xs bg-press px-3 py-2 [overflow-wrap:anywhere]">{children}</div>
  </div>
);

/** What the person has answered. */
export const UserBubble = ({ children }: { children: ReactNode }) => (
  <div className="max-w-[85%] self-end rounded-lg rounded-br-xs bg-invert px-3 py-2 text-on-invert [overflow-wrap:anywhere]">
    {children}
  </div>
);

type ChoiceChipProps = { label: string; detail?: string; badge?: string; selected: boolean; onClick: () => void };

export const ChoiceChip = ({ label, detail, badge, selected, onClick }: ChoiceChipProps) => (
  <button
    type="button"
    aria-pressed={selected}
    onClick={onClick}
    className={`border text-left font-medium transition-colors ${detail ? 'rounded-lg px-3 py-2' : 'h-7 rounded-full px-3 text-xs max-md:h-9'} ${
      selected ? 'border-invert bg-invert text-on-invert' : 'border-edge bg-panel hover:bg-hover'
    }`}
  >
    {label} {badge && <span className={`caps ml-1 ${selected ? '' : 'text-accent-ink'}`}>{badge}</span>}
    {detail && (
      <span className={`block font-normal text-xs ${selected ? 'text-on-invert' : 'text-ink-2'}`}>{detail}</span>
    )}
  </button>
);

type SourceTileProps = { title: string; detail: string; icon: ReactNode; disabled?: boolean; onClick: () => void };

export const SourceTile = ({ title, detail, icon, ...button }: SourceTileProps) => (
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

type AssistantHeadProps = {
  mood: Mood;
  step: number;
  /** Where there is no room for the document beside the conversation. */
  onPreview?: () => void;
};

export const AssistantHead = ({ mood, step, onPreview }: AssistantHeadProps) => (
  <div className="flex items-start gap-3 border-line border-b p-4">
    <Portrait mood={mood} size={44} />
    <div className="min-w-0 flex-1">
      <h2 className="font-semibold text-lg">New document</h2>
      <p className={`mb-2 text-ink-2 ${onPreview ? 'hidden' : ''}`}>
        Tell me where it comes from — I’ll help confirm what it is and where it goes.
      </p>
      <AssistantSteps active={step} />
    </div>
    {onPreview && (
      <GhostButton title="Preview" onClick={onPreview}>
        Preview
      </GhostButton>
    )}
  </div>
);

const STEPS = ['Source', 'What is this', 'Where it goes', 'Done'];

/** How far the conversation has come; `active` counts from 0. */
const AssistantSteps = ({ active }: { active: number }) => (
  <div className="flex items-center gap-2 text-ink-3 text-xs">
    <ol aria-label={`Step ${active + 1} of ${STEPS.length}`} className="flex gap-1">
      {STEPS.map((label, index) => (
        <li
          key={label}
          title={label}
          className={`h-1.5 rounded-full transition-colors ${index === active ? 'w-4' : 'w-1.5'} ${index <= active ? 'bg-accent' : 'bg-edge'}`}
        >
          <span className="sr-only">
            {label}
            {index === active ? ' (current)' : index < active ? ' (done)' : ''}
          </span>
        </li>
      ))}
    </ol>
    <span aria-hidden="true">
      Step {active + 1} of {STEPS.length}
    </span>
  </div>
);
