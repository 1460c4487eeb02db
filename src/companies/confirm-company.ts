import { askConfirm } from '../kit/pop-ups/ask';
import { isolate } from '../lib/formats/names';
import { isSameParty } from '../lib/parties';
import { answerOrReason } from '../lib/requests/answer-or-reason';
import type { TokenGetter } from '../lib/requests/api';
import { withinTime } from '../lib/wait';
import type { PlatformCompany } from '../state/company';
import { listCompanies, toPlatformCompany } from './company-list';
import { isClient, isVendor } from './company-rules';

type Company = Pick<PlatformCompany, 'name' | 'type'>;

/** How long a press waits for the list of companies, in milliseconds. */
const LIST_LIMIT = 5_000;
let isAsking = false;

/** The client or vendor that would get a second entry. A client who becomes a vendor too needs one. */
async function findListed(company: Company, getToken: TokenGetter) {
  // A colleague may have added the company a moment ago.
  const { answer = [] } = await withinTime(LIST_LIMIT, answerOrReason(listCompanies(getToken)), {});
  const namesakes = answer.map(toPlatformCompany).filter(({ name }) => isSameParty(name, company.name));
  const client = isClient(company) && namesakes.find(isClient);
  const vendor = isVendor(company) && namesakes.find(isVendor);
  return client || vendor || undefined;
}

/** Asks before a client or a vendor gets a second entry. Tells whether to create it. */
export async function confirmCompany(company: Company, getToken: TokenGetter) {
  // A second press must not create the company twice.
  if (isAsking) return false;
  isAsking = true;
  try {
    const listed = await findListed(company, getToken);
    if (!listed) return true;
    const isSecondClient = isClient(company) && isClient(listed);
    const why = isSecondClient
      ? 'Its new contract belongs in a new project.'
      : 'If you pay both, the 1099s count them apart.';
    return await askConfirm({
      title: `Create a second ${isolate(listed.name)}?`,
      message: `There is one already. ${why}`,
      confirmLabel: 'Create',
      tone: 'accent',
    });
  } finally {
    isAsking = false;
  }
}
