/*
 * Offers the two ways to get a bill into the workspace: asking a vendor for it, or logging one's
 * own. Two checks on the state decide which buttons appear, and the empty screen uses the same
 * checks for its text. A press on the log button either creates a request and opens its link at
 * once, or opens the request dialog, depending on whether the person is a member.
 */
import { createOwnBillRequest, linkOfRequest } from '../../../bills/bill-request-api';
import { canSubmitBillFor } from '../../../bills/bill-rules';
import { openBillLink } from '../../../bills/bill-screen';
import { PrimaryButton, SecondaryButton } from '../../../kit/Button';
import { EmptyState } from '../../../kit/states';
import { useSaving } from '../../../kit/use-saving';
import type { TokenGetter } from '../../../lib/requests/api';
import { succeeds } from '../../actions/requests';
import { reload } from '../../lists/loader';
import { openRequestBill } from '../../overlays/open-request-bill';
import { isMember, personMay } from '../../person';
import type { State, Workspace } from '../../state';
import { useHandle, useWorkspace } from '../../workspace';

const mayRequest = (state: State) => state.server !== null && isMember(state) && personMay(state, 'request_bills');

/** The companies that have the person as a contact. */
function ownCompanyIds({ server, lists }: State) {
  // The role is fixed, so the rule is asked as if the person were a vendor, whatever role they
  // really have.
  const person = { email: server?.me.user.email ?? '', role: 'Vendor' };
  const { contacts } = lists.directory.value;
  // Each contact is tested alone against its own company, so a match cannot come from another
  // contact.
  const own = contacts.filter((contact) => canSubmitBillFor(person, contact.companyId, [contact]));
  // Someone listed twice under one company counts once; sendOwnBill relies on that when it looks
  // for exactly one company.
  return [...new Set(own.map(({ companyId }) => companyId))];
}

/**
 * Anyone signed in who is not a member may log a bill. A member needs the right to submit for
 * others or a company that has them as a contact.
 */
const mayLog = (state: State) =>
  state.server !== null &&
  (!isMember(state) || personMay(state, 'submit_bills_for_others') || ownCompanyIds(state).length > 0);

/**
 * The request must exist before there is a link to open. The reload is started but not awaited, so
 * it does not hold up the link.
 */
async function openOwnBillLink(w: Workspace, getToken: TokenGetter) {
  const request = await createOwnBillRequest({}, getToken);
  reload(w, 'bills');
  await openBillLink(linkOfRequest(request));
}

/** A vendor goes straight to a new bill link. A member first says whose bill it is. */
async function sendOwnBill(w: Workspace) {
  const state = w.getState();
  if (state.server && !isMember(state)) return succeeds(w, openOwnBillLink(w, state.server.getToken));
  // Someone who may submit for others gets no preset vendor, even when they are a contact
  // themselves. Otherwise a single own company is filled in, while two or more leave the choice to
  // the dialog.
  const own = personMay(state, 'submit_bills_for_others') ? [] : ownCompanyIds(state);
  openRequestBill(w, { own: true, openBills: true, vendorId: own.length === 1 ? own[0] : undefined });
}

export function BillButtons() {
  const w = useHandle();
  const canRequest = useWorkspace(mayRequest);
  const canLog = useWorkspace(mayLog);
  const { busy, save } = useSaving();
  // Logging is the primary button only when it stands alone.
  const LogButton = canRequest ? SecondaryButton : PrimaryButton;
  return (
    <div className="flex gap-2">
      {canRequest && (
        <PrimaryButton onClick={() => openRequestBill(w, { openBills: true })}>Request bill</PrimaryButton>
      )}
      {canLog && (
        <LogButton aria-busy={busy || undefined} onClick={() => save(() => sendOwnBill(w))}>
          Log bill
        </LogButton>
      )}
    </div>
  );
}

function waysToBill(canRequest: boolean, canLog: boolean) {
  if (!canLog) return 'Request bill from a vendor. After they send it, finance pays it from the company bank.';
  if (canRequest) return 'Request bill from a vendor, or log one yourself when you are that vendor.';
  return 'Log bill when you are ready. Finance pays it from the company bank.';
}

export function NoBillsYet() {
  const canRequest = useWorkspace(mayRequest);
  const canLog = useWorkspace(mayLog);
  const detail = waysToBill(canRequest, canLog);
  // With neither right the action is false, so no empty row of buttons is drawn.
  return <EmptyState title="No bills yet" detail={detail} action={(canRequest || canLog) && <BillButtons />} />;
}
