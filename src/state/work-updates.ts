/*
 * Creates works and records the sharing of offers, returning new workspace data and leaving the
 * old as it was. A new work takes two calls: `createWorkRecord` builds it, and `addWork` puts it
 * in the data. Both kinds of change end in a chain that writes an audit entry and a notice, where
 * each step must take the result of the one before. Passing an older value along would lose the
 * steps in between.
 */
import type { PlatformData } from './data';
import { makeId } from './ids';
import { addWorkActivity, appendAudit, currentUserName, JUST_NOW, pushNotification, updateWork } from './updates';
import { BLANK_REQUEST, type PlatformWork, type WorkStage } from './work';

/** The name of the company or companies that a work is for. */
export const workPartyLabel = ({ companyName, companies = [] }: Pick<PlatformWork, 'companyName' | 'companies'>) =>
  companyName.trim() ||
  companies
    .map(({ name }) => name.trim())
    .filter(Boolean)
    .join(', ') ||
  'Stand-alone';

/**
 * The fields after the `&` may be left out, and `createWorkRecord` then fills in for them.
 */
type NewWork = Pick<
  PlatformWork,
  'name' | 'companyId' | 'companyName' | 'companies' | 'type' | 'owner' | 'ownerUserId' | 'skippedStages'
> & { stage?: WorkStage; value?: number; dueDate?: string; description?: string; collaborators?: string[] };

/**
 * Used for both the first activity and the audit entry, so that the two agree.
 */
const createdLabel = (stage: WorkStage) => (stage === 'offer' ? 'Quote created' : 'Created');
/**
 * A stage that is missing here starts with "Review next step".
 */
const FIRST_STEPS: Partial<Record<WorkStage, string>> = {
  request: 'Capture customer requirements',
  offer: 'Build offer options',
};

/** Builds a new work record without adding it to the workspace's data. */
export function createWorkRecord(fields: NewWork): PlatformWork {
  // Takes out the fields that need a default or belong elsewhere in the record, so that `named`
  // does not carry `description` or `collaborators` into it.
  const { stage = 'request', value = 0, dueDate, description = '', collaborators = [], ...named } = fields;
  // Made first, because the offer and the first activity both refer to it.
  const id = makeId('w');
  // Costs start at 0, so a value of 500 gives a revenue and an expected profit of 500. An empty
  // due date becomes "—" just as a missing one does.
  return {
    ...named,
    id,
    stage,
    value,
    dueDate: dueDate || '—',
    nextAction: FIRST_STEPS[stage] ?? 'Review next step',
    attention: 'clear',
    request: { ...BLANK_REQUEST, summary: description, customerNotes: description },
    offer: { id: makeId('off'), workId: id, status: 'draft', options: [] },
    agreements: [],
    fulfillmentSteps: [],
    purchases: [],
    financials: { revenue: value, supplierCost: 0, otherCosts: 0, expectedProfit: value, marginPct: 0 },
    activity: [
      {
        id: makeId('act'),
        workId: id,
        at: JUST_NOW,
        actor: fields.owner,
        label: createdLabel(stage),
        detail: collaborators.length ? `Collaborators: ${collaborators.join(', ')}` : undefined,
        visibility: 'internal',
        kind: 'created',
      },
    ],
    comments: [],
    documents: [],
  };
}

/**
 * Does not look for the work's id in the data, so adding the same record twice would list it twice
 * and count it twice at its companies.
 */
export function addWork(data: PlatformData, work: PlatformWork): PlatformData {
  const isQuote = work.stage === 'offer';
  const party = workPartyLabel(work);
  // A set, because the main company can also be in `companies`. It then counts once, so 2 open
  // works become 3 and not 4. An id that matches no company has no effect.
  const companyIds = new Set([work.companyId, ...(work.companies ?? []).map(({ id }) => id)]);
  const added: PlatformData = {
    ...data,
    works: [work, ...data.works],
    companies: data.companies.map((company) =>
      companyIds.has(company.id) ? { ...company, openWork: company.openWork + 1, lastActivity: JUST_NOW } : company,
    ),
    attention: [
      {
        id: makeId('att'),
        filter: ['my-todo', 'all'],
        workId: work.id,
        companyId: work.companyId,
        workName: work.name,
        companyName: work.companyName,
        event: 'New work created — recommended next action ready.',
        aiExplanation: `Start with: ${work.nextAction}`,
        recommendedAction: work.nextAction,
        primaryAction: work.nextAction,
        secondaryAction: 'Open work',
        severity: 'info',
      },
      ...data.attention,
    ],
  };
  const audited = appendAudit(added, {
    action: createdLabel(work.stage),
    objectType: isQuote ? 'offer' : 'work',
    objectLabel: work.name,
    source: 'user',
  });
  return pushNotification(audited, {
    kind: 'assigned',
    title: isQuote ? `Quote: ${work.name}` : `Assigned: ${work.name}`,
    body: isQuote ? `${work.owner} · ${party}` : `${work.owner} owns this · ${party}`,
    workId: work.id,
    companyId: work.companyId,
  });
}

/**
 * Marks the offer as shared whatever its status was. Nothing is sent from here, and the recipient
 * appears only in the activity's text.
 */
export function shareOffer(data: PlatformData, workId: string, recipient?: string): PlatformData {
  const work = data.works.find(({ id }) => id === workId);
  // Returns the same object, so an unknown id leaves no audit entry or notice behind.
  if (!work) return data;
  let next = updateWork(data, workId, (current) => ({
    ...current,
    offer: { ...current.offer, status: 'shared' },
    nextAction: 'Wait for customer response',
    attention: 'ai',
  }));
  // Marked as visible to the customer, unlike the internal activity that a new work starts with.
  next = addWorkActivity(next, workId, {
    actor: currentUserName(data),
    label: 'Offer shared with customer',
    detail: recipient ? `Sent to ${recipient}` : 'Sent via portal / email',
    visibility: 'customer',
    kind: 'offer_shared',
  });
  next = appendAudit(next, {
    action: 'Offer shared',
    objectType: 'offer',
    objectLabel: work.name,
    after: 'shared',
    source: 'user',
  });
  return pushNotification(next, {
    kind: 'customer_reply',
    title: 'Offer sent',
    body: `${work.name} shared with ${workPartyLabel(work)}`,
    workId,
  });
}
