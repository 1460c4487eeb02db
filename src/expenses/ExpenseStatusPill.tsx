import { StatusPill } from '../kit/StatusPill';
import { expenseStatusLabel, expenseStatusTone } from './expense-report';

export const ExpenseStatusPill = ({ status }: { status: string }) => (
  <StatusPill tone={expenseStatusTone(status)}>{expenseStatusLabel(status)}</StatusPill>
);
