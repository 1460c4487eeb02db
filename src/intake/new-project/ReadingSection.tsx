/*
 * Offers the ways to hand over a contract (a file, an email or pasted text) and lists what has
 * been given so far. Contracts go to the `reading` object, while other documents go to the parent
 * through `onDocuments` and are not read here. Nothing is stored in the section itself: the lists
 * come from `form`, and the language and paste box from `choices`, so every change has to come
 * back through the props.
 */
import { useId } from 'react';
import { ReadFromEmailButton } from '../../connections/ReadFromEmailButton';
import { CONTRACT_FILE_ACCEPT } from '../../contracts/contract-files';
import { ExtractPanel } from '../../contracts/ExtractPanel';
import { FileButton } from '../../files/FileButton';
import { FileRow, FileRows } from '../../files/FileRow';
import { GhostButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { SparklesIcon, UploadCloudIcon } from '../../kit/icons';
import type { TokenGetter } from '../../lib/requests/api';
import type { ProjectForm } from './project-form';
import type { ProjectReading } from './use-project-reading';

export type ReadingChoices = { language: string; pasteOpen: boolean; pasteText: string };

type ReadingSectionProps = {
  form: Pick<ProjectForm, 'contractName' | 'contractFile' | 'documents'>;
  reading: ProjectReading;
  choices: ReadingChoices;
  onChoices: (changes: Partial<ReadingChoices>) => void;
  /**
   * Gets the files just picked, not the whole list.
   */
  onDocuments: (files: File[]) => void;
  /**
   * Gets the same `File` object that `form.documents` holds. The dialog finds it by identity, so a
   * copy would remove nothing.
   */
  onRemoveDocument: (file: File) => void;
  getToken: TokenGetter | undefined;
};

/**
 * Both upload buttons share one list of accepted file types. `label` is passed on as a prop and is
 * also the visible text.
 */
const FilePickButton = (props: Pick<Parameters<typeof FileButton>[0], 'label' | 'multiple' | 'onFiles'>) => (
  <FileButton accept={CONTRACT_FILE_ACCEPT} {...props}>
    <UploadCloudIcon size={14} />
    {props.label}
  </FileButton>
);

/**
 * Several of these buttons can stand in the list with the same visible text, so the label for
 * screen readers names the file.
 */
const RemoveButton = ({ name, onClick }: { name: string; onClick: () => void }) => (
  <GhostButton size="sm" aria-label={`Remove ${name}`} onClick={onClick}>
    Remove
  </GhostButton>
);

/** The top of the new-project dialog, where a document is given to be read. */
export function ReadingSection(props: ReadingSectionProps) {
  const { form, reading, choices, onChoices, onDocuments, onRemoveDocument, getToken } = props;
  const id = useId();
  const { contractName, contractFile, documents } = form;
  // The section stays on screen in this step, so progress is shown in the contract's row. In the
  // 'document' step the dialog replaces the whole form instead.
  const isReadingTerms = reading.step === 'terms';
  // A contract name that is not the name of the file stands for pasted text. With no file, any
  // name but an empty one differs from undefined and gives true; with a file of the same name it
  // is false, and only the file's row is shown.
  const hasPaste = contractName !== '' && contractName !== contractFile?.name;
  return (
    <section aria-labelledby={id} className="grid grid-cols-1 gap-3 rounded-lg bg-sunken p-4">
      <div>
        <h3 id={id} className="flex items-center gap-1.5 font-semibold">
          <SparklesIcon size={14} className="text-accent-ink" />
          Extract with AI
        </h3>
        <p className="mt-0.5 text-ink-2 text-xs">
          Upload a contract or work document (PDF, Word .docx, or Excel). We’ll fill the fields below for you to review.
        </p>
      </div>
      <FormError>{reading.error}</FormError>
      <div className="flex flex-wrap gap-2 max-sm:*:grow">
        <FilePickButton
          label={contractName ? 'Replace contract' : 'Upload contract'}
          onFiles={([file]) => reading.readContractFile(file)}
        />
        <FilePickButton label="Add documents" multiple onFiles={onDocuments} />
        <ReadFromEmailButton
          getToken={getToken}
          onFiles={([contract, ...others]) => {
            // The first file of an email is taken as the contract and the rest as documents: of
            // three files, one is read and two are attached. An email without files leaves
            // `contract` undefined, and nothing is read.
            if (contract) void reading.readContractFile(contract);
            // Does not wait for the reading, so the documents are attached even if the contract
            // cannot be read.
            onDocuments(others);
          }}
        />
      </div>
      <ExtractPanel
        {...choices}
        onLanguageChange={(language) => onChoices({ language })}
        onPasteOpenChange={(pasteOpen) => onChoices({ pasteOpen })}
        onPasteTextChange={(pasteText) => onChoices({ pasteText })}
        onExtractPaste={() => reading.readPaste(choices.pasteText)}
        busy={reading.step !== null}
        pasteHint="Paste an email, note, or contract text."
      />
      {(contractName || documents.length > 0) && (
        <FileRows label="Contract and documents">
          {contractFile && (
            <FileRow
              name={`Contract · ${contractFile.name}`}
              detail={isReadingTerms && <span role="status">Reading the billing terms…</span>}
            >
              <RemoveButton name={contractFile.name} onClick={reading.removeContract} />
            </FileRow>
          )}
          {hasPaste && <FileRow name={`Contract · ${contractName}`} />}
          {documents.map((file) => (
            <FileRow key={file.name} name={`Document · ${file.name}`}>
              <RemoveButton name={file.name} onClick={() => onRemoveDocument(file)} />
            </FileRow>
          ))}
        </FileRows>
      )}
    </section>
  );
}
