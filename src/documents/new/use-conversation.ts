import { useEffect, useRef, useState } from 'react';
import type { ClientTerms } from '../../companies/company-rules';
import { confirmCompany } from '../../companies/confirm-company';
import { pickFromDrive } from '../../connections/drive';
import type { DocumentSuggestion } from '../../contracts/classify-document';
import { addFiles } from '../../files/chosen-files';
import type { StoredFile } from '../../files/file-api';
import { createPreviewWindow } from '../../files/preview-window';
import { useIsMounted, useSaving } from '../../kit/use-saving';
import type { Dropped } from '../../lib/device/dropped-files';
import type { TokenGetter } from '../../lib/requests/api';
import { suggestDocument } from '../suggest-document';
import { createDocument, type Stored } from './create-document';
import { startDestination } from './destination';
import type { DocumentTemplate, Source } from './SourceStep';
import { templateFile } from './template-file';

export type Phase = 'source' | 'gmail' | 'templates' | 'files' | 'working' | 'type' | 'party' | 'saving';
const FIRST_PHASE = { upload: 'files', template: 'templates', gmail: 'gmail' } as const;

type Host = {
  dropped: Dropped;
  newClientTerms?: ClientTerms;
  onDone: (file: StoredFile) => void;
  onRefresh: () => void;
};

/** What the person has told the new-document assistant so far, and the steps from one phase to the next. */
export function useConversation(getToken: TokenGetter | null, { dropped, newClientTerms, onDone, onRefresh }: Host) {
  const [begun] = useState(() => addFiles([], dropped));
  const [files, setFiles] = useState(begun.files);
  const [reached, setPhase] = useState<Phase>(files.length > 0 ? 'files' : 'source');
  const [source, setSource] = useState<Source | null>(files.length > 0 ? 'upload' : null);
  const [suggestion, setSuggestion] = useState<DocumentSuggestion>({ type: 'other' });
  const [isFromTemplate, setIsFromTemplate] = useState(false);
  const [type, setType] = useState(suggestion.type);
  const [destination, setDestination] = useState(() => startDestination());
  const [stored] = useState<Stored>(() => ({ files: new Map() }));
  const [popup] = useState(createPreviewWindow);
  useEffect(() => () => popup.close(), [popup]);

  const picking = useSaving();
  const isOpen = useIsMounted();
  const confirmedName = useRef('');
  const creating = useSaving({ staysBusy: true });
  const [ownError, setOwnError] = useState(begun.error);
  const setError = (why: string) => {
    picking.setError(null);
    creating.setError(null);
    setOwnError(why);
  };

  const add = (more: Dropped, from: Source = 'upload') => {
    const next = addFiles(files, more);
    setError(next.error);
    if (addFiles([], more).files.length === 0) return;
    setFiles(next.files);
    setIsFromTemplate(false);
    setSource(source ?? from);
    setPhase('files');
  };
  const askType = (found: DocumentSuggestion) => {
    setSuggestion(found);
    setType(found.type);
    setPhase('type');
  };

  return {
    files,
    source,
    suggestion,
    isFromTemplate,
    type,
    setType,
    destination,
    setDestination,
    popup,
    add,
    setError,
    phase: creating.busy ? 'saving' : reached,
    busy: picking.busy || creating.busy,
    /** Closing the dialog stops a pick from Drive, but not the creation of records. */
    mayClose: !creating.busy,
    error: picking.error || creating.error || ownError,
    remove: (file: File) => setFiles(files.filter((one) => one !== file)),
    chooseSource(chosen: keyof typeof FIRST_PHASE | null) {
      setError('');
      setSource(chosen);
      setPhase(chosen ? FIRST_PHASE[chosen] : 'source');
    },
    pickFromDrive() {
      if (!getToken) return setError('Sign in again to use Google Drive.');
      setError('');
      void picking.save(async () => {
        const file = await pickFromDrive(getToken);
        if (file) add({ files: [file], hasFolder: false }, 'drive');
      });
    },
    async suggest() {
      const [first] = files;
      if (!first) return setError('Choose at least one file.');
      setError('');
      setPhase('working');
      askType(await suggestDocument(first, getToken));
    },
    startFromTemplate({ name, kind }: DocumentTemplate) {
      setError('');
      setFiles([templateFile(name)]);
      setIsFromTemplate(true);
      askType({ type: kind === 'invoice' ? 'bill' : 'other' });
    },
    changeFiles() {
      popup.close();
      setError('');
      setPhase('files');
    },
    askDestination() {
      setDestination(startDestination(suggestion.partyName));
      setPhase('party');
    },
    /** A second attempt goes on where the failed one stopped. */
    async create() {
      if (!getToken) return setError('Sign in again to create the document.');
      if (files.length === 0) return setError('Choose a file first.');
      setError('');
      const { work, company } = destination;
      const name = company.newName.trim();
      // The company may be there because an earlier press has created it.
      if (work.by === 'skip' && company.by === 'create' && name !== confirmedName.current) {
        const isConfirmed = await confirmCompany({ name, type: company.newType }, getToken);
        if (!isConfirmed || !isOpen.current) return;
        confirmedName.current = name;
      }
      const attempt = { files, destination, onDestination: setDestination, stored, newClientTerms, getToken };
      void creating.save(async () => {
        const [first] = await createDocument(attempt).catch((failure) => {
          onRefresh();
          throw failure;
        });
        popup.close();
        if (first) onDone(first);
      });
    },
  };
}
