import { createCompany, createContact, patchCompany, putCompanyAccess } from '../../companies/company-api';
import { type ApiCompany, companyTypeOf } from '../../companies/company-list';
import { isVendor } from '../../companies/company-rules';
import { inviteVendorToTeam, saveVendorBillSchedule, type VendorInviteResult } from '../../companies/vendor-api';
import { applyContractAddress } from '../../contracts/contract-api';
import { uploadFile } from '../../files/file-api';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { addressToApi } from '../../records/address/address-fields';
import { createWorkRecord } from '../../state/work-updates';
import { activateBillingSchedule } from '../../work/billing/billing-api';
import { createWork } from '../../work/work-api';
import type { ApiWork } from '../../work/work-list';
import { type Agreement, agreementOf } from './agreement';
import type { NewCompanyInput } from './company-input';

export const postCompany = (input: NewCompanyInput, getToken: TokenGetter) =>
  createCompany(
    {
      name: input.name,
      type: input.type,
      industry: input.industry,
      website: input.website,
      contact_email: input.contact?.email ?? '',
      payment_terms: input.terms,
      currency: input.currency,
      ...addressToApi('billing', input.billingAddress),
      ...addressToApi('shipping', input.shippingAddress),
    },
    getToken,
  );

/** A company that exists on the server, and what remains to be stored with it. */
type Setup = { company: ApiCompany; input: NewCompanyInput; viewerId: number; getToken: TokenGetter };

/** The reason is put inside a sentence, so it loses its own full stop. */
const reasonOf = (failure: unknown) => describeApiError(failure).replace(/\.$/, '');
/** Resolves to why a step failed, or to undefined when it succeeded. */
const failureOf = (step: Promise<unknown>) => step.then(() => undefined, reasonOf);

/** Resolves to one sentence for each contact that was refused. */
async function saveContacts({ company, input: { contact, copies = [] }, getToken }: Setup) {
  const contacts = [
    ...(contact ? [{ ...contact, roles: ['Billing'] }] : []),
    ...copies.map((copy) => ({ ...copy, roles: ['Primary'] })),
  ];
  const refused: string[] = [];
  for (const { jobTitle, email = '', ...fields } of contacts) {
    const why = await failureOf(createContact(company.id, { ...fields, email, job_title: jobTitle }, getToken));
    if (why) refused.push(`The contact ${fields.name} was not saved: ${why}. Add it on the company's page.`);
  }
  return refused;
}

function inviteNote({ already_member, setup_link, email_sent }: VendorInviteResult) {
  if (already_member) return 'They were already on the team — their role was left as is.';
  if (setup_link) return 'Login invite created, but the email did not send — open the vendor to copy the setup link.';
  return email_sent ? 'Login invitation emailed.' : 'They were added to the team.';
}

/** Sets up a vendor's monthly reminder and login. Resolves to what the notice says about them. */
async function setUpVendor({ company: { id, type }, input, getToken }: Setup) {
  if (!isVendor({ type: companyTypeOf(type) })) return [];
  const { monthlyBillDay, inviteLogin, inviteRoleId, contact } = input;
  const notes: string[] = [];
  if (monthlyBillDay) {
    const why = await failureOf(saveVendorBillSchedule(id, { active: true, day_of_month: monthlyBillDay }, getToken));
    if (why) notes.push(`The monthly bill reminder was not saved: ${why}.`);
  }
  if (inviteLogin && contact?.email) {
    const invited = inviteVendorToTeam(id, getToken, { roleId: inviteRoleId });
    notes.push(await invited.then(inviteNote, (failure) => `Login invite failed: ${reasonOf(failure)}.`));
  }
  return notes;
}

async function saveOwnerAndAccess({ company, input, viewerId, getToken }: Setup) {
  const { ownerUserId, visibility, access = [] } = input;
  const ownerId = Number(ownerUserId);
  if (ownerId && ownerId !== viewerId) await patchCompany(company.id, { owner_user_id: ownerId }, getToken);
  if (visibility === 'private') await putCompanyAccess(company.id, { visibility, access }, getToken);
}

function postWork({ company, input, getToken }: Setup, { payment, ...agreement }: Agreement) {
  const blank = { companyId: '', companyName: '', owner: '', type: 'project', stage: 'agreement' } as const;
  const { name, type, stage, value, request, financials } = createWorkRecord({ ...blank, ...agreement });
  return createWork(
    {
      ...{ name, type, stage, value, request, financials, payment },
      company_id: company.id,
      owner_user_id: input.projectManagerUserId,
      offer: { id: `off-${Date.now()}`, workId: '', status: 'approved', options: [] },
    },
    getToken,
  );
}

type ProjectOutcome = { work?: ApiWork; workError?: string; uploadError?: string; billingError?: string };

async function setUpProject(setup: Setup, agreement: Agreement): Promise<ProjectOutcome> {
  const { input, getToken } = setup;
  const work = await postWork(setup, agreement).catch(reasonOf);
  if (typeof work === 'string') return { workError: work };
  const file = input.contract?.file;
  const target = { purpose: 'work_contract', subjectType: 'work', subjectId: work.id } as const;
  const manager = { project_manager_user_id: input.projectManagerUserId ?? null };
  return {
    work,
    uploadError: file && (await failureOf(uploadFile(file, target, getToken))),
    billingError: agreement.payment && (await failureOf(activateBillingSchedule(work.id, getToken, manager))),
  };
}

function headlineOf(name: string, hasPlan: boolean, { work, billingError }: ProjectOutcome) {
  if (!hasPlan) return `Created ${name}`;
  if (!work) return `Created ${name}, but the work could not be created for the billing plan`;
  return billingError
    ? `Created ${name} and work — open Money on the work to confirm the billing plan`
    : `Created ${name} with a billing plan`;
}

/**
 * Stores everything that belongs to a new company, step by step. It never rejects: a failed step is named in the notice
 * and the others go on, because a person who reads that the company failed creates it a second time.
 */
export async function setUpCompany(setup: Setup, onPeopleSaved: () => void) {
  const { company, input, getToken } = setup;
  const refusedContacts = await saveContacts(setup);
  const vendorNotes = await setUpVendor(setup);
  const accessError = await failureOf(saveOwnerAndAccess(setup));
  onPeopleSaved();

  const file = input.contract?.file;
  const target = { purpose: 'contract', subjectType: 'company', subjectId: company.id } as const;
  const fileError = file && (await failureOf(uploadFile(file, target, getToken)));
  const agreement = agreementOf(input);
  const project = agreement ? await setUpProject(setup, agreement) : {};
  if (file) await applyContractAddress(company.id, file, getToken);

  const { work, workError, uploadError, billingError } = project;
  const hasPlan = agreement?.payment !== undefined;
  const headline = headlineOf(company.name, hasPlan, project);
  const refused = [
    ...refusedContacts,
    workError && `The project was refused: ${workError}.`,
    uploadError && !fileError && `The contract was not attached to the project: ${uploadError}.`,
  ].filter(Boolean);
  const sentences = [
    fileError
      ? `${headline}, but the contract file could not be stored: ${fileError}. Upload it from the company's Documents tab.`
      : headline + (refused.length > 0 ? '.' : ''),
    ...refused,
    billingError &&
      `Billing schedule not activated yet: ${billingError}. Open the work Money tab to set dates/PM and confirm.`,
    accessError && `Its owner and who can see it were not saved: ${accessError}. Set them in Manage access.`,
    ...vendorNotes,
  ];
  return { work, isBilling: Boolean(hasPlan && work && !billingError), notice: sentences.filter(Boolean).join(' ') };
}
