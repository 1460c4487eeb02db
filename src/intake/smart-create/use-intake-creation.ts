import { useRef, useState } from 'react';
import { termsOfNewClient } from '../../companies/company-rules';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { useAccessDraft } from '../../records/sharing/use-access-draft';
import { pickApprovalPolicy } from '../../state/approval-updates';
import type { PlatformCompany } from '../../state/company';
import type { ApprovalStep, PlatformData, PurchaseRequest } from '../../state/data';
import { liveId } from '../../state/ids';
import { grantsToSave } from '../../state/sharing';
import type { PlatformWork } from '../../state/work';
import { type EditableApprovalStep, toApprovalSteps, toEditableSteps } from '../../team/editable-steps';
import {
  createCompanyLive,
  createCompanyLocally,
  createPurchaseRequestLive,
  createQuoteLive,
  createQuoteLocally,
  type IntakeInvoiceRequest,
  type IntakePurchaseRequest,
  invoiceRequestOf,
  ownerIdOf,
  type Server,
  samplePurchaseRequestOf,
} from './create-records';
import { type IntakeDraft, type IntakeKind, unreadableIntake } from './intake-draft';

export type IntakeOutcomes = {
  onCreatedQuote: (data: PlatformData, workId: string) => void;
  onLiveCreatedQuote: (work: PlatformWork) => void;
  onCreateInvoice: (request: IntakeInvoiceRequest) => void;
  onCreatePr: (request: IntakePurchaseRequest, steps: ApprovalStep[]) => void;
  onLiveCreatedPr: (request: PurchaseRequest) => void;
  /** These two callbacks run as soon as a company exists, so that closing the dialog afterwards loses no company. */
  onCompanyAdded: (data: PlatformData) => void;
  onLiveCompanyAdded: (company: PlatformCompany) => void;
};

type Creation = { kind: IntakeKind; draft: IntakeDraft; data: PlatformData; getToken?: TokenGetter };

/** Creates the draft's record: on the server with `getToken`, otherwise in the sample. Keeps its sharing and approvers. */
export function useIntakeCreation({ kind, draft, data, getToken }: Creation, on: IntakeOutcomes) {
  const { busy, error, setError, save } = useSaving();
  const attempts = useRef<Server['attempts']>({});
  const [createdCompanyId, setCreatedCompanyId] = useState<string | null>(null);

  const { viewer, editor } = useAccessDraft(data.user, data.teamMembers, () => ({
    visibility: 'public',
    owners: [],
    grants: [],
  }));
  const ownerUserId = draft.owner ? ownerIdOf(draft, data) : viewer.id;
  const lockedIds = ownerUserId ? [viewer.id, ownerUserId] : [viewer.id];

  const { amount = 0 } = draft;
  const isLarge = amount > 10_000;
  const { steps: policySteps, policyName } = pickApprovalPolicy(data.approvalRules, 'purchase_request', amount);
  // Edited approvers hold only for the policy that they were edited from.
  const [edited, setEdited] = useState<{ isLarge: boolean; steps: EditableApprovalStep[] } | null>(null);
  if (edited && edited.isLarge !== isLarge) setEdited(null);
  const steps = edited?.steps ?? toEditableSteps(policySteps);

  const companySharing = () => ({
    ownerUserId,
    access: editor.visibility === 'private' ? grantsToSave(lockedIds, editor.grants, editor.people) : undefined,
  });

  async function createFromIntakeLive(server: Server) {
    if (kind === 'company') setCreatedCompanyId(liveId(await createCompanyLive(draft, companySharing(), server)));
    else if (kind === 'purchase-request') on.onLiveCreatedPr(await createPurchaseRequestLive(draft, server));
    else on.onLiveCreatedQuote(await createQuoteLive(draft, data, server));
  }

  function createInSample() {
    if (kind === 'company') {
      const added = createCompanyLocally(draft, companySharing(), data);
      on.onCompanyAdded(added.data);
      setCreatedCompanyId(added.companyId);
    } else if (kind === 'purchase-request') {
      on.onCreatePr(samplePurchaseRequestOf(draft, data), toApprovalSteps(steps));
    } else {
      const created = createQuoteLocally(draft, data);
      on.onCreatedQuote(created.data, created.workId);
    }
  }

  function create() {
    if (kind === 'invoice') {
      const work = data.works.find(({ id }) => id === draft.workId);
      return work && on.onCreateInvoice(invoiceRequestOf(draft, work));
    }
    if (!getToken) return createInSample();
    return createFromIntakeLive({
      getToken,
      attempts: attempts.current,
      newClientTerms: termsOfNewClient(data.invoiceTemplate),
      onCompany: on.onLiveCompanyAdded,
    });
  }

  const unreadable = unreadableIntake(draft, kind === 'purchase-request' ? 'Estimated cost' : 'Amount');
  return {
    busy,
    error,
    createdCompanyId,
    create: () => (unreadable ? setError(unreadable) : save(create)),
    sharing: { ...editor, lockedIds, ownerIds: undefined },
    approvers: { steps, policyName, onChange: (next: EditableApprovalStep[]) => setEdited({ isLarge, steps: next }) },
  };
}
