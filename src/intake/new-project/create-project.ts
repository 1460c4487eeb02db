import { createCompany, putCompanyAccess } from '../../companies/company-api';
import type { SlackSubject } from '../../connections/slack/link-api';
import { applyContractAddress } from '../../contracts/contract-api';
import { uploadFile } from '../../files/file-api';
import { localToday } from '../../lib/formats/now';
import { answerOrReason } from '../../lib/requests/answer-or-reason';
import type { TokenGetter } from '../../lib/requests/api';
import { stillPublic } from '../../records/sharing/still-public';
import type { PlatformCompany } from '../../state/company';
import type { PlatformData } from '../../state/data';
import { fullDayLabel } from '../../state/day-labels';
import { isLiveId, liveNumber } from '../../state/ids';
import type { AccessGrant } from '../../state/sharing';
import { addCompany } from '../../state/updates';
import type { PlatformWork, WorkAgreement } from '../../state/work';
import { addWork, createWorkRecord } from '../../state/work-updates';
import { memberNumber } from '../../work/members';
import { oneTimeFeeTotal, planWithSharedBillWhen } from '../../work/plan/payment-plan';
import { createWork, getWork, putWorkAccess, type WorkCreateBody } from '../../work/work-api';
import { toPlatformWork } from '../../work/work-list';
import { skippedStagesForStatus, stageForStatus } from '../../work/work-status';
import { NEW_CLIENT, type ProjectForm } from './project-form';

/** A form that has passed its checks, with what the dialog knows beside it. */
export type NewProject = ProjectForm & {
  ownerName: string;
  askForApproval: boolean;
  /** The ticked companies other than the primary client. */
  linked: Pick<PlatformCompany, 'id' | 'name' | 'type'>[];
  /** Who may open the project. Undefined for a public one. */
  access: AccessGrant[] | undefined;
};

const today = () => fullDayLabel(localToday());

function agreementsOf({ contractName: name, status }: NewProject, id: string): WorkAgreement[] {
  if (!name) return [];
  const isSigned = ['Accepted', 'In progress', 'Completed'].includes(status);
  return [{ id, type: 'Contract', name, status: isSigned ? 'Signed' : 'Requested', date: today(), source: 'Upload' }];
}

/** The project as a record of this device, without its companies and files. */
function recordOf(project: NewProject): PlatformWork {
  const { status, access } = project;
  const { stage, offer } = stageForStatus(status);
  const payment = planWithSharedBillWhen(project.plan);
  const work = createWorkRecord({
    name: project.title.trim(),
    companyId: '',
    companyName: '',
    type: 'engagement',
    owner: project.ownerName,
    ownerUserId: project.ownerId,
    value: oneTimeFeeTotal(payment) || project.amount || 0,
    dueDate: project.end,
    description: project.description.trim(),
    stage,
    skippedStages: skippedStagesForStatus(status),
    collaborators: access?.map(({ name }) => name),
  });
  return {
    ...work,
    offer: { ...work.offer, status: offer },
    visibility: project.visibility,
    access,
    payment,
    askForApproval: project.askForApproval,
    startDate: project.start || undefined,
  };
}

function projectBody(project: NewProject, clientId: number | undefined, now: number): WorkCreateBody {
  const { name, type, value, stage, request, financials, payment, ...work } = recordOf(project);
  const linkedIds = project.linked.filter(({ id }) => isLiveId(id)).map(({ id }) => liveNumber(id));
  return {
    name,
    type,
    value,
    stage,
    request,
    financials,
    payment,
    company_ids: [...new Set(clientId === undefined ? linkedIds : [clientId, ...linkedIds])],
    owner_user_id: memberNumber(project.ownerId),
    next_action: work.nextAction,
    due_date: project.end || null,
    start_date: project.start || null,
    skipped_stages: work.skippedStages,
    offer: { ...work.offer, id: `off-${now}`, workId: '' },
    agreements: agreementsOf(project, `agr-${now}`),
    ask_for_approval: project.askForApproval,
  };
}

/** What the attempts of one dialog share, so that a retry creates neither a second client nor a second work. */
export type Attempts = {
  /** The time in the ids of the offer and the agreement. With a new one, a retry would count as a different write. */
  startedAt?: number;
  /** A client that was created on the server, and that the workspace has not been told of. */
  client?: { name: string; id: number };
};

async function clientIdOf(
  { choice, newClientName, newClientTerms }: NewProject,
  attempts: Attempts,
  getToken: TokenGetter,
) {
  if (choice !== NEW_CLIENT) return isLiveId(choice) ? liveNumber(choice) : undefined;
  const name = newClientName.trim();
  if (attempts.client?.name !== name) {
    const { id } = await createCompany({ name, type: 'customer', ...newClientTerms }, getToken);
    attempts.client = { name, id };
  }
  return attempts.client.id;
}

