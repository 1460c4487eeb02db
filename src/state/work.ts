import type { CompanyType } from './company';
import type { StoredPaymentPlan } from './payment-plan';
import type { Shared } from './sharing';

export type WorkStage = 'request' | 'offer' | 'agreement' | 'fulfillment' | 'invoice' | 'payment' | 'completed';

export type WorkRequest = {
  summary: string;
  productsNeeded: string[];
  quantity: string;
  budget: string;
  targetDelivery: string;
  requirements: string[];
  attachments: string[];
  customerNotes: string;
  aiUnderstanding: string;
  sources: string[];
};

export const BLANK_REQUEST: WorkRequest = {
  summary: '',
  productsNeeded: [],
  quantity: '',
  budget: '',
  targetDelivery: '',
  requirements: [],
  attachments: [],
  customerNotes: '',
  aiUnderstanding: '',
  sources: [],
};

export type OfferOption = {
  id: string;
  label: string;
  items: { name: string; qty: number; customerUnit: number; costUnit: number }[];
  pricePerPerson?: number;
  costPerPerson?: number;
  marginPct: number;
  availability: string;
  delivery: string;
  confidence: string;
  reason: string;
};

export type WorkOffer = {
  id: string;
  workId: string;
  status: 'draft' | 'pending_approval' | 'changes_requested' | 'approved' | 'rejected' | 'shared';
  options: OfferOption[];
  selectedOptionId?: string;
};

export type WorkAgreement = {
  id: string;
  type: string;
  name: string;
  status: string;
  date: string;
  source: string;
  amount?: number;
};

export type FulfillmentStep = {
  id: string;
  name: string;
  owner: string;
  status: 'todo' | 'in-progress' | 'done';
  dueDate: string;
  automation: 'Manual' | 'Requires approval' | 'Automatic';
  waitingOn?: string;
  relatedActivity?: string;
};

type WorkPurchase = {
  id: string;
  supplierId: string;
  supplierName: string;
  poNumber: string;
  description: string;
  cost: number;
  status: string;
  expectedDelivery: string;
};

export type WorkFinancials = {
  revenue: number;
  supplierCost: number;
  otherCosts: number;
  expectedProfit: number;
  marginPct: number;
};

/** An entry in a work's history. `visibility` decides who sees it. */
export type WorkActivity = {
  id: string;
  workId: string;
  at: string;
  actor: string;
  /** The channel that the entry came through, if not the workspace. */
  via?: string;
  label: string;
  detail?: string;
  visibility: 'internal' | 'customer' | 'supplier';
  kind: string;
  suggestedReply?: string;
};

export type PlatformComment = {
  id: string;
  workId: string;
  author: string;
  at: string;
  /** Present in lists that span several works. */
  workName?: string;
  body: string;
  mentions: string[];
  /** The server's own id; a local comment has none. */
  commentId?: number;
  authorUserId?: number | null;
};

export type WorkDocument = {
  id: string;
  workId: string;
  companyId?: string;
  name: string;
  type: string;
  date: string;
  sharedWith: string[];
  signatureStatus?: string;
  canDelete?: boolean;
};

/** A quote, an order, a project or an engagement. */
export type PlatformWork = Shared & {
  id: string;
  name: string;
  /** Empty for work without a company. */
  companyId: string;
  companyName: string;
  companies?: { id: string; name: string; type: CompanyType }[];
  type: string;
  stage: WorkStage;
  value: number;
  owner: string;
  nextAction: string;
  dueDate: string;
  startDate?: string;
  attention: 'clear' | 'ai' | 'attention' | 'blocked';
  skippedStages?: WorkStage[];
  request: WorkRequest;
  offer: WorkOffer;
  agreements: WorkAgreement[];
  fulfillmentSteps: FulfillmentStep[];
  purchases: WorkPurchase[];
  financials: WorkFinancials;
  activity: WorkActivity[];
  comments: PlatformComment[];
  documents: WorkDocument[];
  payment?: StoredPaymentPlan;
  askForApproval?: boolean;
};
