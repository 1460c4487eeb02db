import { useEffect, useEffectEvent, useState } from 'react';
import { leaveFor } from '../connections/leave-for';
import type { Saving } from '../kit/use-saving';
import { addUnsaved } from '../lib/leaving';
import { describeApiError, isUnanswered } from '../lib/requests/api-error';
import { readBillDraft, removeBillDraft, writeBillDraft } from './bill-draft';
import { type BillForm, type BillLine, hasContent, newBillLine, startingForm } from './bill-form';
import { type BillLinkFile, type BillLinkState, billBankLink, type OpenedBillLink, readBillLink } from './bill-link';
import { askToLeave, loadBillLinkApi } from './late-parts';

/** The page's one running action. */
export type BillAction = 'sending' | 'emailing' | 'reading' | 'attaching' | 'bank';

/** The form's values and files, and the actions that change them. */
export function useBillForm(
  token: string,
  opened: OpenedBillLink,
  { save, busyWith }: Saving<BillAction>,
  onSentEarlier: (link: BillLinkState) => void,
) {
  const { link, extracts } = opened;
  const [draft] = useState(() => readBillDraft(token));
  const [untouched] = useState(() => startingForm(link, draft));
  const [form, setForm] = useState(untouched);
  const [files, setFiles] = useState(link.files);
  const [readFileId, setReadFileId] = useState<number>();
  const [extractionNote, setExtractionNote] = useState('');
  const change = (changes: Partial<BillForm>) => setForm((now) => ({ ...now, ...changes }));

  /** After a refusal, shows what the link holds by now: an earlier try may have been saved after all. */
  const run = (send: () => unknown, button: BillAction) =>
    save(async () => {
      try {
        await send();
      } catch (failure) {
        // Without an answer, the form stays open: its next press finds out whether this one has arrived.
        const now = isUnanswered(failure) ? undefined : await readBillLink(token).catch(() => undefined);
        if (now) setFiles(now.files);
        if (now?.submitted) onSentEarlier(now);
        throw failure;
      }
    }, button);

  async function attach(picked: File[]) {
    const { uploadBillFiles } = await loadBillLinkApi();
    // A file whose answer was lost may be in the list by the time its next try finds it.
    return uploadBillFiles(token, picked, files, (stored) =>
      setFiles((now) => [...now.filter(({ id }) => id !== stored.id), stored]),
    );
  }

  async function readLines({ id, filename }: BillLinkFile) {
    const { extractBillFile } = await loadBillLinkApi();
    setReadFileId(id);
    setExtractionNote('');
    const lines = await extractBillFile(token, id).finally(() => setReadFileId(undefined));
    if (lines.length === 0) return setExtractionNote('Nothing to fill from that file.');
    const read = lines.map(({ description, amount }) => newBillLine(description, amount));
    const isTypedMeanwhile = (line: BillLine) => hasContent(line) && !form.lines.includes(line);
    setForm((now) => ({ ...now, lines: [...read, ...now.lines.filter(isTypedMeanwhile)] }));
    const count = lines.length === 1 ? '1 line' : `${lines.length} lines`;
    setExtractionNote(`Filled ${count} from ${filename}. Check and edit before sending.`);
  }

  const fillLinesFromFile = (file: BillLinkFile) => run(() => readLines(file), 'reading');

  const readFirstFile = useEffectEvent(() => {
    if (extracts && files[0] && !form.lines.some(hasContent)) void fillLinesFromFile(files[0]);
  });
  useEffect(() => readFirstFile(), []);
  const isTyped = draft !== undefined || form !== untouched;
  const isUnsaved = isTyped && busyWith === undefined;
  useEffect(() => (isUnsaved ? addUnsaved(askToLeave) : undefined), [isUnsaved]);
  // Without the draft, it would be gone once a phone drops the page that was put away, or the bank's page replaces it.
  const isKept = busyWith === 'bank' || (isTyped && !link.revising);
  useEffect(() => {
    if (isKept) writeBillDraft(token, form, link.number ?? '');
  }, [isKept, token, form, link]);
  // A revision needs its draft only on the way to the bank and back. The next revision would take it for the bill.
  useEffect(() => {
    if (link.revising && !isKept) removeBillDraft(token);
  }, [isKept, link, token]);

  return {
    run,
    form,
    change,
    files,
    readFileId,
    extractionNote,
    fillLinesFromFile,
    attachBillFiles: (picked: File[]) => run(() => attach(picked), 'attaching'),
    removeAttachedFile: ({ id }: BillLinkFile) =>
      run(async () => {
        const { removeBillFile } = await loadBillLinkApi();
        await removeBillFile(token, id);
        setFiles((now) => now.filter((file) => file.id !== id));
      }, 'attaching'),
    uploadAndFillLines: (picked: File) =>
      run(async () => {
        setExtractionNote('');
        const file = (await attach([picked])).at(-1);
        if (file) await readLines(file).catch((failure) => setExtractionNote(describeApiError(failure)));
      }, 'reading'),
    connectBank: (replaces: boolean) =>
      save(async () => {
        const { replaceBillBank } = await loadBillLinkApi();
        const { url } = await (replaces ? replaceBillBank(token) : billBankLink(token));
        await leaveFor(url);
      }, 'bank'),
  };
}

/** What each box of the form is given. */
export type BillEditor = Omit<ReturnType<typeof useBillForm>, 'run'> &
  Pick<OpenedBillLink, 'link'> & { isLogging: boolean; running: BillAction | undefined };
