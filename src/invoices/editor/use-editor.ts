import { useReducer, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { useSaving } from '../../kit/use-saving';
import { isApiConfigured } from '../../lib/build-settings';
import { findArDoc } from '../../receivables/ledger';
import { isLiveId, liveNumber } from '../../state/ids';
import type { Editor, InvoiceEditorProps } from './editor';
import { changeForm, initialForm, initialLines } from './invoice-form';
import { saveLiveInvoice } from './save-live';
import { saveSimulatedInvoice } from './save-simulated';
import { useEditorSettings } from './use-editor-settings';

export function useEditor(host: InvoiceEditorProps) {
  const { data, seed, editingInvoiceId = '' } = host;
  const session = useAuth();
  const getToken = isApiConfigured ? session.getToken : null;
  const doc = findArDoc(data, editingInvoiceId);
  const customers = (isApiConfigured ? host.liveCompanies : data.companies).filter(({ type }) => type !== 'supplier');

  const [form, change] = useReducer(changeForm, { data, seed, doc, firstCustomerId: customers[0]?.id }, initialForm);
  const [lines, setLines] = useState(() => initialLines(doc, seed));
  const wasNew = !isLiveId(editingInvoiceId);
  const [invoiceId, setInvoiceId] = useState(wasNew ? null : liveNumber(editingInvoiceId));
  const settings = useEditorSettings({ getToken, invoiceId, wasNew, form, change, setLines });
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
    save,
    setError,
  };
  const saveInvoice = (submit: boolean) =>
    isApiConfigured
      ? saveLiveInvoice(editor, lines, { submit, onHalfSaved: setInvoiceId })
      : saveSimulatedInvoice(editor, lines, submit);

  return { editor, doc, lines, error: host.error || error, saveInvoice };
}
