import { type ApiCompany, toPlatformCompany } from '../../companies/company-list';
import type { CompanyForm } from '../../company-screens/create/company-form';
import type { NewCompanyInput } from '../../company-screens/create/company-input';
import { addSampleCompany } from '../../company-screens/create/sample-company';
import { postCompany, setUpCompany } from '../../company-screens/create/server-company';
import type { SlackSubject } from '../../connections/slack/link-api';
import { describeApiError } from '../../lib/requests/api-error';
import { duringPress } from '../../lib/requests/presses';
import { liveId } from '../../state/ids';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { type NewCompanyRequest, openNewCompany } from '../overlays/open-new-company';
import { go } from '../place/go';
import { watchMovingOn } from '../place/moved-on';
import { openWork } from '../place/steps';
import type { Server, Workspace } from '../state';
import { putCompanyFirst } from './companies';
import { takeWork } from './works';

const openCreated = (w: Workspace, companyId: string, workId?: string) =>
  go(w, { openCompanyId: companyId, companyTab: 'overview' }, workId ? openWork(workId) : {});

/** Opens the dialog again with a refused form. If the person has begun another company, it waits for that dialog. */
function reopen(w: Workspace, refused: NonNullable<NewCompanyRequest['refused']>) {
  const open = () => openNewCompany(w, { refused });
  if (!w.getState().newCompany) return open();
  showNotice(w, refused.why, 'error');
  const stop = w.subscribe(() => {
    if (w.getState().newCompany) return;
    stop();
    open();
  });
}

async function createLiveCompany(
  w: Workspace,
  { me, getToken }: Server,
  input: NewCompanyInput,
  refuse: (why: string) => void,
) {
  const hasMovedOn = watchMovingOn(w);
  let company: ApiCompany;
  try {
    company = await postCompany(input, getToken);
  } catch (failure) {
    return refuse(describeApiError(failure));
  }
  putCompanyFirst(w, toPlatformCompany(company));

  const setup = { company, input, viewerId: me.user.id, getToken };
  const { work, isBilling, setupLink, notice, tone } = await setUpCompany(setup, () => reload(w, 'directory'));
  if (work) takeWork(w, work);
  reload(w, 'directory');
  if (isBilling) reload(w, 'invoices');
  if (input.inviteLogin) reload(w, 'members');
  showNotice(w, notice, tone);
  const isStillHere = !hasMovedOn();
  const slackOffer: SlackSubject | null = isStillHere ? { subjectType: 'company', subjectId: company.id } : null;
  if (isStillHere) openCreated(w, liveId(company.id), work?.id);
  // The login link shows in any case, because the server gives it only once. The offer follows it.
  if (setupLink) w.setState({ vendorLogin: { email: input.contact?.email ?? '', setupLink, next: slackOffer } });
  else if (slackOffer) w.setState({ slackLinkOffer: slackOffer });
}

/** Creates a company with its contacts, contract, project and plan, reports in one notice, and opens the result. */
export async function createCompany(w: Workspace, input: NewCompanyInput, form: CompanyForm, attempt: object = {}) {
  const { server, data: before } = w.getState();
  if (server) {
    const refuse = (why: string) => reopen(w, { form, why, attempt });
    return duringPress(attempt, () => createLiveCompany(w, server, input, refuse));
  }
  const { data, notice, companyId, workId } = addSampleCompany(before, input);
  w.setState({ data });
  showNotice(w, notice);
  openCreated(w, companyId, workId);
}
