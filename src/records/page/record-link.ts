import { liveId } from '../../state/ids';

export type RecordKind = 'file' | 'company' | 'work' | 'invoice' | 'bill' | 'expense_report';

/** Numbers of the server, as the workspace writes them into its addresses. */
const workspaceId = (id: number | string) => encodeURIComponent(/^\d+$/.test(`${id}`) ? liveId(Number(id)) : id);

const PATHS: Record<RecordKind, (id: number | string) => string> = {
  file: (id) => `/app/documents?doc=${encodeURIComponent(id)}`,
  company: (id) => `/app/companies?company=${workspaceId(id)}`,
  work: (id) => `/app/work?work=${workspaceId(id)}`,
  invoice: (id) => `/app/money?invoice=${workspaceId(id)}`,
  bill: (id) => `/app/money?section=bills&bill=${workspaceId(id)}`,
  expense_report: (id) => `/app/money?section=payables&expense=${encodeURIComponent(id)}`,
};

/** Where a record opens for everybody in the organization. */
export const recordPath = (kind: RecordKind, id: number | string, organizationId?: number | null) =>
  PATHS[kind](id) + (organizationId ? `&org=${organizationId}` : '');
