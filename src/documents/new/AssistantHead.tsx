import { AssistantAvatar, type Mood } from '../../assistant/AssistantAvatar';
import { GhostButton } from '../../kit/Button';

type AssistantHeadProps = {
  mood: Mood;
  step: number;
  /** With `onPreview`, the head shows a Preview button, for screens too narrow for a side preview. */
  onPreview?: () => void;
};

export const AssistantHead = ({ mood, step, onPreview }: AssistantHeadProps) => (
  <div className="flex items-start gap-3 border-line border-b p-4">
    <AssistantAvatar mood={mood} size={44} />
    <div className="min-w-0 flex-1">
      <h2 className="font-semibold text-lg">New document</h2>
      <p className="mb-2 text-ink-2">Tell me where it comes from — I’ll help confirm what it is and where it goes.</p>
      <AssistantSteps active={step} />
    </div>
    {onPreview && (
      <GhostButton title="Preview" onClick={onPreview}>
        Preview
      </GhostButton>
    )}
  </div>
);

const ASSISTANT_STEPS = ['Source', 'What is this', 'Where it goes', 'Done'];

/** The conversation's progress indicator; `active` counts from 0. */
const AssistantSteps = ({ active }: { active: number }) => (
  <div className="flex items-center gap-2 text-ink-3 text-xs">
    <ol aria-label={`Step ${active + 1} of ${ASSISTANT_STEPS.length}`} className="flex gap-1">
      {ASSISTANT_STEPS.map((label, index) => (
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
      Step {active + 1} of {ASSISTANT_STEPS.length}
    </span>
  </div>
);
