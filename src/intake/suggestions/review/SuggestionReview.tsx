/*
 * Shows a mail beside the fields that were read from it and sends the corrected fields for
 * approval. The group gives the starting fields once, the editors and the company lookup then
 * write to the same state, and `add` turns that state into the edits of one approve request. A few
 * flags derived at each render decide whether the fields can be edited and whether adding is
 * offered. A successful answer ends the editing and leaves the drawer open with a way to the new
 * record.
 */
import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../../kit/Button';
import { FormError } from '../../../kit/fields/Field';
import { Note } from '../../../kit/Note';
import { Drawer } from '../../../kit/pop-ups/Drawer';
import { useSaving } from '../../../kit/use-saving';
import { joinParts } from '../../../lib/formats/names';
import { pluralize } from '../../../lib/formats/plural';
import { unreadableNumber } from '../../../lib/formats/typed-number';
import type { TokenGetter } from '../../../lib/requests/api';
import { ShareAccessEditor } from '../../../records/sharing/ShareAccessEditor';
import type { TeamMember } from '../../../state/data';
import type { Role } from '../../../state/roles';
import { type AccessGrant, grantsToSave, sharePeopleFor, type Viewer, type Visibility } from '../../../state/sharing';
import { EmailView } from '../email/EmailView';
import { type ApproveResult, approveSuggestion } from '../inbox-api';
import {
  addedText,
  amountText,
  BANK_DETAILS_WARNING,
  bankDetailsChanged,
  isUnmatchedBankNotice,
  NEEDS_ACCESS,
  needsAccess,
  otherSummaries,
  parseSender,
  type SuggestionGroup,
  textAt,
  UNCONFIRMED_PAYMENT,
} from '../suggestions';
import { BankMatchChooser } from './BankMatchChooser';
import { FieldSection, SuggestionFieldsEditor } from './SuggestionFieldsEditor';
import {
  countEdited,
  editsToSend,
  initialSuggestionFields,
  proposedFor,
  type SuggestionAccess,
  sharedRecords,
} from './suggestion-edits';
import { useCompanyMatch } from './use-company-match';

/** What the review needs from the screen around the suggestions. */
export type ReviewHost = {
  /**
   * It is among the dependencies of the company lookup, so a stable function suits better than one
   * made anew at each render.
   */
  getToken: TokenGetter;
  viewer: Viewer;
  teamMembers: TeamMember[];
  viewerRole: Role;
  /**
   * Called after the approval has succeeded. The drawer does not close itself then, so the host
   * decides when it goes.
   */
  onAdded: (result: ApproveResult) => void;
  /**
   * Receives the `result_type` and `result_id` of the approval's answer.
   */
  onOpenRecord: (type: string, id: number) => void;
};
type SuggestionReviewProps = ReviewHost & { group: SuggestionGroup; onClose: () => void };

/**
 * The keys are the ones that `sharedRecords` can return and also the names under which the access
 * is sent, so a new kind of sharing needs an entry here.
 */
const SHARING = {
  bill_access: { title: 'Bill access', noun: 'bill' },
  work_access: { title: 'Order access', noun: 'work' },
  company_access: { title: 'Company access', noun: 'client' },
};

/**
 * A bill goes before an order when the group has both. With neither, the result is undefined, and
 * the paragraph that shows it is hidden because it is empty.
 */
function followsCompanyText(group: SuggestionGroup) {
  if (proposedFor(group, 'bill')) return "The new bill follows this vendor's sharing.";
  return proposedFor(group, 'purchase_order') && "The new order follows this company's sharing.";
}

