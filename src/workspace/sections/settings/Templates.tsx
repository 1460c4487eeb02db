/*
 * Connects the invoice templates panel to the workspace store. List, open tab, open template and
 * rights are read from the store, and the panel's callbacks go back to it as actions or as changes
 * of `place`. The server operations are passed only when there is a token getter; without a server
 * that prop is undefined.
 */
import { InvoiceTemplatesPanel } from '../../../templates/InvoiceTemplatesPanel';
import {
  changeTemplates,
  editorRequests,
  saveDefaultTemplate,
  serverTemplateOperations,
} from '../../actions/templates';
import { derived } from '../../derived';
import { reload } from '../../lists/loader';
import { invoicesShown } from '../../lists/shown';
import { showNotice } from '../../notice';
import { personMay } from '../../person';
import { go } from '../../place/go';
import { openSettingsSection } from '../../place/steps';
import { useHandle, useWorkspace } from '../../workspace';

/**
 * With a server the ledger input is null, so the numbers come from the shown invoices alone;
 * otherwise those of the ledger's documents are added.
 */
const usedNumbers = derived([invoicesShown, ({ server, data }) => (server ? null : data.ar)], (invoices, ledger) => {
  const ofInvoices = invoices.map(({ number }) => number);
  const ofLedger = ledger?.docs.map(({ issuedNumber }) => issuedNumber) ?? [];
  // `flatMap` drops missing numbers, because an empty array adds nothing. Invoices with "A1" and
  // undefined plus a ledger document with "A1" give ["A1", "A1"]: duplicates stay.
  return [...ofInvoices, ...ofLedger].flatMap((number) => number || []);
});

export function Templates() {
  const w = useHandle();
  const getToken = useWorkspace(({ server }) => server?.getToken);
  const list = useWorkspace(({ lists }) => lists.templates);
  const organization = useWorkspace(({ data }) => data.organization);
  // Rows that were loaded once stay while the list is loaded again, and when that fails.
  const isEmpty = list.value.length === 0;
  // Several props below call hooks, so no early return may be put before this point. An empty list
  // in the state "ready" passes neither loading nor an error.
  return (
    <InvoiceTemplatesPanel
      templates={list.value}
      onChange={(change) => changeTemplates(w, change)}
      listLoading={isEmpty && (list.state === 'waiting' || list.state === 'loading')}
      listError={isEmpty && list.state === 'failed' ? list.why : undefined}
      onRetryList={() => reload(w, 'templates')}
      tab={useWorkspace(({ place }) => place.templatesTab)}
      onTab={(templatesTab) => go(w, { templatesTab })}
      openId={useWorkspace(({ place }) => place.openTemplateId)}
      onOpenId={(openTemplateId) => go(w, { openTemplateId })}
      canCreate={useWorkspace((state) => personMay(state, 'manage_invoices'))}
      liveDefaults={useWorkspace(({ data }) => data.invoiceTemplate)}
      canChangeDefaults={useWorkspace((state) => personMay(state, 'manage_settings'))}
      onSaveLive={(edits) => saveDefaultTemplate(w, edits)}
      server={getToken && serverTemplateOperations(w, getToken)}
      editorInputs={{
        ...editorRequests(w, getToken),
        companyName: organization.name ?? '',
        organizationLogoUrl: organization.logoUrl ?? '',
        usedInvoiceNumbers: useWorkspace(usedNumbers),
        currentUser: useWorkspace(({ data }) => data.user),
        onToast: (message) => showNotice(w, message),
        // Takes the same step as a press in the settings list.
        onOpenApprovals: () => go(w, openSettingsSection('Approvals')),
      }}
    />
  );
}
