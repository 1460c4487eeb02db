/*
 * Chooses by the presence of a server: its token goes to the section, otherwise the store's
 * entries are listed.
 */
import { AuditLogSection, LocalAuditLog } from '../../../settings/audit/AuditLogSection';
import { useWorkspace } from '../../workspace';

export function AuditLog() {
  const getToken = useWorkspace(({ server }) => server?.getToken);
  const entries = useWorkspace(({ data }) => data.auditLog);
  return getToken ? <AuditLogSection getToken={getToken} /> : <LocalAuditLog entries={entries} />;
}
