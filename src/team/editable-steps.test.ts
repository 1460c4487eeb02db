import { expect, it } from 'vitest';
import {
  type EditableApprovalStep,
  toApprovalSteps,
  toEditableSteps,
  withApprover,
  withoutStep,
} from './editable-steps';

const ANA = { approverName: 'Ana', approverUserId: '1', required: true, minAmount: 0 };
const BEN = { approverName: 'Ben', approverUserId: '2', required: false, minAmount: 500 };
const CLEO = { approverName: 'Cleo', approverUserId: '3', required: false, minAmount: 900 };
const DAN = { approverName: 'Dan', approverUserId: '4' };

it.each<[string, (rows: EditableApprovalStep[], id: string) => EditableApprovalStep[], object[]]>([
  [
    'replaced, the next one keeps the amount',
    (rows, id) => withApprover(rows, id, DAN),
    [ANA, { ...BEN, ...DAN }, CLEO],
  ],
  ['removed, the others stay', withoutStep, [ANA, CLEO]],
])('when the middle approver is %s', (_, change, expected) => {
  const rows = toEditableSteps([ANA, BEN, CLEO]);
  expect(toApprovalSteps(change(rows, rows[1]?.id ?? ''))).toEqual(expected);
});