/**
 * Creates the project on the server. Rejects when its client or the work itself could not be created. What fails
 * beside those two is told in `problems`. `slackSubject` is what could get a Slack channel of its own.
 */
export async function createProjectLive(
  project: NewProject,
  attempts: Attempts,
  getToken: TokenGetter,
  onCompaniesChanged: () => void,
): Promise<{ work: PlatformWork; problems?: string; slackSubject?: SlackSubject }> {
  const { contractFile, access } = project;
  const sharing = access && ({ visibility: 'private', access } as const);
  const problems: string[] = [];

  const clientId = await clientIdOf(project, attempts, getToken);
  const newClient = project.choice === NEW_CLIENT ? attempts.client : undefined;
  if (sharing && newClient) {
    const { error } = await answerOrReason(putCompanyAccess(newClient.id, sharing, getToken));
    if (error) problems.push(stillPublic('its new client', error));
  }
  attempts.startedAt ??= Date.now();
  const created = await createWork(projectBody(project, clientId, attempts.startedAt), getToken);
  const { answer: shared, error: whyPublic } = sharing
    ? await answerOrReason(putWorkAccess(created.id, sharing, getToken))
    : {};
  let work = { ...toPlatformWork(created), ...(shared && { visibility: shared.visibility, access: shared.access }) };

  const chosen = contractFile ? [contractFile, ...project.documents] : project.documents;
  const files = whyPublic ? [] : chosen;
  const uploads = Promise.all(
    files.map((file) => {
      const purpose = file === contractFile ? 'work_contract' : 'work_attachment';
      return answerOrReason(uploadFile(file, { purpose, subjectType: 'work', subjectId: created.id }, getToken));
    }),
  );
  if (contractFile && clientId && (await applyContractAddress(clientId, contractFile, getToken))) onCompaniesChanged();
  for (const [at, { error }] of (await uploads).entries()) {
    if (error) problems.push(`${files[at]?.name} was not uploaded (${error})`);
  }
  if (files.length > 0) work = await getWork(created.id, getToken).then(toPlatformWork, () => work);
  if (whyPublic) {
    const upload = chosen.length > 0 && `, then upload the ${chosen.length > 1 ? 'files' : 'file'}`;
    const clause = stillPublic('the project', whyPublic, chosen);
    problems.push(`${clause}. Choose who can see it in Manage access${upload || ''}.`);
  }

  if (attempts.client) onCompaniesChanged();
  attempts.client = undefined;
  return {
    work,
    problems: problems.join('; ') || undefined,
    slackSubject: slackSubjectOf(project, created.id, clientId),
  };
}

/** A project for an existing client has no subject, because it is a thread in that client's channel. */
function slackSubjectOf({ choice }: NewProject, workId: number, clientId?: number): SlackSubject | undefined {
  if (!clientId) return { subjectType: 'work', subjectId: workId };
  return choice === NEW_CLIENT ? { subjectType: 'company', subjectId: clientId } : undefined;
}

/** Creates the project in the sample workspace. No file leaves the device: only the names are kept. */
export function createProjectLocally(data: PlatformData, project: NewProject) {
  const { choice, clients, ownerName: owner, ownerId: ownerUserId, visibility, access, contractName } = project;
  const added =
    choice === NEW_CLIENT
      ? addCompany(data, {
          name: project.newClientName.trim(),
          type: 'customer',
          owner,
          ownerUserId,
          visibility,
          access,
        })
      : undefined;
  const client = added?.company ?? clients.find(({ id }) => id === choice);
  const companyId = client?.id ?? '';
  const record = recordOf(project);
  const papers = [
    ...(contractName ? [{ name: contractName, type: 'Contract' }] : []),
    ...project.documents.map(({ name }) => ({ name, type: 'Attachment' })),
  ];
  const work: PlatformWork = {
    ...record,
    companyId,
    companyName: client?.name ?? '',
    companies: client
      ? [{ id: companyId, name: client.name || 'Client', type: 'customer' }, ...project.linked]
      : project.linked,
    agreements: agreementsOf(project, `${record.id}-agr`),
    documents: papers.map((paper, at) => ({
      ...paper,
      id: `${record.id}-doc-${at}`,
      workId: record.id,
      companyId,
      date: today(),
      sharedWith: ['internal'],
    })),
  };
  return { data: addWork(added?.data ?? data, work), workId: work.id };
}
