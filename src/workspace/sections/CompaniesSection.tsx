/*
 * Connects the companies screen to the workspace, on its own or inside Money. Lists, place and
 * permissions are read from the state and passed down as props; the page's actions go back as
 * moves to another place, calls that change a company, or reloads of lists. The open company and
 * its tab live in the place, so opening, closing and switching tabs all pass through `go`. If the
 * open company does not belong to the audience on show, an effect corrects the place.
 */
import { useEffect } from 'react';
import { canSubmitBillFor } from '../../bills/bill-rules';
import { isOfAudience } from '../../companies/company-rules';
import { CompaniesPage, fetchCompanyDetail } from '../../company-screens/CompaniesPage';
import type { CompanyComments } from '../../company-screens/detail/CompanyDetail';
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
import { closeCompany, openCompany, openWork, type Step } from '../place/steps';
import { openBillFromRecord, openDocumentFromRecord, openInvoiceFromRecord } from '../place/way-back';
import { useHandle, useWorkspace } from '../workspace';
import { useCompanyRecords } from './use-company-records';

function useDirectoryStatus() {
  const directory = useWorkspace(({ lists }) => lists.directory);
  const isLoading = useWorkspace((state) => isArriving(state, 'directory'));
  // Checked before the failure, so a list that is arriving again after an error shows as loading.
  if (isLoading) return 'loading';
  return directory.state === 'failed' ? { failed: directory.why } : 'ready';
}

function useComments(companyId: string | null): CompanyComments {
  const w = useHandle();
  const list = useWorkspace(({ lists }) => lists.companyComments);
  // The workspace keeps the comments of one company at a time. Without comparing ids, those of the
  // previous company would appear under the one just opened. Comments that match are also shown
  // when a later reload has failed.
  if (list.value?.companyId === companyId) return list.value.comments;
  if (list.state === 'failed') return { failed: list.why, onRetry: () => reload(w, 'companyComments') };
  return 'loading';
}

/** With `directory`, the screen stands inside Money, under Money's heading. */
export function CompaniesSection({ directory: embeddedAs }: { directory?: Directory }) {
  const w = useHandle();
  const { companyType, openCompanyId, companyTab } = useWorkspace(({ place }) => place);
  const companies = useWorkspace(companyRows);
  const contacts = useWorkspace(({ lists }) => lists.directory.value.contacts);
  // The page gets several actions as `undefined` when the permission is missing, so a new action
  // that needs one should be passed the same way.
  const canManage = useWorkspace((state) => personMay(state, 'manage_companies'));
  const canCreateWork = useWorkspace((state) => personMay(state, 'manage_works'));
  const person = useWorkspace(({ server }) => server?.me.user);
  const canRequestBill = useWorkspace((state) => state.server !== null && personMay(state, 'request_bills'));
  // Gives a falsy value without a signed-in person or an open company, and the rule is then not
  // asked.
  const canLogBill = person && openCompanyId && canSubmitBillFor(person, openCompanyId, contacts);
  // Inside Money the given directory wins over the list type in the place. Any type but `vendors`
  // counts as clients.
  const audience = embeddedAs ?? (companyType === 'vendors' ? 'vendors' : 'clients');

  // A link to a company does not say whether it is a client or a vendor, so the list type may need correcting.
  const open = companies.find(({ id }) => id === openCompanyId);
  // A company not found in the rows, for instance while they load, is not treated as misplaced.
  const isElsewhere = open !== undefined && !isOfAudience(audience, open);
  useEffect(() => {
    if (!isElsewhere) return;
    // A vendor opened under clients switches the type to vendors. On the next render it fits, so
    // the effect stops there. Someone who is both fits either audience and causes no switch.
    correct(w, { nav: 'companies', companyType: audience === 'vendors' ? 'clients' : 'vendors' });
  }, [w, isElsewhere, audience]);
  // What `afterFirstLists` returns becomes the cleanup of the effect.
  useEffect(() => afterFirstLists(w, fetchCompanyDetail), [w]);

  // Several props below call hooks directly. They must run on each render, so no early return may
  // come before this point and none of them may move into a condition.
  return (
    <CompaniesPage
      audience={audience}
      embedded={embeddedAs !== undefined}
      companies={companies}
      contacts={contacts}
      status={useDirectoryStatus()}
      onRetry={() => reload(w, 'directory')}
      vendorFacts={{
        checklists: useWorkspace(({ lists }) => lists.vendorChecklists.value),
        isOwedKnown: useWorkspace((state) => state.lists.bills.state === 'ready' && personMay(state, 'view_bills')),
      }}
      openId={openCompanyId}
      section={companyTab}
      records={useCompanyRecords()}
      comments={useComments(openCompanyId)}
      user={useWorkspace(({ data }) => data.user)}
      teamMembers={useWorkspace(({ data }) => data.teamMembers)}
      viewerUserId={useWorkspace(({ server }) => server?.me.user.id)}
      canManage={canManage}
      isHidden={useWorkspace((state) => !personMay(state, 'view_companies'))}
      actions={{
        onOpen(id, tab) {
          // `closeCompany` is a shared object and the lines below write to the step, so it is
          // copied first. Otherwise a tab or `money` set once would stick to later closings.
          const step: Step = id === null ? { ...closeCompany } : openCompany(id);
          if (tab) step.companyTab = tab;
          // Keeps the user inside Money when the screen is embedded there, for opening and closing
          // alike.
          if (embeddedAs) step.nav = 'money';
          go(w, step);
        },
        onTab: (tab) => go(w, { companyTab: tab }),
        onCreate: canManage ? () => openNewCompany(w, { audience }) : undefined,
        onLiveCompaniesChanged: (company) => takeCompany(w, company),
        onContactSaved: (contact) => takeContact(w, contact),
        onSaveAccess: (id, patch) => saveCompanyAccess(w, id, patch),
        onSaveActive: canManage ? (id, isActive) => saveCompanyActive(w, id, isActive) : undefined,
        onSaveContractor: (id, isContractor) => saveContractor(w, id, isContractor),
        // A delete is refused when the company has got new records since it was opened, so `shown`
        // has to be passed on with the id.
        onDelete: (id, shown) => removeCompany(w, id, shown),
        onSaveDetails: (id, changes) => saveSampleCompany(w, id, changes),
        // A changed document can affect more than one list, so the whole group is loaded again.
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
