import { askConfirm } from '../kit/pop-ups/ask';
import { readStored, writeStored } from '../lib/device/stored';
import { apiGet, type TokenGetter } from '../lib/requests/api';
import { type Sparse, withDefaults } from '../lib/sparse';

/** One document that the server expects from a contractor. Its `id` is the document's kind. */
export type ComplianceSlot = {
  id: string;
  label: string;
  required: boolean;
  file_id: number | null;
  /** Any status but "on_file" means that the document is missing. */
  status: string | null;
  has_template: boolean;
};

/** A vendor's checklist, and whether this year's payments call for a 1099-NEC. Amounts are in US dollars. */
export type VendorCompliance = {
  slots: ComplianceSlot[];
  required_missing: string[];
  recommended_missing: number;
  nec_eligible: boolean;
  nec_paid_ytd: number;
  nec_year: number;
  nec_threshold: number;
};

export async function getVendorCompliance(companyId: number, getToken: TokenGetter): Promise<VendorCompliance> {
  type Answer = Sparse<VendorCompliance, 'slots' | 'required_missing'>;
  const answer = await apiGet<Answer>(`/companies/${companyId}/compliance`, getToken);
  return withDefaults(answer, { slots: [], required_missing: [] });
}

export type MissingVendorDocsRequest = {
  companyId: number;
  actionLabel: string;
  /** The names of the required documents that are missing. */
  labels: string[];
  includesW9: boolean;
};
export type MissingVendorDocsAnswer = { continue: boolean; skipW9?: boolean };

/** `MissingVendorDocsHost` puts its asker here while it is mounted. */
export const missingVendorDocsPrompt: {
  current: ((request: MissingVendorDocsRequest) => Promise<MissingVendorDocsAnswer>) | null;
} = { current: null };

export function missingVendorDocsQuestion({ labels, actionLabel }: MissingVendorDocsRequest) {
  const subject = `${labels.join(', ') || 'Required documents'} ${labels.length === 1 ? 'is' : 'are'}`;
  return {
    title: 'Missing vendor documents',
    message: `${subject} missing for this vendor. ${actionLabel} anyway?`,
    confirmLabel: `${actionLabel} anyway`,
    tone: 'accent' as const,
  };
}

const skipW9AlertKey = (companyId: number) => `plovrin.skip-w9-alert.${companyId}`;

/**
 * Asks whether to go on when a vendor's required documents are missing. A failed check never blocks the action. Gives
 * "unasked" when there was nothing to ask.
 */
export async function confirmVendorCompliance(
  companyId: number,
  getToken: TokenGetter,
  actionLabel = 'Continue',
): Promise<boolean | 'unasked'> {
  try {
    const { slots, required_missing } = await getVendorCompliance(companyId, getToken);
    const skipsW9 = readStored(skipW9AlertKey(companyId)) === '1';
    const missing = required_missing.filter((id) => !(skipsW9 && id === 'w9'));
    if (missing.length === 0) return 'unasked';

    const labels = slots.filter(({ id }) => missing.includes(id)).map(({ label }) => label);
    const request = { companyId, actionLabel, labels, includesW9: missing.includes('w9') };
    if (!missingVendorDocsPrompt.current) return await askConfirm(missingVendorDocsQuestion(request));
    const answer = await missingVendorDocsPrompt.current(request);
    if (answer.continue && answer.skipW9 && request.includesW9) writeStored(skipW9AlertKey(companyId), '1');
    return answer.continue;
  } catch {
    return 'unasked';
  }
}
