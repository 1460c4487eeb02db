import { useReducer, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { useSaving } from '../../kit/use-saving';
import { isApiConfigured } from '../../lib/build-settings';
import { findArDoc } from '../../sample-ledger/ledger';
import { isLiveId, liveNumber } from '../../state/ids';
import type { Editor, InvoiceEditorProps, SetLines } from './editor';
import { type FormChange, initialChoices, initialLines } from './invoice-form';
import { type EditorState, type Found, withReading } from './readings';
import { saveLiveInvoice } from './save-live';
import { saveSimulatedInvoice } from './save-simulated';
import { useEditorSettings } from './use-editor-settings';

type Update = (now: EditorState) => EditorState;

export function useEditor(host: InvoiceEditorProps) {
  const { data, seed, editingInvoiceId = '' } = host;
  const session = useAuth();
  const getToken = isApiConfigured ? session.getToken : null;
  const doc = findArDoc(data, editingInvoiceId);
  const customers = (isApiConfigured ? host.liveCompanies : data.companies).filter(({ type }) => type !== 'supplier');

  const [{ choices, lines, reading }, update] = useReducer(
    (now: EditorState, next: Update) => next(now),
    { seed, doc, firstCustomerId: customers[0]?.id },
    (opening): EditorState => ({ choices: initialChoices(opening), lines: initialLines(opening) }),
  );
  const change = (fields: FormChange) =>
    update((now) => ({
      ...now,
      choices: { ...now.choices, ...(typeof fields === 'function' ? fields(now.choices) : fields) },
    }));
  const setLines: SetLines = (next) =>
    update((now) => ({ ...now, lines: typeof next === 'function' ? next(now.lines) : next }));

  const wasNew = !isLiveId(editingInvoiceId);
  const [invoiceId, setInvoiceId] = useState(wasNew ? null : liveNumber(editingInvoiceId));
  const subject = { data, customers, getToken, invoiceId, wasNew, choices, change, setLines };
  const { form, ...settings } = useEditorSettings(subject);
  const { busy: isSaving, error, save, setError } = useSaving();
  const busy = isSaving || Boolean(host.busy);
  const works = (isApiConfigured ? host.liveWorks : data.works).filter(({ companyId }) => companyId === form.companyId);

  const editor: Editor = {
    host,
    getToken,
    invoiceId,
    customers,
    works,
    form,
    settings,
    busy,
    change,
    setLines,
    reading,
    read: (found: Found) => update((now) => withReading(now, found, invoiceId !== null)),
    save,
    setError,
  };
  const saveInvoice = (submit: boolean) =>
    isApiConfigured
      ? saveLiveInvoice(editor, lines, { submit, onHalfSaved: setInvoiceId })
      : saveSimulatedInvoice(editor, lines, submit);

  return { editor, doc, lines, error: host.error || error, saveInvoice };
}
