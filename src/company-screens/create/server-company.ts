import { createCompany, createContact, patchCompany, putCompanyAccess } from '../../companies/company-api';
import { type ApiCompany, companyTypeOf } from '../../companies/company-list';
import { isVendor } from '../../companies/company-rules';
import { inviteVendorToTeam, saveVendorBillSchedule, type VendorInviteResult } from '../../companies/vendor-api';
import { applyContractAddress } from '../../contracts/contract-api';
import { uploadFile } from '../../files/file-api';
import { answerOrReason } from '../../lib/requests/answer-or-reason';
import type { TokenGetter } from '../../lib/requests/api';
import { addressToApi } from '../../records/address/address-fields';
import { stillPublic } from '../../records/sharing/still-public';
import { grantsToSave } from '../../state/sharing';
import type { PlatformWork } from '../../state/work';
import { createWorkRecord } from '../../state/work-updates';
import { activateBillingSchedule } from '../../work/billing/billing-api';
import { createWork, putWorkAccess } from '../../work/work-api';
import { toPlatformWork } from '../../work/work-list';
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

const failureOf = async (step: Promise<unknown>) => (await answerOrReason(step)).error;

/** Resolves to one sentence for each contact that was refused. */
async function saveContacts({ company, input: { contact, others }, getToken }: Setup) {
  const contacts = [
    ...(contact ? [{ ...contact, roles: ['Billing'] }] : []),
    ...others.map((other) => ({ ...other, roles: ['Primary'] })),
  ];
  const refused: string[] = [];
  const batch = {};
  for (const { jobTitle, email = '', ...fields } of contacts) {
    const body = { ...fields, email, job_title: jobTitle };
    const why = await failureOf(createContact(company.id, body, getToken, batch));
    if (why) refused.push(`The contact ${fields.name} was not saved: ${why}. Add it on the company's page.`);
  }
  return refused;
}

function inviteNote({ already_member, setup_link, email_sent, reason }: VendorInviteResult) {
  if (already_member) return 'They were already on the team — their role was left as is.';
  if (setup_link) return 'Login invite created, but the email did not send.';
  if (email_sent) return 'Login invitation emailed.';
  return ['They were added to the team.', reason].filter(Boolean).join(' ');
}

/** Sets up a vendor's monthly reminder and login. Resolves to what the notice says about them. */
async function setUpVendor({ company: { id, type }, input, getToken }: Setup) {
  const notes: string[] = [];
  if (!isVendor({ type: companyTypeOf(type) })) return { notes };
  const { monthlyBillDay, inviteLogin, inviteRoleId, contact } = input;
  if (monthlyBillDay) {
    const why = await failureOf(saveVendorBillSchedule(id, { active: true, day_of_month: monthlyBillDay }, getToken));
    if (why) notes.push(`The monthly bill reminder was not saved: ${why}.`);
  }
  if (!inviteLogin || !contact?.email) return { notes };
  const { answer, error } = await answerOrReason(inviteVendorToTeam(id, getToken, { roleId: inviteRoleId }));
  notes.push(answer ? inviteNote(answer) : `Login invite failed: ${error}.`);
  return { notes, setupLink: answer?.setup_link ?? undefined };
}

/** Saves the owner and who can see the company. A refused owner must not leave a private company open to everybody. */
async function saveOwnerAndAccess({ company, input, viewerId, getToken }: Setup) {
  const { visibility, access = [] } = input;
  const ownerId = Number(input.ownerUserId);
  const isOthers = ownerId > 0 && ownerId !== viewerId;
  return {
    ownerError: isOthers && (await failureOf(patchCompany(company.id, { owner_user_id: ownerId }, getToken))),
    accessError:
      visibility === 'private' && (await failureOf(putCompanyAccess(company.id, { visibility, access }, getToken))),
  };
}

