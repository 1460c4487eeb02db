import { useReducer, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { useSaving } from '../../kit/use-saving';
import { isApiConfigured } from '../../lib/build-settings';
import { findArDoc } from '../../sample-ledger/ledger';
import { isLiveId, liveNumber } from '../../state/ids';
import type { InvoiceRecord } from '../invoice-record';
import type { Editor, InvoiceEditorProps, Opened, SetLines } from './editor';
import { type FormChange, initialChoices, initialLines, takeInvoice } from './invoice-form';
import { savedLines } from './lines/invoice-lines';
import { type EditorState, type Found, withPayment, withReading } from './readings';
import { saveLiveInvoice } from './save-live';
import { saveSimulatedInvoice } from './save-simulated';
import { useEditorSettings } from './use-editor-settings';

/** `isUnsaved` once the person has typed or read something. */
type State = EditorState & { opened?: Opened; isUnsaved?: true };
type Update = (now: State) => State;

export function useEditor(host: InvoiceEditorProps) {
  const { data, seed, editingInvoiceId = '' } = host;
  const session = useAuth();
  const getToken = isApiConfigured ? session.getToken : null;
  const doc = findArDoc(data, editingInvoiceId);
  const customers = (isApiConfigured ? host.liveCompanies : data.companies).filter(({ type }) => type !== 'supplier');

  const [{ choices, lines, reading, opened, isUnsaved }, update] = useReducer(
    (now: State, next: Update) => next(now),
    { seed, doc },
    (opening): State => ({ choices: initialChoices(opening), lines: initialLines(opening) }),
  );
  const edit = (next: Update) => update((now) => ({ ...next(now), isUnsaved: true }));
  const change = (fields: FormChange) =>
    edit((now) => ({
      ...now,
      choices: { ...now.choices, ...(typeof fields === 'function' ? fields(now.choices) : fields) },
    }));
  const setLines: SetLines = (next) =>
    edit((now) => ({ ...now, lines: typeof next === 'function' ? next(now.lines) : next }));

  const openInvoice: Editor['openInvoice'] = (invoice, files, edited = invoice) =>
    update((now) => {
      const shown = (row: InvoiceRecord) => ({
        choices: { ...now.choices, ...takeInvoice(row, files)(now.choices) },
        lines: savedLines(row).lines,
      });
      return { ...now, ...shown(edited), opened: { invoice, ...shown(invoice) } };
    });
  const markPayment: Editor['markPayment'] = (id, fields) =>
    update((now) => ({ ...now, reading: now.reading && withPayment(now.reading, id, fields) }));

  const wasNew = !isLiveId(editingInvoiceId);
  const [invoiceId, setInvoiceId] = useState(wasNew ? null : liveNumber(editingInvoiceId));
  const subject = { data, customers, invoices: host.invoices, getToken, invoiceId, wasNew, choices, openInvoice };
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
    opened,
    setOpened: (opened) => update((now) => ({ ...now, opened })),
    openInvoice,
    change,
    setLines,
    reading,
    read: (found: Found) => edit((now) => ({ ...now, ...withReading(now, found, invoiceId !== null) })),
    markPayment,
    save,
    setError,
  };
  const saveInvoice = (submit: boolean) =>
    isApiConfigured
      ? saveLiveInvoice(editor, lines, { submit, onHalfSaved: setInvoiceId })
      : saveSimulatedInvoice(editor, lines, submit);

  return { editor, doc, lines, error: host.error || error, isUnsaved, saveInvoice };
}