/** A finding beside its mail, to be corrected and added. */
export function SuggestionReview({
  group,
  getToken,
  viewer,
  teamMembers,
  viewerRole,
  onClose,
  onAdded,
  onOpenRecord,
}: SuggestionReviewProps) {
  // The approval is sent under this member's id, although the fields and edits draw on the whole
  // group.
  const [primary] = group;
  // Computed at the first render and kept as the baseline for counting edits. A later change of
  // `group` does not reset it, so another group needs a new instance of the component.
  const [initial] = useState(() => initialSuggestionFields(group));
  const [fields, setFields] = useState(initial);
  const [visibility, setVisibility] = useState<Visibility>('public');
  // Ticks survive a switch to public and back, because they are left out at sending and not
  // cleared.
  const [grants, setGrants] = useState<AccessGrant[]>([]);
  const [added, setAdded] = useState<ApproveResult | null>(null);
  const { busy, error, setError, save } = useSaving();

  const isSuspect = bankDetailsChanged(primary);
  // The bank details are checked on the first member, the access on the whole group. Either one
  // takes away both the fields and the Add button.
  const mayAdd = !isSuspect && !needsAccess(group);
  const isEditing = mayAdd && !added;
  // Narrower than `isEditing`: a bank notice without a match keeps its editor but gets no Add
  // button.
  const offersAdd = isEditing && !isUnmatchedBankNotice(primary);
  // Passing undefined leaves the hook without a name, so it looks nothing up and `isUndecided` is
  // false. The hook itself must still be called at every render.
  const company = useCompanyMatch(isEditing ? fields : undefined, setFields, getToken);
  // Values that a match filled in count as well as typed ones, so a lookup that sets `company_id`
  // to 4 is enough for 'Add with corrections'. A key that was removed is not counted.
  const edited = countEdited(fields, initial);
  const leaveLabel = offersAdd ? 'Cancel' : 'Close';
  // One choice is shown even where two records share it: for a bill and an order of a known
  // company the editor is titled for the bill, and `editsToSend` gives both the same access. It is
  // worked out from the current fields, so choosing a company replaces 'Company access' at once.
  const [shared] = sharedRecords(group, fields);
  const people = sharePeopleFor(teamMembers, viewer, viewerRole);

  function suggestionAccess(): SuggestionAccess {
    // Public access goes out without a list, even if people are still ticked.
    if (visibility === 'public') return { visibility };
    const ticked = grantsToSave([viewer.id], grants, people, viewer.id);
    // The ids are strings in this app's state and numbers in the request, so '3' becomes 3.
    return { visibility, access: ticked.map(({ userId, role }) => ({ user_id: Number(userId), role })) };
  }
  function add() {
    // The key is the label that the message uses, as in "Amount can't be read."
    const unreadable = unreadableNumber({ Amount: fields.amount });
    // Returns before `save`, so nothing is sent and the text stays in place to be corrected.
    if (unreadable) return setError(unreadable);
    void save(async () => {
      // If this throws, the two lines below are skipped: `added` stays null, the fields remain,
      // and the host hears of no result.
      const result = await approveSuggestion(primary.id, editsToSend(group, fields, suggestionAccess()), getToken);
      setAdded(result);
      onAdded(result);
    });
  }

  // Add is disabled while the company is undecided. The hint that explains this waits until the
  // lookup is no longer 'checking', since the answer may settle the question without the person.
  return (
    <Drawer
      open
      bare
      label="Review suggestion"
      title="Review"
      subtitle="Check the email, then correct anything we got wrong before adding."
      widthClass="max-w-6xl"
      onClose={onClose}
    >
      <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain lg:flex">
        <section
          aria-label="Message"
          // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll a long mail.
          tabIndex={0}
          className="-outline-offset-2 min-w-0 flex-1 bg-sunken p-4 lg:overflow-y-auto lg:p-6"
        >
          <EmailView key={primary.id} suggestionId={primary.id} getToken={getToken} />
        </section>
        <div className="flex shrink-0 flex-col border-line max-lg:border-t lg:w-104 lg:border-l">
          <div className="relative min-h-0 flex-1 space-y-4 p-4 lg:overflow-y-auto">
            <div className="space-y-1 text-ink-2 text-xs [overflow-wrap:anywhere]">
              <h3 className="font-semibold text-ink text-lg">{primary.summary}</h3>
              <p className="figures">
                From {joinParts([parseSender(primary.sender_display).name, amountText(primary)])}
              </p>
              {group.length > 1 && <p>{otherSummaries(group)}</p>}
              {isEditing && (
                <p className={`pt-1 ${edited > 0 ? 'font-medium text-ink' : 'text-ink-3'}`}>
                  {edited > 0
                    ? `${pluralize(edited, 'field')} edited — Add will use your corrections.`
                    : 'Edit any field that looks wrong, then Add.'}
                </p>
              )}
            </div>
            {primary.kind === 'payment' && <Note>{UNCONFIRMED_PAYMENT}</Note>}
            {primary.kind === 'bank_transaction' && (
              <>
                <Note>
                  {primary.proposed.direction === 'out'
                    ? 'From a bank email. Adding marks the bill paid, so check your bank first.'
                    : 'From a bank email. The payment is recorded as not confirmed until you check your bank.'}
                </Note>
                <BankMatchChooser
                  item={primary}
                  chosen={fields.target_id}
                  onChoose={isEditing ? (target_id) => setFields({ ...fields, target_id }) : undefined}
                />
              </>
            )}
            {isSuspect && <Note tone="warning">{BANK_DETAILS_WARNING}</Note>}
            {!mayAdd && !isSuspect && <Note>{NEEDS_ACCESS}</Note>}
            {isEditing && (
              <SuggestionFieldsEditor
                fields={fields}
                initial={initial}
                numberLabel={primary.kind === 'purchase_order' ? 'PO number' : 'Bill number'}
                contactEmail={textAt(proposedFor(group, 'new_contact'), 'contact', 'email')}
                getToken={getToken}
                company={company}
                onChange={setFields}
              />
            )}
            {isEditing && shared && (
              <FieldSection title={SHARING[shared].title}>
                {shared === 'company_access' && (
                  <p className="text-ink-2 text-xs empty:hidden">{followsCompanyText(group)}</p>
                )}
                <ShareAccessEditor
                  noun={SHARING[shared].noun}
                  visibility={visibility}
                  onVisibility={setVisibility}
                  people={people}
                  grants={grants}
                  onGrants={setGrants}
                  lockedIds={[viewer.id]}
                />
              </FieldSection>
            )}
            {added && (
              <Note tone="success" role="alert">
                {addedText(primary, added)}
              </Note>
            )}
          </div>
          <div className="sticky bottom-0 space-y-3 border-line border-t bg-raised p-3 pb-[max(0.75rem,env(safe-area-inset-bottom))]">
            <FormError>{error}</FormError>
            {offersAdd && company.isUndecided && company.lookup !== 'checking' && (
              <p className="text-right text-ink-2 text-xs">Choose first whether the company is already in Plovrin.</p>
            )}
            <div className="flex justify-end gap-2">
              <SecondaryButton disabled={busy} onClick={onClose}>
                {added ? 'Done' : leaveLabel}
              </SecondaryButton>
              {offersAdd && (
                <PrimaryButton busy={busy} disabled={company.isUndecided} onClick={add}>
                  {edited > 0 ? 'Add with corrections' : 'Add'}
                </PrimaryButton>
              )}
              {added && (
                <PrimaryButton autoFocus onClick={() => onOpenRecord(added.result_type, added.result_id)}>
                  Open
                </PrimaryButton>
              )}
            </div>
          </div>
        </div>
      </div>
    </Drawer>
  );
}
