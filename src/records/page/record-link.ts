import { liveId } from '../../state/ids';

export type RecordKind = 'file' | 'company' | 'work' | 'invoice' | 'bill' | 'expense_report';

/** Converts a numeric API id to the id used in workspace URLs. Other ids are only encoded. */
const workspaceId = (id: number | string) => encodeURIComponent(/^\d+$/.test(`${id}`) ? liveId(Number(id)) : id);

const PATHS: Record<RecordKind, (id: number | string) => string> = {
  file: (id) => `/app/documents?doc=${encodeURIComponent(id)}`,
  company: (id) => `/app/companies?company=${workspaceId(id)}`,
  work: (id) => `/app/work?work=${workspaceId(id)}`,
  invoice: (id) => `/app/money?invoice=${workspaceId(id)}`,
  bill: (id) => `/app/money?section=bills&bill=${workspaceId(id)}`,
  expense_report: (id) => `/app/money?section=payables&expense=${encodeURIComponent(id)}`,
};

/** The path that opens a record for any member of its organization. */
export const recordPath = (kind: RecordKind, id: number | string, organizationId?: number | null) =>
  PATHS[kind](id) + (organizationId ? `&org=${organizationId}` : '');
