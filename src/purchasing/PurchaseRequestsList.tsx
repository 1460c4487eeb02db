/*
 * Fits purchase requests to the shared list and drawer. `decisionsOf` is the one source of the
 * approve and reject steps, so the row's menu, the card and the drawer offer them under the same
 * condition. The texts, columns and accessors are constants, but the card is built inside the
 * component because its buttons need `onAction`. A decision sends up just an action type and an
 * id; the new status appears when changed data comes back through the props.
 */
import { SecondaryButton } from '../kit/Button';
import { type PillTone, StatusPill } from '../kit/StatusPill';
import { formatShortDate } from '../lib/formats/dates';
import { formatMoney } from '../lib/formats/money';
import type { PurchaseRequest } from '../state/data';
import { PurchaseDrawer, type PurchaseDrawerProps } from './PurchaseDrawer';
import { type PurchaseKind, PurchaseList, type PurchaseListProps, type PurchaseStep } from './PurchaseList';

/**
 * Whatever is neither approved nor rejected gets the warning tone, so a pending request stands out
 * as waiting.
 */
function purchaseRequestStatusTone(status: string): PillTone {
  if (status === 'Approved') return 'success';
  return status === 'Rejected' ? 'danger' : 'warning';
}
const pill = ({ approvalStatus }: PurchaseRequest) => (
  <StatusPill tone={purchaseRequestStatusTone(approvalStatus)}>{approvalStatus}</StatusPill>
);

/**
 * Only a pending request can be decided; any other status gives an empty list, which removes the
 * buttons everywhere. Approve comes first and so becomes the primary button in the drawer.
 */
const decisionsOf = ({ id, approvalStatus }: PurchaseRequest): PurchaseStep[] =>
  approvalStatus === 'Pending'
    ? [
        { label: 'Approve', action: { type: 'approve_pr', id } },
        { label: 'Reject', action: { type: 'reject_pr', id } },
      ]
    : [];

const REQUESTS: PurchaseKind<PurchaseRequest> = {
  title: 'Purchase Requests',
  subtitle: 'Requests to buy from a supplier, awaiting approval',
  noun: 'purchase request',
  emptyDetail: 'Requests to buy from a supplier will show here.',
  searchPlaceholder: 'Search requester, supplier, description…',
  statuses: ['Pending', 'Approved', 'Rejected'],
  statusOf: ({ approvalStatus }) => approvalStatus,
  // The estimated cost and the required date are not searched, only these four texts.
  searchedTexts: (request) => [request.requester, request.supplierName, request.description, request.approvalStatus],
  // Requests have no number, so the description names them. A missing description arrives as an
  // empty string from `purchaseRequestFromApi`, which is why `||` is used here: `??` would keep
  // the empty name.
  nameOf: ({ description, supplierName }) => description || supplierName,
  columns: [
    { key: 'requester', label: 'Requester', cell: ({ requester }) => requester, width: 120 },
    { key: 'supplier', label: 'Supplier', cell: ({ supplierName }) => supplierName, width: 148 },
    { key: 'description', label: 'Description', cell: ({ description }) => description || '—', width: 184 },
    { key: 'cost', label: 'Est. cost', cell: (row) => formatMoney(row.estimatedCost), align: 'right', width: 92 },
    { key: 'required', label: 'Required by', cell: (row) => formatShortDate(row.requiredDate), width: 108 },
    { key: 'status', label: 'Status', cell: pill, width: 96 },
  ],
  // Deleting follows `canDelete` alone, so a request that has been decided can still carry this
  // entry after its decisions are gone.
  menuSteps: (request) => [
    ...decisionsOf(request),
    request.canDelete && { label: 'Delete', action: { type: 'delete_pr', id: request.id }, danger: true },
  ],
};

/**
 * An empty description or reason is passed on as it is, because the shared drawer puts the dash in
 * its place. Both are wide since they can hold longer text.
 */
const PurchaseRequestDrawer = ({ request, ...inputs }: PurchaseDrawerProps & { request: PurchaseRequest }) => (
  <PurchaseDrawer
    {...inputs}
    record={request}
    noun={REQUESTS.noun}
    title={request.supplierName}
    subtitle={`Requested by ${request.requester}`}
    status={pill(request)}
    facts={[
      { label: 'Description', value: request.description, isWide: true },
      { label: 'Estimated cost', value: formatMoney(request.estimatedCost) },
      { label: 'Required by', value: request.requiredDate },
      { label: 'Reason', value: request.reason, isWide: true },
    ]}
    steps={decisionsOf(request)}
    deleteType="delete_pr"
  />
);

export function PurchaseRequestsList(props: PurchaseListProps) {
  const { data, onAction } = props;
  const card = (request: PurchaseRequest) => {
    // The label can serve as the key because the two decisions have different ones. On the card
    // both look alike, unlike in the drawer, where the first is primary.
    const buttons = decisionsOf(request).map(({ label, action }) => (
      <SecondaryButton key={label} size="sm" className="w-full" onClick={() => onAction(action)}>
        {label}
      </SecondaryButton>
    ));
    // `actions` becomes false when there is no button. An empty array would be truthy and could
    // pass for content.
    return {
      title: request.supplierName,
      amount: formatMoney(request.estimatedCost),
      meta: [request.requester, request.description || '—', `Required ${request.requiredDate}`],
      status: pill(request),
      actions: buttons.length > 0 && buttons,
    };
  };
  return (
    <PurchaseList
      {...props}
      kind={REQUESTS}
      rows={data.purchaseRequests}
      card={card}
      drawer={(request, onClose) => <PurchaseRequestDrawer {...props} request={request} onClose={onClose} />}
    />
  );
}
