import { Checkbox } from '../../kit/fields/Field';

type AskForApprovalProps = { checked: boolean; onChange: (checked: boolean) => void };

/** Chooses whether a work's invoices wait for an approval, and says which go out by themselves otherwise. */
export const AskForApproval = (props: AskForApprovalProps) => (
  <div>
    <Checkbox label="Ask for approval" {...props} />
    <p className="pl-6.5 text-ink-3 text-xs">
      Off: recurring fees are issued and emailed on their billing day, and all others stay drafts until somebody
      approves or sends them. On: all are drafts until you or someone else approves.
    </p>
  </div>
);
