import { useEffect } from 'react';
import { canSubmitBillFor } from '../../bills/bill-rules';
import { isOfAudience } from '../../companies/company-rules';
import { CompaniesPage, fetchCompanyDetail } from '../../company-screens/CompaniesPage';
import type { Directory } from '../../money/money-sections';
import {
  addCompanyComment,
  deleteCompanyComment,
  editCompanyComment,
  removeCompany,
  saveCompanyAccess,
  saveCompanyActive,
  saveCompanyArProfile,
  saveContractor,
  saveSampleCompany,
  takeCompany,
  takeContact,
} from '../actions/companies';
import { afterFirstLists } from '../lists/after-first-lists';
import { LISTS_WITH_DOCUMENTS, reload } from '../lists/loader';
import { companyRows, isArriving } from '../lists/shown';
import { openNewCompany } from '../overlays/open-new-company';
import { openRequestBill } from '../overlays/open-request-bill';
import { personMay } from '../person';
import { correct, go } from '../place/go';
import { closeCompany, openCompany, openWork } from '../place/steps';
import { openBillFromRecord, openDocumentFromRecord, openInvoiceFromRecord } from '../place/way-back';
import { useHandle, useWorkspace } from '../workspace';
import { useCompanyRecords } from './use-company-records';

/** With `directory`, the screen stands inside Money, under Money's heading. */
export function CompaniesSection({ directory: embeddedAs }: { directory?: Directory }) {
  const w = useHandle();
  const { companyType, openCompanyId, companyTab } = useWorkspace(({ place }) => place);
  const companies = useWorkspace(companyRows);
  const directory = useWorkspace(({ lists }) => lists.directory);
  const companyComments = useWorkspace(({ lists }) => lists.companyComments);
  const canManage = useWorkspace((state) => personMay(state, 'manage_companies'));
  const canCreateWork = useWorkspace((state) => personMay(state, 'manage_works'));
  const person = useWorkspace(({ server }) => server?.me.user);
  const canRequestBill = useWorkspace((state) => state.server !== null && personMay(state, 'request_bills'));
  const canLogBill = person && openCompanyId && canSubmitBillFor(person, openCompanyId, directory.value.contacts);
  const audience = embeddedAs ?? (companyType === 'vendors' ? 'vendors' : 'clients');

  // A link to a company does not say whether it is a client or a vendor, so the list type may need correcting.
  const open = companies.find(({ id }) => id === openCompanyId);
  const isElsewhere = open !== undefined && !isOfAudience(audience, open);
  useEffect(() => {
    if (!isElsewhere) return;
    correct(w, { nav: 'companies', companyType: audience === 'vendors' ? 'clients' : 'vendors' });
  }, [w, isElsewhere, audience]);
  useEffect(() => afterFirstLists(w, fetchCompanyDetail), [w]);

  return (
    <CompaniesPage
      audience={audience}
      embedded={embeddedAs !== undefined}
      companies={companies}
      contacts={directory.value.contacts}
      status={
        useWorkspace((state) => isArriving(state, 'directory'))
          ? 'loading'
          : directory.state === 'failed'
            ? { failed: directory.why }
            : 'ready'
      }
      onRetry={() => reload(w, 'directory')}
      vendorFacts={{
        checklists: useWorkspace(({ lists }) => lists.vendorChecklists.value),
        isOwedKnown: useWorkspace((state) => state.lists.bills.state === 'ready' && personMay(state, 'view_bills')),
      }}
      openId={openCompanyId}
      section={companyTab}
      records={useCompanyRecords()}
      comments={
        companyComments.value?.companyId === openCompanyId
          ? companyComments.value.comments
          : companyComments.state === 'failed'
            ? { failed: companyComments.why, onRetry: () => reload(w, 'companyComments') }
            : 'loading'
      }
      user={useWorkspace(({ data }) => data.user)}
      teamMembers={useWorkspace(({ data }) => data.teamMembers)}
      viewerUserId={useWorkspace(({ server }) => server?.me.user.id)}
      canManage={canManage}
      isHidden={useWorkspace((state) => !personMay(state, 'view_companies'))}
      actions={{
        onOpen: (id, tab) =>
          go(
            w,
            id === null ? closeCompany : openCompany(id),
            tab ? { companyTab: tab } : {},
            embeddedAs ? { nav: 'money' } : {},
          ),
        onTab: (tab) => go(w, { companyTab: tab }),
        onCreate: canManage ? () => openNewCompany(w, { audience }) : undefined,
        onLiveCompaniesChanged: (company) => takeCompany(w, company),
        onContactSaved: (contact) => takeContact(w, contact),
        onSaveAccess: (id, patch) => saveCompanyAccess(w, id, patch),
        onSaveActive: canManage ? (id, isActive) => saveCompanyActive(w, id, isActive) : undefined,
        onSaveContractor: (id, isContractor) => saveContractor(w, id, isContractor),
        onDelete: (id, shown) => removeCompany(w, id, shown),
        onSaveDetails: (id, changes) => saveSampleCompany(w, id, changes),
        onDocumentsChanged: () => reload(w, ...LISTS_WITH_DOCUMENTS),
        onVendorInvited: () => reload(w, 'members'),
        onCreateWork: canCreateWork ? () => w.setState({ createDialog: 'work-guided' }) : undefined,
        onOpenWork: (id) => go(w, openWork(id)),
        onOpenInvoice: (id) => openInvoiceFromRecord(w, id),
        onOpenBill: (id) => openBillFromRecord(w, id),
        onRequestBill: canRequestBill ? (vendorId) => openRequestBill(w, { vendorId }) : undefined,
        onSendOwnBill: canLogBill
          ? (vendorId) => openRequestBill(w, { vendorId, own: true, openBills: true })
          : undefined,
        onOpenDocument: (id) => openDocumentFromRecord(w, id),
        onSaveArProfile: (profile) => saveCompanyArProfile(w, profile),
        onAddComment: (id, body) => addCompanyComment(w, id, body),
        onEditComment: (id, body) => editCompanyComment(w, id, body),
        onDeleteComment: (id) => deleteCompanyComment(w, id),
      }}
    />
  );
}
