import type { IntakeKind } from '../../intake/smart-create/intake-draft';
import { type CompanyFollowUp, SmartCreateDialog } from '../../intake/smart-create/SmartCreateDialog';
import { submitPurchaseRequest } from '../../state/approval-updates';
import type { PurchaseRequest } from '../../state/data';
import { putCompanyFirst } from '../actions/companies';
import { takeWork } from '../actions/works';
import { reload, showAndReload, withSaved } from '../lists/loader';
import { showNotice } from '../notice';
import { go } from '../place/go';
import { companyOnScreen } from '../place/place';
import { openCompany, openMoneyTab, openSection, openWork, type Step } from '../place/steps';
import type { Workspace } from '../state';
import { useHandle, useWorkspace } from '../workspace';

function close(w: Workspace) {
  // A new company's contact and access are saved after it has entered the directory.
  if (w.getState().smartCreate === 'company') reload(w, 'directory');
  w.setState({ smartCreate: null });
}

function finish(w: Workspace, notice: string | null, step: Step) {
  close(w);
  if (notice) showNotice(w, notice, 'success');
  go(w, step);
}

const COMPANY_NOTICES = {
  work: null,
  invite: 'Invite link ready — send from Company detail',
  contact: 'Add contacts from the company profile',
  done: 'Company created',
};

function followCompany(w: Workspace, id: string, followUp: CompanyFollowUp) {
  finish(w, COMPANY_NOTICES[followUp], { ...openCompany(id), nav: 'companies' });
  if (followUp === 'work') w.setState({ createDialog: 'work-guided' });
}

function showRequest(w: Workspace, inProjects: Step = {}) {
  const hasApprovals = w.getState().data.workspace.capabilities.approvals;
  const step = hasApprovals ? openMoneyTab('approvals') : { ...openSection('orders'), ...inProjects };
  finish(w, 'Purchase request submitted for approval', step);
}

function takeRequest(w: Workspace, request: PurchaseRequest) {
  showAndReload(w, 'purchaseRequests', (requests) => withSaved(requests, [request]));
  showRequest(w, { ordersTab: 'purchase_requests' });
}

/** Mounts smart create, and takes the person to what it has created. */
export function SmartCreate() {
  const w = useHandle();
  const opened = useWorkspace(({ smartCreate }) => smartCreate);
  const data = useWorkspace((state) => state.data);
  const companies = useWorkspace(({ lists }) => lists.directory.value.companies);
  const works = useWorkspace(({ lists }) => lists.works.value);
  const getToken = useWorkspace(({ server }) => server?.getToken);
  const defaultCompanyId = useWorkspace(({ place }) => companyOnScreen(place));
  if (!opened) return null;
  const kind: IntakeKind = opened === 'work-quick' ? 'quote' : opened;
  return (
    <SmartCreateDialog
      key={kind}
      kind={kind}
      getToken={getToken}
      defaultCompanyId={defaultCompanyId}
      preferManual={opened === 'work-quick'}
      data={getToken ? { ...data, companies, works } : data}
      onClose={() => close(w)}
      onCreatedQuote={(next, id) => {
        w.setState({ data: next });
        finish(w, 'Quote created', openWork(id));
      }}
      onLiveCreatedQuote={(work) => {
        takeWork(w, work);
        finish(w, 'Quote created', openWork(work.id));
      }}
      onCompanyAdded={(next) => w.setState({ data: next })}
      onLiveCompanyAdded={(company) => putCompanyFirst(w, company)}
      onCreatedCompany={(id, followUp) => followCompany(w, id, followUp)}
      onCreateInvoice={(seed) => {
        finish(w, null, openMoneyTab('receivables'));
        w.setState({ invoicePanel: { mode: 'create', ...seed } });
      }}
      onCreatePr={(request, steps) => {
        w.setState((state) => ({ data: submitPurchaseRequest(state.data, request, steps) }));
        showRequest(w);
      }}
      onLiveCreatedPr={(request) => takeRequest(w, request)}
    />
  );
}
