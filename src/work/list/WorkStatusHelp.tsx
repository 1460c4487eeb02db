import { useState } from 'react';
import { IconButton } from '../../kit/Button';
import { HelpCircleIcon } from '../../kit/icons';
import { AnchoredMenu } from '../../kit/pop-ups/AnchoredMenu';
import { StatusPill } from '../../kit/StatusPill';
import { WORK_START_STATUSES, type WorkStatus } from '../work-status';
import { workStatusTone } from './project-rows';

const WORK_STATUS_HELP: Record<WorkStatus, string> = {
  Agreements: 'The client signs the legal documents first, such as an NDA or an engagement letter.',
  Proposal: 'The offer is with the client.',
  'In review': 'Waiting on an internal approval.',
  'Changes requested': 'The client asked for a revision.',
  Accepted: 'The client agreed to the work. Billing has not started yet.',
  'In progress': 'At least one invoice has been activated or sent.',
  Completed: 'Every invoice on this work is paid, and no recurring fee goes on.',
  Denied: 'The client or your team turned it down.',
};

/** A button whose popover explains the statuses. */
export function WorkStatusHelp() {
  const [trigger, setTrigger] = useState<HTMLElement | null>(null);
  return (
    <>
      <IconButton
        name="What each status means"
        aria-haspopup="dialog"
        aria-expanded={trigger !== null}
        onClick={({ currentTarget }) => setTrigger(trigger ? null : currentTarget)}
      >
        <HelpCircleIcon size={16} />
      </IconButton>
      {trigger && (
        <AnchoredMenu
          role="dialog"
          aria-label="Status"
          trigger={trigger}
          onClose={() => setTrigger(null)}
          minWidth={360}
          maxWidth={360}
          estimatedHeight={400}
          className="p-4"
        >
          <h2 className="font-semibold">Status</h2>
          <dl className="mt-3 grid grid-cols-[auto_1fr] items-baseline gap-x-3 gap-y-2.5">
            {WORK_START_STATUSES.map((status) => (
              <div key={status} className="contents">
                <dt>
                  <StatusPill tone={workStatusTone(status)}>{status}</StatusPill>
                </dt>
                <dd className="text-ink-2 text-xs">{WORK_STATUS_HELP[status]}</dd>
              </div>
            ))}
          </dl>
        </AnchoredMenu>
      )}
    </>
  );
}
