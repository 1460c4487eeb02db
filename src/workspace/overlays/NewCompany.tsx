import { termsOfNewClient } from '../../companies/company-rules';
import { confirmCompany } from '../../companies/confirm-company';
import { CreateCompanyDialog } from '../../company-screens/create/CreateCompanyDialog';
import { blankForm, type CompanyForm, type ExtractOptions } from '../../company-screens/create/company-form';
import { nameOf } from '../../company-screens/create/company-input';
import { LinkToPassOn } from '../../company-screens/vendor/widget-parts';
import { PrimaryButton } from '../../kit/Button';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { isSameParty } from '../../lib/parties';
import { linkOnThisOrigin } from '../../lib/untrusted/token-link';
import { createCompany } from '../actions/create-company';
import { personMay } from '../person';
import type { Workspace } from '../state';
import { useHandle, useWorkspace } from '../workspace';

const lastExtractOptions = new WeakMap<Workspace, ExtractOptions>();

function close(w: Workspace, { extract }: CompanyForm) {
  lastExtractOptions.set(w, extract);
  w.setState({ newCompany: null });
}

/** Mounts the new-company dialog for the workspace's request. */
export function NewCompany() {
  const w = useHandle();
  const request = useWorkspace((state) => state.newCompany);
  const user = useWorkspace(({ data }) => data.user);
  const members = useWorkspace(({ data }) => data.teamMembers);
  const getToken = useWorkspace(({ server }) => server?.getToken);
  const canAssignTeammateRoles = useWorkspace((state) => personMay(state, 'manage_users_roles'));
  const template = useWorkspace(({ data }) => data.invoiceTemplate);
  if (!request) return null;
  const { id, audience, seedContractFile, refused } = request;
  const blank = blankForm(audience === 'vendors' ? 'supplier' : 'customer', lastExtractOptions.get(w));
  if (audience !== 'vendors') {
    const { payment_terms, currency } = termsOfNewClient(template);
    blank.terms = payment_terms;
    blank.currency = currency;
  }
  return (
    <CreateCompanyDialog
      key={id}
      start={refused?.form ?? blank}
      refusal={refused?.why}
      seedContractFile={seedContractFile}
      getToken={getToken}
      user={user}
      members={members}
      canAssignTeammateRoles={canAssignTeammateRoles}
      onClose={(form) => close(w, form)}
      onCreate={async (input, form) => {
        // A refused company may have been created all the same. The person must not be asked about their own.
        const isSentAgain = refused && isSameParty(nameOf(refused.form), input.name);
        if (getToken && !isSentAgain && !(await confirmCompany(input, getToken))) return;
        // The person may have closed the dialog meanwhile.
        if (w.getState().newCompany?.id !== id) return;
        close(w, form);
        void createCompany(w, input, form, refused?.attempt);
      }}
    />
  );
}

/** Shows the link for a new vendor's login until the person closes it: nothing brings the link back. */
export function VendorLogin() {
  const w = useHandle();
  const login = useWorkspace((state) => state.vendorLogin);
  if (!login) return null;
  const close = () => w.setState({ vendorLogin: null, slackLinkOffer: login.next });
  return (
    <Dialog
      onClose={close}
      isFirm
      title="Send the login link"
      detail={`The invitation email to ${login.email} did not send. Send them this link to choose a password; it works once and expires in 7 days.`}
      footer={<PrimaryButton onClick={close}>Done</PrimaryButton>}
    >
      <LinkToPassOn link={linkOnThisOrigin(login.setupLink, '/invite/')} />
    </Dialog>
  );
}
