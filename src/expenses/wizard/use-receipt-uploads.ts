import { useRef, useState } from 'react';
import { fileKey } from '../../files/chosen-files';
import { useSaving } from '../../kit/use-saving';
import { pluralize } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import { attachExpenseReceipt, uploadExpenseReceipt } from '../expense-api';
import type { ExpenseReport } from '../expense-report';
import { expandReceiptFiles, isNotZipFile, isZipFile, mergeNewFiles } from './receipt-files';

/** The chosen receipt files of one report, and their way to the server. One piece of work runs at a time. */
export function useReceiptUploads(getToken: TokenGetter) {
  const [files, setFiles] = useState<File[]>([]);
  const [progress, setProgress] = useState<string | null>(null);
  /** The keys of the files on the report. A second try leaves them out, or they would be reimbursed twice. */
  const [attached, setAttached] = useState<string[]>([]);
  const storedIds = useRef(new Map<string, number>());
  const { busyWith, error, setError, save } = useSaving<'open' | 'upload'>();

  async function run(work: () => Promise<unknown>, kind: 'open' | 'upload') {
    const isDone = await save(work, kind);
    if (!isDone || kind === 'upload') setProgress(null);
    return isDone;
  }

  /** Adds files, with every archive replaced by its contents. Resolves to whether all were taken. */
  async function addReceiptFiles(added: File[]) {
    if (added.length === 0) return false;
    if (busyWith) {
      setError('Wait for the current upload to finish, then add more.');
      return false;
    }
    setFiles((now) => mergeNewFiles(now, added.filter(isNotZipFile)));
    setError(null);
    const archives = added.filter(isZipFile);
    if (archives.length === 0) return true;
    return run(async () => {
      setProgress(archives.length === 1 ? `Opening ${archives[0]?.name}…` : `Opening ${archives.length} ZIP files…`);
      const unpacked = await expandReceiptFiles(archives);
      setFiles((now) => mergeNewFiles(now, unpacked));
      setProgress(`Added ${pluralize(unpacked.length, 'receipt')} from ZIP`);
    }, 'open');
  }

  /** Uploads and attaches, one by one, the chosen files that are not on the report yet. */
  async function attachAll(reportId: number, onAttached?: (report: ExpenseReport) => void) {
    for (const [at, file] of files.entries()) {
      const key = fileKey(file);
      if (attached.includes(key)) continue;
      setProgress(`Uploading ${at + 1} of ${files.length}: ${file.name}`);
      const fileId = storedIds.current.get(key) ?? (await uploadExpenseReceipt(reportId, file, getToken)).id;
      storedIds.current.set(key, fileId);
      const report = await attachExpenseReceipt(reportId, fileId, getToken);
      setAttached((keys) => [...keys, key]);
      onAttached?.(report);
    }
  }

  return {
    files,
    progress,
    error,
    busy: busyWith === 'upload',
    opening: busyWith === 'open',
    addReceiptFiles,
    attachAll,
    setProgress,
    setError,
    /** Runs the server sequence around `attachAll`. A failure becomes `error`, and the chosen files stay. */
    upload: (sequence: () => Promise<unknown>) => run(sequence, 'upload'),
    isAttached: (file: File) => attached.includes(fileKey(file)),
    remove: (file: File) => setFiles((now) => now.filter((one) => one !== file)),
    clear() {
      setFiles([]);
      setProgress(null);
      setError(null);
    },
  };
}
export type ReceiptUploads = ReturnType<typeof useReceiptUploads>;
