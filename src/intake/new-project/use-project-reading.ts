import { type Dispatch, type SetStateAction, useRef, useState } from 'react';
import { extractContractFile } from '../../contracts/contract-api';
import type { ContractDraft } from '../../contracts/contract-draft';
import { isPlaceholder, paymentPlanFromProposedInvoices } from '../../contracts/proposed-plan';
import { namesAnother } from '../../lib/filled-in';
import { textIn } from '../../lib/formats/text-file';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { extractWorkFile, extractWorkText } from '../../work/work-api';
import {
  type BillingTerms,
  type ProjectForm,
  type WorkExtraction,
  withBillingTerms,
  withContract,
  withoutContractFile,
  withoutReadings,
  withWorkExtraction,
} from './project-form';

const isTextFile = ({ type, name }: File) => type.startsWith('text') || /\.(?:txt|csv|md)$/i.test(name);

const linesOf = (text: string) => text.split('\n').flatMap((line) => line.trim() || []);

/** Whether all lines of a text stand in another one. */
function isPartOf(part: string, whole: string) {
  const lines = linesOf(whole);
  return linesOf(part).every((line) => lines.includes(line));
}

/** Adds a text to those that were read. What is known already must not be there twice: its payments would count double. */
function withText(texts: string[], text: string) {
  if (texts.some((earlier) => isPartOf(text, earlier))) return texts;
  return [...texts.filter((earlier) => !isPartOf(earlier, text)), text];
}

const billingTermsOf = ({ proposedInvoices, terms, currency, lacks }: ContractDraft): BillingTerms => ({
  plan: paymentPlanFromProposedInvoices(proposedInvoices.filter((row) => !isPlaceholder(row))),
  newClientTerms: { ...(!lacks?.terms && { payment_terms: terms }), ...(!lacks?.currency && { currency }) },
});

/** Fills the form from contracts and pasted texts. An empty `language` keeps the document's own. */
export function useProjectReading(
  setForm: Dispatch<SetStateAction<ProjectForm>>,
  getToken: TokenGetter | undefined,
  language: string,
) {
  /** The form stays usable while a contract's billing terms are read, and is hidden while the document is. */
  const [step, setStep] = useState<'terms' | 'document' | null>(null);
  const [error, setError] = useState('');
  /** Only the latest reading may change the form. */
  const latest = useRef({});
  /** The texts that were read, which a paste adds to, and the company that they name. */
  const source = useRef({ texts: [] as string[], company: '' });
  const translateTo = language || undefined;

  async function readText(text: string, token: TokenGetter) {
    const extract = async (texts: string[]) => {
      const found = await extractWorkText<WorkExtraction>(texts.join('\n\n'), token, translateTo);
      source.current.texts = texts;
      return found;
    };
    const texts = withText(source.current.texts, text);
    const found = await extract(texts);
    // The texts of two companies must not be read as one.
    return namesAnother(source.current.company, found.company_name) && texts.length > 1 ? extract([text]) : found;
  }

  async function applyWorkExtraction(read: (token: TokenGetter) => Promise<WorkExtraction>) {
    if (!getToken) return setError('Sign in to use AI reading.');
    setStep('document');
    setError('');
    await read(getToken).then(
      (found) => {
        const isOther = namesAnother(source.current.company, found.company_name);
        source.current.company = found.company_name || source.current.company;
        setForm((form) => withWorkExtraction(isOther ? withoutReadings(form) : form, found));
      },
      (failure) => setError(describeApiError(failure)),
    );
    setStep(null);
  }

  async function readContractFile(file: File) {
    const own = {};
    latest.current = own;
    source.current = { texts: [], company: '' };
    setForm((form) => withContract(form, file));
    if (!getToken) return;
    setStep('terms');
    // Without the billing terms, the second reading still fills the form, and tells its own failure.
    const terms = await extractContractFile(file, getToken, translateTo)
      .then(billingTermsOf)
      .catch(() => null);
    if (latest.current !== own) return;
    if (terms) setForm((form) => withBillingTerms(form, terms));
    await applyWorkExtraction(async (token) =>
      isTextFile(file)
        ? readText(await textIn(file), token)
        : extractWorkFile<WorkExtraction>(file, token, translateTo),
    );
  }

  /** Takes the contract off the files to upload. What was read from it stays in the form. */
  function removeContract() {
    latest.current = {};
    source.current.texts = [];
    setStep(null);
    setForm(withoutContractFile);
  }

  function readPaste(pasted: string) {
    const text = pasted.trim();
    if (!text) return;
    if (getToken) setForm((form) => ({ ...form, contractName: 'Pasted text', typed: new Set() }));
    void applyWorkExtraction((token) => readText(text, token));
  }

  return { step, error, readContractFile, removeContract, readPaste };
}
export type ProjectReading = ReturnType<typeof useProjectReading>;
