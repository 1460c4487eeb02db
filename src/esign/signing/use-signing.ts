import { useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { Load } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { useUnsaved } from '../../kit/use-unsaved';
import { describeApiError } from '../../lib/requests/api-error';
import { mayHaveArrived } from '../../lib/requests/write-once';
import { type PagePlace, placeInView } from '../place-in-view';
import type { FieldType } from '../signature-fields';
import type { SignatureField, SigningDocument, SigningRecord } from '../signature-records';
import { addSignerField, confirmAndSign, declineSigning, removeSignerField, saveFieldGeometry } from './signing-api';
import { type OpenedLink, openSigningLink } from './signing-link';
import {
  allFields,
  endStateOf,
  type FieldValues,
  nextEmptyField,
  type RequiredFieldEntry,
  requiredFields,
  type SigningEndState,
  type StoredField,
  signerMayEdit,
  storedValues,
  valuesToSend,
} from './signing-rules';

/** What a signer's link shows, and everything that the signer does with it. */
export type Signing = {
  /** Missing while the link loads, and when it is not the signer's turn. */
  record?: SigningRecord;
  documents: SigningDocument[];
  /** The document that is being edited. */
  current?: SigningDocument;
  values: FieldValues;
  required: RequiredFieldEntry[];
  /** With "blocked", a dialog names the required fields that are still empty. */
  step: 'editing' | 'blocked' | 'reviewing';
  busy: boolean;
  error: string | null;
  /** Missing while the signer may sign. */
  endState?: SigningEndState;
  /** Whether the documents hold something else than what was entered here, such as the entries of another tab. */
  isStoredOtherwise: boolean;
  /** The field that was just brought into view. */
  visitingId?: number;
  mayAdd: boolean;
  mayEdit: (field: SignatureField) => boolean;
  chooseDocument: (id: number) => void;
  setValue: (fieldId: number, value: string) => void;
  goToField: (entry: RequiredFieldEntry) => void;
  goToNextEmpty: () => void;
  /** Leaves the step "blocked". */
  keepEditing: () => void;
  /** Leaves the step "reviewing". */
  backToEditing: () => void;
  /** Ends the editing. Nothing is signed before `confirm`. */
  finish: () => void;
  confirm: () => void;
  decline: () => void;
  /** Without a place, the field comes where the signer is looking. */
  addField: (type: FieldType, dropPlace?: PagePlace) => void;
  removeField: (field: StoredField) => void;
  /** Shows a field where it is being dragged. */
  onGeometry: (moved: StoredField) => void;
  /** Stores a field's new place and size. */
  onGeometryCommit: (field: StoredField) => void;
};

const HIGHLIGHT_MS = 2400;
/** The other documents' pages are drawn too, in hidden boxes. */
const CURRENT_SHEETS = '[data-sign-sheet]:not([hidden] *)';

/** The distance of a new field from the left and the top of a page, in percent. */
const MARGIN = 12;

/** The caller mounts it anew for another token. */
export function useSigning(token: string, link: Load<OpenedLink>): Signing {
  const record = typeof link.value === 'object' ? link.value : undefined;
  const documents = record?.documents ?? [];
  const [ended, setEnded] = useState<SigningEndState>();
  const [step, setStep] = useState<Signing['step']>('editing');
  const [chosenId, setChosenId] = useState<number>();
  const [entered, setEntered] = useState<FieldValues>({});
  const [cursor, setCursor] = useState<number>();
  const [visiting, setVisiting] = useState<{ id: number }>();
  const { busy, error, setError, save } = useSaving();
  const adding = useSaving();

  const current = documents.find(({ id }) => id === chosenId) ?? documents[0];
  const recordedEnd = record && endStateOf(record);
  const endState = link.value === 'not_your_turn' ? link.value : (ended ?? recordedEnd);
  const stored = record ? storedValues(record) : {};
  const values = endState ? stored : { ...stored, ...entered };
  useUnsaved(!endState && !busy && Object.keys(entered).length > 0);
  const required = record ? requiredFields(record, values) : [];
  const report = (failure: unknown) => setError(describeApiError(failure));

  /** What became of the last change to each field, once all earlier ones have ended. */
  const changes = useRef(new Map<number, Promise<unknown>>());
  function changing<Answer>(id: number, change: Promise<Answer>): Promise<Answer> {
    const last = Promise.allSettled([changes.current.get(id)]).then(() => change);
    last.catch(() => {});
    changes.current.set(id, last);
    return change;
  }

  /** The signed copy shows the fields as the server has them, so after a failed change the page must do so too. */
  async function settleChanges() {
    try {
      await Promise.all(changes.current.values());
    } catch (failure) {
      link.put(await openSigningLink(token));
      changes.current.clear();
      throw failure;
    }
  }

  useEffect(() => {
    if (!visiting) return;
    const timer = setTimeout(() => setVisiting(undefined), HIGHLIGHT_MS);
    return () => clearTimeout(timer);
  }, [visiting]);

  /** Signs or declines. When that is refused because the request has ended already, the page shows what is stored. */
  const end = (send: () => Promise<unknown>) =>
    save(async () => {
      try {
        await send();
      } catch (failure) {
        if (!mayHaveArrived(failure)) {
          const now = await openSigningLink(token).catch(() => undefined);
          if (typeof now === 'object' && endStateOf(now)) link.put(now);
        }
        throw failure;
      }
    });

  function changeFields(change: (fields: SignatureField[], documentId: number) => SignatureField[]) {
    link.put((now) => {
      if (typeof now !== 'object') throw new Error('Fields were changed before the record had loaded');
      return { ...now, documents: now.documents.map((one) => ({ ...one, fields: change(one.fields, one.id) })) };
    });
  }

  function visit(documentId: number, id: number) {
    // A phone opens its keyboard only for a focus within the tap itself, so the field must be drawn at once.
    flushSync(() => {
      setStep((now) => (now === 'blocked' ? 'editing' : now));
      setChosenId(documentId);
      setVisiting({ id });
    });
    const box = document.querySelector(`[data-field-id="${id}"]`);
    box?.querySelector<HTMLElement>('[data-field-input]')?.focus({ preventScroll: true });
    const isCalm = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
    box?.scrollIntoView({ block: 'center', behavior: isCalm ? 'auto' : 'smooth' });
  }

  function goToField(entry: RequiredFieldEntry | undefined) {
    if (entry?.id === undefined) return;
    setCursor(entry.id);
    visit(entry.documentId, entry.id);
  }

  function show(next: 'editing' | 'reviewing') {
    setError(null);
    setStep(next);
  }

  return {
    record,
    documents,
    current,
    values,
    required,
    step,
    busy,
    error,
    endState,
    isStoredOtherwise: Object.entries(entered).some(
      ([id, value]) => (stored[Number(id)] ?? value).trim() !== value.trim(),
    ),
    visitingId: visiting?.id,
    mayAdd: current !== undefined && !adding.busy,
    mayEdit: record && !endState ? signerMayEdit(record) : () => false,
    chooseDocument: setChosenId,
    setValue: (id, value) => setEntered((now) => ({ ...now, [id]: value })),
    goToField,
    goToNextEmpty: () => goToField(nextEmptyField(required, cursor)),
    keepEditing: () => setStep('editing'),
    backToEditing: () => show('editing'),

    finish() {
      const empty = required.find(({ filled }) => !filled);
      if (!empty) return show('reviewing');
      setChosenId(empty.documentId);
      setStep('blocked');
    },

    confirm: () =>
      end(async () => {
        if (!record) return;
        await settleChanges();
        const answer = await confirmAndSign(token, valuesToSend(record, values));
        link.put(answer);
        setEnded(answer.status === 'completed' ? 'signed' : 'waiting');
      }),

    decline: () =>
      end(async () => {
        await declineSigning(token);
        setEnded('declined');
      }),

    addField(type, dropPlace) {
      if (!current) return;
      const documentId = current.id;
      const place = dropPlace ?? placeInView(type, document.querySelectorAll(CURRENT_SHEETS), current.fields, MARGIN);
      void adding.save(async () => {
        setError(null);
        const wanted = { documentId, type, ...place };
        const field = await addSignerField(token, wanted, allFields(documents)).catch(report);
        if (!field) return;
        changeFields((fields, id) => (id === documentId ? [...fields, field] : fields));
        // Taking the focus from somebody who types would put the rest of the text into the new field.
        const isTyping = document.activeElement?.matches('[data-field-input], [role="dialog"] *');
        if (!dropPlace && !isTyping) visit(documentId, field.id);
      });
    },

    removeField({ id }) {
      setError(null);
      changing(id, removeSignerField(token, id)).then(
        () => changeFields((fields) => fields.filter((one) => one.id !== id)),
        report,
      );
    },

    onGeometry: (moved) => changeFields((fields) => fields.map((one) => (one.id === moved.id ? moved : one))),
    onGeometryCommit: (field) => void changing(field.id, saveFieldGeometry(token, field)).catch(report),
  };
}
