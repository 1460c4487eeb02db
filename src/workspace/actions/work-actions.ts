import { requestOfferApproval } from '../../state/approval-updates';
import type { PlatformData } from '../../state/data';
import { updateWork } from '../../state/updates';
import type { PlatformWork } from '../../state/work';
import { shareOffer } from '../../state/work-updates';
import { acceptSampleOffer, requestSampleMaterials } from '../../work/sample-steps';
import { acceptedFields, type WorkAction } from '../../work/work-action';
import type { WorkBody } from '../../work/work-api';
import { openWorkShown } from '../lists/shown';
import { showNotice } from '../notice';
import { go } from '../place/go';
import { openMoneyTab } from '../place/steps';
import type { Workspace } from '../state';
import { changeSample, succeeds, tokenFor } from './requests';
import { checkWorkRole, createInvoiceForWork, sendWorkChanges } from './works';

/** What an action does: `body` is sent for a work on the server, and `sample` changes a sample work. */
type Effect = { notice?: string; body?: WorkBody; sample?: (data: PlatformData) => PlatformData };

const askApproval = ({ id, offer }: PlatformWork, notice: string): Effect => ({
  notice,
  body: {
    offer: { ...offer, status: 'pending_approval' },
    next_action: 'Waiting on offer approval',
    attention: 'attention',
  },
  sample: (data) => requestOfferApproval(data, id),
});

const share = ({ id, offer }: PlatformWork, recipient?: string): Effect => ({
  notice: 'Offer shared with customer',
  body: { offer: { ...offer, status: 'shared' }, next_action: 'Wait for customer response', attention: 'ai' },
  sample: (data) => shareOffer(data, id, recipient),
});

const purchase = (work: PlatformWork): Effect => ({
  notice: 'Purchase request submitted',
  sample: (data) => requestSampleMaterials(data, work),
});

function accept(work: PlatformWork): Effect {
  const { nextAction, ...fields } = acceptedFields(work, `agr-${Date.now()}`);
  return {
    notice: 'Quote accepted — moved to Sales orders',
    body: { ...fields, next_action: nextAction },
    sample: (data) => acceptSampleOffer(data, work),
  };
}

function select(work: PlatformWork, selectedOptionId: string): Effect {
  const offer = { ...work.offer, selectedOptionId };
  return { body: { offer }, sample: (data) => updateWork(data, work.id, (current) => ({ ...current, offer })) };
}

function nextStep(work: PlatformWork): Effect {
  const next = work.nextAction.toLowerCase();
  if (/share|customer/.test(next)) return share(work);
  if (next.includes('approval')) return askApproval(work, 'Approval requested');
  if (/purchase|po/.test(next)) return purchase(work);
  return next.includes('reminder') ? {} : { notice: `Started: ${work.nextAction}` };
}

function effectOf(action: WorkAction, work: PlatformWork, { contacts }: PlatformData): Effect {
  switch (action.type) {
    case 'select_option':
      return select(work, action.optionId);
    case 'request_approval':
      return askApproval(work, 'Offer sent for internal approval');
    case 'share_offer':
      return share(work, contacts.find(({ companyId }) => companyId === work.companyId)?.name);
    case 'customer_approve':
      return accept(work);
    case 'create_purchase_request':
      return purchase(work);
    default:
      return nextStep(work);
  }
}

/** Runs an action on the open work. Its notice shows once the server has agreed. */
export async function runWorkAction(w: Workspace, action: WorkAction) {
  const state = w.getState();
  const work = openWorkShown(state);
  if (!work || !checkWorkRole(w, work)) return;
  const next = action.type === 'next_action' ? work.nextAction.toLowerCase() : '';
  if (action.type === 'generate_invoice' || next.includes('invoice')) return createInvoiceForWork(w, work.id);
  const invoice = state.data.invoices.find(({ workId, status }) => workId === work.id && status !== 'Needs Invoice');
  if (invoice && next.includes('reminder')) {
    go(w, openMoneyTab('receivables'));
    return w.setState({ invoicePanel: { mode: 'remind', invoiceId: invoice.id } });
  }

  const { notice, body, sample } = effectOf(action, work, state.data);
  const getToken = tokenFor(w, work.id);
  if (getToken) {
    // The server has no request for a step that only changes the sample.
    if (sample && !body) return;
    if (body && !(await succeeds(w, sendWorkChanges(w, work.id, body, getToken)))) return;
  } else if (sample) {
    changeSample(w, sample);
  }
  if (notice) showNotice(w, notice);
}
