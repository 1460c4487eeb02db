import { type FilledIn, fillIn, takeOut } from '../../lib/filled-in';
import { isSameParty, isSameText, matchParty } from '../../lib/parties';
import type { PaymentPlan } from '../../state/payment-plan';
import type { AccessGrant, Visibility } from '../../state/sharing';
import { amountOrDatesProblem, type Choice, planProblem, STAND_ALONE } from '../../work/page/work-form';
import { planWithDates, type WorkDates } from '../../work/plan/billing-day';
import {
  emptyPaymentPlan,
  hasPaymentSchedule,
  oneTimeFeeTotal,
  paymentPlanFromLegacy,
} from '../../work/plan/payment-plan';
import { type ApiPaymentPlan, planFromApi } from '../../work/work-list';
import { WORK_START_STATUSES, type WorkStatus } from '../../work/work-status';

export const NEW_CLIENT = '__new__';

/** The fields of the new-project dialog. */
export type ProjectForm = {
  /** The clients on offer. They are part of the form, so that a slow reading is matched against the latest list. */
  clients: Choice[];
  mayAddClient: boolean;
  /** A client's id, `STAND_ALONE`, `NEW_CLIENT`, or empty while nothing is chosen. */
  choice: string;
  newClientName: string;
  /** What the contract says of a new client's invoices. */
  newClientTerms: { payment_terms?: string; currency?: string };
  linkedIds: string[];
  title: string;
  description: string;
  /** Undefined for an empty field, and NaN for a text that is not a number. */
  amount: number | undefined;
  ownerId: string;
  start: string;
  end: string;
  status: WorkStatus;
  plan: PaymentPlan;
  /** A plan from a contract's billing terms is not replaced by the coarser one of a later reading. */
  isPlanFromContract: boolean;
  visibility: Visibility;
  grants: AccessGrant[];
  contractName: string;
  contractFile: File | null;
  documents: File[];
  summary: string[];
  /** What the readings have set. Another contract, or a reading that names another company, takes it out again. */
  filledIn: FilledIn<ProjectForm>;
  /** The fields that the person has changed since the last reading was asked for. A late answer leaves them alone. */
  typed: ReadonlySet<string>;
};

const NOTHING_READ = { filledIn: { values: {}, before: {} }, typed: new Set<string>() };

const has = (clients: Choice[], id?: string | null) => clients.some((client) => client.id === id);
const fallbackChoice = (clients: Choice[], defaultId?: string | null) =>
  defaultId && has(clients, defaultId) ? defaultId : '';

export const blankProject = (
  clients: Choice[],
  defaultId: string | null | undefined,
  viewer: AccessGrant,
): ProjectForm => ({
  clients,
  mayAddClient: true,
  choice: fallbackChoice(clients, defaultId),
  newClientName: '',
  newClientTerms: {},
  linkedIds: [],
  title: '',
  description: '',
  amount: undefined,
  ownerId: viewer.userId,
  start: '',
  end: '',
  status: 'Agreements',
  plan: emptyPaymentPlan(),
  isPlanFromContract: false,
  visibility: 'public',
  grants: viewer.userId ? [viewer] : [],
  contractName: '',
  contractFile: null,
  documents: [],
  summary: [],
  ...NOTHING_READ,
});

/** The form after a new list of clients has arrived. */
export function reconcileClientChoice(form: ProjectForm, clients: Choice[], defaultId?: string | null): ProjectForm {
  const { choice, newClientName } = form;
  // Whoever was offered "Osterby Books" and types "Osterby Books Ltd" means another client.
  const possible = clients.filter(({ id, name }) => !has(form.clients, id) || isSameText(name, newClientName));
  const { match: named } = matchParty(possible, newClientName);
  // A name that is merely similar may still be on its way to another one.
  if (choice === NEW_CLIENT && named && isSameParty(named.name, newClientName)) {
    return { ...form, clients, choice: named.id, newClientName: '' };
  }
  const fallback = fallbackChoice(clients, defaultId);
  if (form.clients.length === 0 && choice === NEW_CLIENT && !newClientName.trim()) {
    return { ...form, clients, choice: fallback, newClientName: '' };
  }
  const stays = ['', STAND_ALONE, NEW_CLIENT].includes(choice) || has(clients, choice);
  return { ...form, clients, choice: stays ? choice : fallback };
}

/** Adds the files whose names are not among the documents yet. */
export function withDocuments(form: ProjectForm, files: File[]): ProjectForm {
  const all = [...form.documents, ...files];
  return { ...form, documents: all.filter((file, at) => all.findIndex(({ name }) => name === file.name) === at) };
}

export const withTyped = (form: ProjectForm, changes: Partial<ProjectForm>): ProjectForm => ({
  ...form,
  ...changes,
  typed: new Set([...form.typed, ...Object.keys(changes)]),
});

/** A press on "Fees" types no plan: it must not keep the payments of a contract out. */
const isTyped = ({ typed, plan }: ProjectForm, field: string) =>
  typed.has(field) && (field !== 'plan' || plan.items.length > 0);

