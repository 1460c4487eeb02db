/*
 * Provides sample playbooks with their past runs, and one approval rule. A playbook joins a
 * trigger to an ordered list of steps, each of which is automatic or waits for approval, and its
 * runs record how far particular works got.
 */
import type { ApprovalRule, Playbook } from '../data';

/**
 * Reading, checking, matching and drafting are automatic, while steps that contact a customer or
 * supplier, place an order or schedule a payment require approval. The waiting runs reflect this:
 * r1 stands at step s4 and r3 at s9. Step and run ids continue across playbooks instead of
 * restarting, so keep new ones unique. The disabled playbook has an empty run list, not a missing
 * one.
 */
export const playbooks: Playbook[] = [
  {
    id: 'pb-1',
    name: 'Request to order',
    trigger: 'A customer sends a request',
    enabled: true,
    steps: [
      { id: 's1', action: 'Read the request and its files', mode: 'Automatic' },
      { id: 's2', action: 'Check stock and lead times', mode: 'Automatic' },
      { id: 's3', action: 'Draft offer options', mode: 'Automatic' },
      { id: 's4', action: 'Send the offer', mode: 'Requires approval' },
      { id: 's5', action: 'Match the customer PO with the quote', mode: 'Automatic' },
      { id: 's6', action: 'Order from suppliers', mode: 'Requires approval' },
    ],
    runs: [
      {
        id: 'r1',
        at: '1h ago',
        workName: 'Orvik Employee Welcome Kit',
        result: 'Waiting for the offer to be approved',
        status: 'waiting',
      },
      {
        id: 'r2',
        at: '3d ago',
        workName: 'Orvik Holiday Gifts',
        result: 'Customer PO matches the quote',
        status: 'success',
      },
    ],
  },
  {
    id: 'pb-2',
    name: 'Overdue invoice',
    trigger: 'An invoice is past its due date',
    enabled: true,
    steps: [
      { id: 's7', action: 'Check for payments on their way', mode: 'Automatic' },
      { id: 's8', action: 'Draft a reminder', mode: 'Automatic' },
      { id: 's9', action: 'Send the reminder', mode: 'Requires approval' },
    ],
    runs: [
      {
        id: 'r3',
        at: 'Yesterday',
        workName: 'Spring Swag',
        result: 'Waiting for the reminder to be approved',
        status: 'waiting',
      },
    ],
  },
  {
    id: 'pb-3',
    name: 'Supplier bill check',
    trigger: 'A supplier sends a bill',
    enabled: false,
    steps: [
      { id: 's10', action: 'Match the bill with its purchase order', mode: 'Automatic' },
      { id: 's11', action: 'Ask the supplier about differences', mode: 'Requires approval' },
      { id: 's12', action: 'Schedule the payment', mode: 'Requires approval' },
    ],
    runs: [],
  },
];

/**
 * The approver is given by name, not by id, so renaming member tm-4 means changing this entry too.
 * The condition is only a label: the rule holds no amount that would define a large invoice.
 */
export const approvalRules: ApprovalRule[] = [
  {
    id: 'rule-invoice',
    name: 'Invoice approval',
    objectType: 'invoice',
    conditionLabel: 'Optional review before sending large invoices',
    steps: [{ approverName: 'Dara Linwood', required: true, role: 'Finance' }],
    enabled: true,
  },
];
