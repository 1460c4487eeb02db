/*
 * Renders the drawer for one purchase record, with the parts that orders and requests share. The
 * caller supplies the texts, facts and steps, while the record supplies the id, the linked work,
 * the right to delete and the access settings. User input leaves through callbacks: steps and
 * deletion go to `onAction`, the work link to `onOpenWork`, and access changes to `onSaveAccess`
 * together with the record's id. The component keeps no state of its own, so it shows what its
 * props say.
 */
import type { ReactNode } from 'react';
import { DeleteButton, LinkButton, PrimaryButton, SecondaryButton } from '../kit/Button';
import { Drawer } from '../kit/pop-ups/Drawer';
import { ManageAccessButton } from '../records/sharing/ManageAccessButton';
import type { PurchaseOrder, PurchaseRequest } from '../state/data';
import type { PurchaseInputs, PurchaseStep } from './PurchaseList';

/**
 * The label is also the React key, so labels must differ within one drawer. An empty value is
 * shown as a dash, and `isWide` makes the fact span both columns.
 */
type Fact = { label: string; value: ReactNode; isWide?: boolean };

export type PurchaseDrawerProps = PurchaseInputs & { onClose: () => void };

type Props = PurchaseDrawerProps & {
  record: PurchaseOrder | PurchaseRequest;
  noun: string;
  title: string;
  subtitle: string;
  status: ReactNode;
  facts: Fact[];
  /** The steps that the record can take, the main one first. */
  steps: PurchaseStep[];
  /**
   * Has to fit the kind of `record`, since the union type does not tell the drawer which delete
   * action to send.
   */
  deleteType: 'delete_po' | 'delete_pr';
};

/** The drawer of one order or request. */
export function PurchaseDrawer(props: Props) {
  const { record, noun, title, subtitle, status, facts, steps, deleteType } = props;
  const { data, onClose, onOpenWork, onAction, onSaveAccess } = props;
  const { id, workId, workName, canDelete, visibility, access, ownerUserId } = record;
  const work = (
    <LinkButton className="text-left" onClick={() => onOpenWork(workId)}>
      {workName}
    </LinkButton>
  );
  // A purchase without linked work has an empty `workId`. The fact is then left out, as its link
  // would have nothing to open.
  const allFacts = workId ? [...facts, { label: 'Related work', value: work, isWide: true }] : facts;
  return (
    <Drawer
      open
      onClose={onClose}
      title={
        <>
          {title} <span className="block truncate font-normal text-ink-3 text-xs">{subtitle}</span>
        </>
      }
    >
      <div className="grid justify-items-start gap-5">
        {status}
        <dl className="grid w-full grid-cols-2 gap-4">
          {allFacts.map(({ label, value, isWide }) => (
            <div key={label} className={isWide ? 'col-span-2' : ''}>
              <dt className="text-ink-3 text-xs">{label}</dt>
              <dd className="figures mt-0.5 text-ink [overflow-wrap:anywhere]">{value || '—'}</dd>
            </div>
          ))}
        </dl>
        {(steps.length > 0 || canDelete) && (
          <div className="flex flex-wrap gap-2">
            {steps.map(({ label, action }, at) => {
              // The name is capitalised because JSX takes a lower-case tag for an HTML element.
              // Only position 0 gets the primary look, so the order of `steps` decides which
              // button stands out.
              const Button = at === 0 ? PrimaryButton : SecondaryButton;
              return (
                // The key is the position, so that the focus stays on the button when it turns into the next step.
                <Button key={at} onClick={() => onAction(action)}>
                  {label}
                </Button>
              );
            })}
            {canDelete && <DeleteButton onClick={() => onAction({ type: deleteType, id })} />}
          </div>
        )}
        {onSaveAccess && (
          <ManageAccessButton
            noun={noun}
            visibility={visibility}
            access={access}
            ownerUserId={ownerUserId}
            user={data.user}
            teamMembers={data.teamMembers}
            onSave={(patch) => onSaveAccess(id, patch)}
          />
        )}
      </div>
    </Drawer>
  );
}