function postWork({ company, input, getToken }: Setup, { payment, ...agreement }: Agreement) {
  const { name, type, stage, value, request, financials } = createWorkRecord({
    ...agreement,
    type: 'project',
    stage: 'agreement',
    companyId: '',
    companyName: '',
    owner: '',
  });
  return createWork(
    {
      name,
      type,
      stage,
      value,
      request,
      financials,
      payment,
      company_id: company.id,
      owner_user_id: input.projectManagerUserId,
      offer: { id: `off-${Date.now()}`, workId: '', status: 'approved', options: [] },
    },
    getToken,
  );
}

type ProjectOutcome = {
  work?: PlatformWork;
  workError?: string;
  accessError?: string;
  uploadError?: string;
  billingError?: string;
};

async function setUpProject(setup: Setup, agreement: Agreement): Promise<ProjectOutcome> {
  const { input, getToken } = setup;
  const { visibility, projectManagerUserId } = input;
  const { answer: created, error: workError } = await answerOrReason(postWork(setup, agreement));
  if (!created) return { workError };
  // The project holds the contract and its fees, so whoever may not see the client must not see the project either.
  const access = grantsToSave([String(projectManagerUserId ?? '')], input.access ?? [], []);
  const { answer: shared, error: accessError } =
    visibility === 'private' ? await answerOrReason(putWorkAccess(created.id, { visibility, access }, getToken)) : {};
  const file = accessError ? undefined : input.contract?.file;
  const target = { purpose: 'work_contract', subjectType: 'work', subjectId: created.id } as const;
  const manager = { project_manager_user_id: projectManagerUserId ?? null };
  return {
    work: { ...toPlatformWork(created), ...shared },
    accessError,
    uploadError: file && (await failureOf(uploadFile(file, target, getToken))),
    billingError: agreement.payment && (await failureOf(activateBillingSchedule(created.id, getToken, manager))),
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
  const vendor = await setUpVendor(setup);
  const { ownerError, accessError } = await saveOwnerAndAccess(setup);
  onPeopleSaved();

  const file = input.contract?.file;
  const files = file ? [file] : [];
  const target = { purpose: 'contract', subjectType: 'company', subjectId: company.id } as const;
  const fileError = file && !accessError && (await failureOf(uploadFile(file, target, getToken)));
  const agreement = agreementOf(input);
  const project = agreement ? await setUpProject(setup, agreement) : {};
  if (file) await applyContractAddress(company.id, file, getToken);

  const { work, workError, uploadError, billingError } = project;
  const hasPlan = agreement?.payment !== undefined;
  const headline = headlineOf(company.name, hasPlan, project);
  const open = [
    accessError && stillPublic(company.name, accessError, files),
    project.accessError && stillPublic('Its project', project.accessError, files),
  ].filter(Boolean);
  const remedy = `Choose who can see ${open.length > 1 ? 'them' : 'it'} in Manage access`;
  const notes = [
    fileError && "Upload it from the company's Documents tab.",
    ...open.map((clause) => `${clause}.`),
    open.length > 0 && `${remedy}${file ? ', then upload the file' : ''}.`,
    ...refusedContacts,
    workError && `The project was refused: ${workError}.`,
    uploadError && !fileError && `The contract was not attached to the project: ${uploadError}.`,
    billingError &&
      `Billing schedule not activated yet: ${billingError}. Open the work Money tab to set dates/PM and confirm.`,
    ownerError && `Its owner was not saved: ${ownerError}. Set it in Manage access.`,
    ...vendor.notes,
  ].filter(Boolean);
  const outcome = fileError ? `${headline}, but the contract file could not be stored: ${fileError}` : headline;
  return {
    work,
    isBilling: Boolean(hasPlan && work && !billingError),
    setupLink: vendor.setupLink,
    notice: notes.length > 0 ? `${outcome}. ${notes.join(' ')}` : outcome,
    tone: open.length > 0 ? ('error' as const) : undefined,
  };
}
