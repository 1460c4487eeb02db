/*
 * Sends contract text or files to the server and turns the answers into drafts for a person to
 * check. A second path fetches a document's plain text, looks for addresses in it and uses them to
 * complete a company that is already stored. The extraction calls let a failed request reach the
 * caller, while the address path turns every failure into false.
 */
import { getCompany, patchCompany } from '../companies/company-api';
import { textIn } from '../lib/formats/text-file';
import { apiPost, apiPostFile, type TokenGetter } from '../lib/requests/api';
import { addressFromApi, addressToApi } from '../records/address/address-fields';
import type { ContractDraft } from './contract-draft';
import { type ContractExtraction, readContractFile, readContractText } from './read-contract';
import { addressesAfterContract, contractAddresses } from './reading/addresses';

export async function extractContractText(
  text: string,
  getToken: TokenGetter,
  language?: string,
): Promise<ContractDraft> {
  // The empty string means that no language was chosen, so the key is left out altogether.
  const body = language ? { text, language } : { text };
  return readContractText(await apiPost<ContractExtraction>('/contracts/extract', body, getToken), text);
}

export const extractContractFile = async (file: File, getToken: TokenGetter, language?: string) =>
  readContractFile(await apiPostFile<ContractExtraction>('/contracts/extract-file', file, getToken, { language }));

/** The plain text of a text file or a PDF. Any other file, and a failed request, give the empty text. */
export async function readDocumentText(file: File, getToken: TokenGetter): Promise<string> {
  // Either the name or the MIME type is enough, since a file may come without a type. Text is read
  // on the device, with no request.
  if (/\.txt$/i.test(file.name) || file.type.startsWith('text/')) return textIn(file);
  if (!/\.pdf$/i.test(file.name) && file.type !== 'application/pdf') return '';
  // A failed request becomes null and then the empty text, so callers can't tell it from a PDF
  // without text.
  const answer = await apiPostFile<{ text?: unknown }>('/contracts/text', file, getToken).catch(() => null);
  return typeof answer?.text === 'string' ? answer.text : '';
}

/** Completes a company's addresses from its contract. Tells whether anything changed, and never fails. */
export async function applyContractAddress(companyId: number, file: File, getToken: TokenGetter): Promise<boolean> {
  try {
    const found = contractAddresses(await readDocumentText(file, getToken));
    if (found.length === 0) return false;
    const company = await getCompany(companyId, getToken);
    const [billing, shipping] = [addressFromApi(company, 'billing'), addressFromApi(company, 'shipping')];
    const next = addressesAfterContract(billing, shipping, found);
    // Without a change there is no write, so applying the same contract twice saves only once.
    if (!next.billing && !next.shipping) return false;
    const fields = { ...addressToApi('billing', next.billing), ...addressToApi('shipping', next.shipping) };
    await patchCompany(companyId, fields, getToken);
    return true;
  } catch {
    // Covers the reading, the fetch and the save alike, so false can mean a failure as well as
    // nothing to add.
    return false;
  }
}
