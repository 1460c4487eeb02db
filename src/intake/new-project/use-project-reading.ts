import { type Dispatch, type SetStateAction, useRef, useState } from 'react';
import { extractContractFile } from '../../contracts/contract-api';
import { paymentPlanFromProposedInvoices } from '../../contracts/proposed-plan';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { extractWorkFile, extractWorkText } from '../../work/work-api';
import { type ProjectForm, type WorkExtraction, withContractPlan, withWorkExtraction } from './project-form';

const isTextFile = ({ type, name }: File) => type.startsWith('text') || /\.(?:txt|csv|md)$/i.test(name);

/** Fills the form from contracts and pasted texts. An empty `language` keeps the document's own. */
export function useProjectReading(
  setForm: Dispatch<SetStateAction<ProjectForm>>,
  getToken: TokenGetter | undefined,
  language: string,
) {
  const [underWay, setUnderWay] = useState(0);
  const [error, setError] = useState('');
  /** All text read so far. A later text is read together with it. */
  const sourceText = useRef('');
  const translateTo = language || undefined;

  function readText(text: string, token: TokenGetter) {
    sourceText.current = [sourceText.current.trim(), text].filter(Boolean).join('\n\n');
    return extractWorkText<WorkExtraction>(sourceText.current, token, translateTo);
  }

  async function applyWorkExtraction(read: (token: TokenGetter) => Promise<WorkExtraction>) {
    if (!getToken) return setError('Sign in to use AI reading.');
    setUnderWay((count) => count + 1);
    setError('');
    await read(getToken).then(
      (found) => setForm((form) => withWorkExtraction(form, found)),
      (failure) => setError(describeApiError(failure)),
    );
    setUnderWay((count) => count - 1);
  }

  async function readContractFile(file: File) {
    setForm((form) => ({ ...form, contractName: file.name, contractFile: file }));
    if (!getToken) return;
    // Without the billing terms, the second reading still fills the form, and tells its own failure.
    const plan = await extractContractFile(file, getToken, translateTo)
      .then(({ proposedInvoices }) => paymentPlanFromProposedInvoices(proposedInvoices))
      .catch(() => null);
    if (plan) setForm((form) => withContractPlan(form, plan));
    await applyWorkExtraction(async (token) =>
      isTextFile(file) ? readText(await file.text(), token) : extractWorkFile<WorkExtraction>(file, token, translateTo),
    );
  }

  function readPaste(pasted: string) {
    const text = pasted.trim();
    if (!text) return;
    if (getToken) setForm((form) => ({ ...form, contractName: 'Pasted text' }));
    void applyWorkExtraction((token) => readText(text, token));
  }

  return { isReading: underWay > 0, error, readContractFile, readPaste };
}
export type ProjectReading = ReturnType<typeof useProjectReading>;
