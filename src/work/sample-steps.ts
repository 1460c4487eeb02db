import { submitPurchaseRequest } from '../state/approval-updates';
import type { PlatformData } from '../state/data';
import { makeId } from '../state/ids';
import {
  addWorkActivity,
  appendAudit,
  currentUserName,
  dropAttention,
  JUST_NOW,
  pushNotification,
  updateWork,
} from '../state/updates';
import type { PlatformWork } from '../state/work';
import { acceptedFields, chosenOption } from './work-action';

// What happens to a work of the sample workspace, where no server does it.

export function addSampleComment(data: PlatformData, workId: string, body: string): PlatformData {
  const author = currentUserName(data);
  const mentions = [...body.matchAll(/@([A-Za-z]+(?:\s+[A-Za-z]+)?)/g)].map(([, name = '']) => name);
  const comment = { id: makeId('cmt'), workId, author, at: JUST_NOW, body, mentions };
  let next = updateWork(data, workId, (work) => ({ ...work, comments: [comment, ...work.comments] }));
  next = addWorkActivity(next, workId, {
    actor: author,
    label: 'Comment added',
    detail: body.slice(0, 120),
    visibility: 'internal',
    kind: 'comment',
  });
  const notice = { kind: 'mention', title: `${author} mentioned you`, body: body.slice(0, 140), workId } as const;
  return mentions.reduce((all) => pushNotification(all, notice), next);
}

export function acceptSampleOffer(data: PlatformData, work: PlatformWork): PlatformData {
  const { id: workId, name: workName, companyId, companyName } = work;
  const option = chosenOption(work);
  let next = updateWork(data, workId, (current) => ({ ...current, ...acceptedFields(current, makeId('agr')) }));
  next = addWorkActivity(next, workId, {
    actor: companyName,
    label: 'Customer approved offer',
    detail: option && `Selected ${option.label}`,
    visibility: 'customer',
    kind: 'offer_approved',
  });
  next = dropAttention(next, (item) => item.workId === workId && item.event.toLowerCase().includes('option'));
  next = {
    ...next,
    attention: [
      {
        id: makeId('att'),
        workId,
        companyId,
        workName,
        companyName,
        filter: ['my-todo', 'all'],
        event: 'Customer approved the offer.',
        aiExplanation: 'Agreement is ready. Create purchasing or upload the customer PO.',
        recommendedAction: 'Create Purchase Request',
        primaryAction: 'Create Purchase Request',
        secondaryAction: 'Upload PO',
        severity: 'info',
      },
      ...next.attention,
    ],
  };
  const body = `${companyName} approved ${workName}`;
  next = pushNotification(next, { kind: 'quote_approved', title: 'Quote approved', body, workId });
  return appendAudit(next, {
    action: 'Offer approved by customer',
    objectType: 'offer',
    objectLabel: workName,
    after: 'approved',
    source: 'portal',
  });
}

const SAMPLE_SUPPLIER_ID = 'co-promo';

export const requestSampleMaterials = (data: PlatformData, work: PlatformWork) =>
  submitPurchaseRequest(data, {
    requester: currentUserName(data),
    supplierId: SAMPLE_SUPPLIER_ID,
    supplierName: data.companies.find(({ id }) => id === SAMPLE_SUPPLIER_ID)?.name ?? '',
    description: `Materials for ${work.name}`,
    estimatedCost: Math.round(work.value * 0.55) || 1000,
    reason: 'Created from work next action',
    workId: work.id,
    workName: work.name,
    requiredDate: work.dueDate,
  });