function withReading(form: ProjectForm, found: Partial<ProjectForm>): ProjectForm {
  const values = Object.fromEntries(Object.entries(found).filter(([field]) => !isTyped(form, field)));
  const { form: filled, filledIn } = fillIn<ProjectForm>(form, values, form.filledIn);
  return { ...filled, filledIn };
}

/** The form without its contract, and without what the readings have set. */
export const withoutReadings = (form: ProjectForm): ProjectForm => ({
  ...takeOut(form, form.filledIn),
  ...NOTHING_READ,
  contractFile: null,
});

export const withContract = (form: ProjectForm, file: File): ProjectForm => ({
  ...withoutReadings(form),
  contractName: file.name,
  contractFile: file,
});

export const withoutContractFile = (form: ProjectForm): ProjectForm => ({
  ...form,
  contractName: form.contractName === form.contractFile?.name ? '' : form.contractName,
  contractFile: null,
});

export type BillingTerms = Pick<ProjectForm, 'plan' | 'newClientTerms'>;

export const withBillingTerms = (form: ProjectForm, { plan, newClientTerms }: BillingTerms): ProjectForm =>
  withReading(form, {
    newClientTerms,
    ...(plan.items.length > 0 && { plan, isPlanFromContract: true, amount: oneTimeFeeTotal(plan) || form.amount }),
  });

type Texts<Name extends string> = { [Field in Name]?: string | null };

/** The server's reading of a work document. */
export type WorkExtraction = Texts<
  'title' | 'description' | 'start_date' | 'end_date' | 'suggested_status' | 'company_name'
> & {
  amount?: number | null;
  payment_plan?: ApiPaymentPlan | null;
  summary?: string[] | null;
};

function suggestedPlan(answer: WorkExtraction['payment_plan']) {
  const plan = planFromApi(answer);
  const isUsable = plan?.kind === 'recurring' ? Boolean(plan.frequency) : hasPaymentSchedule(plan);
  return isUsable ? paymentPlanFromLegacy(plan) : undefined;
}

/** Chooses the client that a document names, and says which one it is. A client that the person has corrected stays. */
function readClient(form: ProjectForm, name = ''): { fields?: Partial<ProjectForm>; line?: string } {
  const read = form.filledIn.values;
  const isOwn = (['choice', 'newClientName'] as const).some(
    (field) => form.typed.has(field) || (field in read && read[field] !== form[field]),
  );
  if (!name || isOwn) return {};
  const { match, isAmbiguous } = matchParty(form.clients, name);
  if (match) return { fields: { choice: match.id, newClientName: '' }, line: `Matched client ${match.name}` };
  if (!isAmbiguous && form.mayAddClient) {
    // A mail leaves out the legal form that the contract has named.
    const newClientName = isSameParty(form.newClientName, name) ? form.newClientName : name;
    return { fields: { choice: NEW_CLIENT, newClientName }, line: `New client ${newClientName}` };
  }
  const why = isAmbiguous ? `Several clients match ${name}: choose one` : `${name} is not among your clients`;
  return { fields: { choice: '', newClientName: '' }, line: why };
}

/** Fills the form with what a reading found. What it did not find stays as it is. */
export function withWorkExtraction(form: ProjectForm, found: WorkExtraction): ProjectForm {
  const client = readClient(form, found.company_name?.trim());
  const lines = found.summary ?? [];
  return withReading(form, {
    title: found.title || form.title,
    description: found.description || form.description,
    amount: found.amount || form.amount,
    start: found.start_date || form.start,
    end: found.end_date || form.end,
    status: WORK_START_STATUSES.find((status) => status === found.suggested_status) ?? form.status,
    plan: form.isPlanFromContract ? form.plan : (suggestedPlan(found.payment_plan) ?? form.plan),
    ...client.fields,
    summary: client.line ? [client.line, ...lines.filter((line) => !line.startsWith('Matched client '))] : lines,
  });
}

/** Moves the payments that are billed on one of the project's dates, once the person has changed that date. */
export const withPaymentDays = (form: ProjectForm, before: WorkDates): ProjectForm => ({
  ...form,
  plan: planWithDates(form.plan, before, { workStart: form.start, workEnd: form.end }),
});

/** What is wrong with each part of the form, or null. The first of them refuses the project. */
export const PROBLEMS = {
  newClientName: ({ choice, newClientName }: ProjectForm) =>
    choice === NEW_CLIENT && !newClientName.trim() ? 'Enter a client name.' : null,
  choice: ({ choice, clients }: ProjectForm) =>
    [NEW_CLIENT, STAND_ALONE].includes(choice) || has(clients, choice) ? null : 'Choose a client.',
  title: ({ title }: ProjectForm) => (title.trim() ? null : 'Enter a title.'),
  amountOrDates: amountOrDatesProblem,
  plan: planProblem,
};
export type ProjectPart = keyof typeof PROBLEMS;

/** The first part because of which the project can't be created. */
export const refusedPart = (form: ProjectForm) =>
  (Object.keys(PROBLEMS) as ProjectPart[]).find((part) => PROBLEMS[part](form));
