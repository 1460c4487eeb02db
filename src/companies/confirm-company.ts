import { askConfirm } from '../kit/pop-ups/ask';
import { isolate } from '../lib/formats/names';
import { isSameParty } from '../lib/parties';
import { answerOrReason } from '../lib/requests/answer-or-reason';
import type { TokenGetter } from '../lib/requests/api';
import type { PlatformCompany } from '../state/company';
import { listCompanies, toPlatformCompany } from './company-list';
import { isClient, isVendor } from './company-rules';

/**
 * Asks before a client or a vendor gets a second entry, and tells whether to create it. A client who becomes a vendor too
 * needs one.
 */
export async function confirmCompany(company: Pick<PlatformCompany, 'name' | 'type'>, getToken: TokenGetter) {
  // A colleague may have added the company a moment ago.
  const { answer = [] } = await answerOrReason(listCompanies(getToken));
  const namesakes = answer.map(toPlatformCompany).filter(({ name }) => isSameParty(name, company.name));
  const client = isClient(company) && namesakes.find(isClient);
  const listed = client || (isVendor(company) && namesakes.find(isVendor));
  if (!listed) return true;
  const why = client ? 'Its new contract belongs in a new project.' : 'If you pay both, the 1099s count them apart.';
  return askConfirm({
    title: `Create a second ${isolate(listed.name)}?`,
    message: `There is one already. ${why}`,
    confirmLabel: 'Create',
    tone: 'accent',
  });
}
