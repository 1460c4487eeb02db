import type { ReactNode } from 'react';
import { LinkButton } from '../../kit/Button';

export const MailList = ({ label, children }: { label: string; children: ReactNode }) => (
  <ul
    aria-label={label}
    className="relative max-h-80 divide-y divide-line overflow-y-auto overscroll-contain rounded-lg border border-line bg-panel"
  >
    {children}
  </ul>
);

const IN_PLACE_OF_LIST = 'rounded-lg border border-edge border-dashed px-6 py-8 text-center [overflow-wrap:anywhere]';

export const NoMail = ({ children }: { children: ReactNode }) => (
  <p className={`${IN_PLACE_OF_LIST} text-ink-2`}>{children}</p>
);

type MailFailureProps = { why: string; action?: string; onAction: () => void };

export const MailFailure = ({ why, action = 'Try again', onAction }: MailFailureProps) => (
  <div className={IN_PLACE_OF_LIST}>
    <p role="alert" className="text-danger">
      {why}
    </p>
    <LinkButton onClick={() => onAction()} className="tap mt-2">
      {action}
    </LinkButton>
  </div>
);
