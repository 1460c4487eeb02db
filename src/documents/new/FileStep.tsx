import type { ChangeEvent } from 'react';
import { fileKey } from '../../files/chosen-files';
import { fileSizeText } from '../../files/local-file';
import { LinkButton, SecondaryButton } from '../../kit/Button';
import { FileTextIcon, UploadCloudIcon } from '../../kit/icons';
import { AssistantBubble } from './Bubbles';

const ACCEPTED =
  '.pdf,.doc,.docx,.png,.jpg,.jpeg,application/pdf,application/msword,application/vnd.openxmlformats-officedocument.wordprocessingml.document,image/png,image/jpeg';

type FileStepProps = {
  files: File[];
  isWide: boolean;
  /** Whether files are being dragged over the page. */
  isOver: boolean;
  onAdd: (files: File[]) => void;
  onRemove: (file: File) => void;
  /** Called when the system's file chooser opens. */
  onChooser: () => void;
};

/** Collects the files of the new document. */
export function FileStep({ files, isWide, isOver, onAdd, onRemove, onChooser }: FileStepProps) {
  const [first] = files;
  const got = files.length > 1 ? `${files.length} files` : first?.name;
  return (
    <>
      <AssistantBubble mood={first ? 'happy' : 'helping'}>
        {first
          ? `Got ${got}. Add more if you need to, then continue.`
          : 'Drop a PDF, Word doc, or image here — or select files below.'}
      </AssistantBubble>
      {first && (
        <ul aria-label="Chosen files" className="divide-y divide-line rounded-lg border border-line bg-panel">
          {files.map((file) => (
            <li key={fileKey(file)} className="flex min-h-11 items-center gap-3 px-3 py-2">
              <FileTextIcon size={16} className="shrink-0 text-ink-3" />
              <span className="min-w-0 flex-1 font-medium [overflow-wrap:anywhere]">{file.name}</span>
              <span className="figures shrink-0 text-ink-2 text-xs">{fileSizeText(file.size)}</span>
              <LinkButton aria-label={`Remove ${file.name}`} onClick={() => onRemove(file)} className="tap text-xs">
                Remove
              </LinkButton>
            </li>
          ))}
        </ul>
      )}
      <div
        className={`flex flex-col items-center rounded-lg border border-dashed px-4 text-center transition-colors ${first ? 'py-5' : 'py-9'} ${
          isOver ? 'border-accent bg-accent-soft' : 'border-field bg-panel'
        }`}
      >
        <UploadCloudIcon size={22} className={isOver ? 'text-accent-ink' : 'text-ink-3'} />
        <p className="mt-2 font-semibold text-base">{first ? 'Add more files' : 'Drag and drop files here'}</p>
        <p className="mt-0.5 text-ink-2 text-xs">
          PDF, Word, PNG or JPEG{isWide ? '' : ' · or take a photo'} ·{' '}
          <span className="whitespace-nowrap">up to 25 MB each</span>
        </p>
        <div className="mt-3 flex flex-wrap justify-center gap-2">
          <Chooser
            label={first ? 'Select more' : 'Select files'}
            {...{ onAdd, onChooser, accept: ACCEPTED, multiple: true }}
          />
          {!isWide && <Chooser label="Take photo" {...{ onAdd, onChooser, accept: 'image/*', capture: true }} />}
        </div>
      </div>
    </>
  );
}

type ChooserProps = {
  label: string;
  accept: string;
  multiple?: boolean;
  /** With `capture`, phones open the rear camera. */
  capture?: boolean;
  onAdd: (files: File[]) => void;
  onChooser: () => void;
};

function Chooser({ label, accept, multiple, capture, onAdd, onChooser }: ChooserProps) {
  const take = ({ currentTarget }: ChangeEvent<HTMLInputElement>) => {
    const files = [...(currentTarget.files ?? [])];
    currentTarget.value = ''; // Otherwise the same file could not be chosen again.
    onAdd(files);
  };
  return (
    <>
      <input
        type="file"
        hidden
        aria-label={label}
        {...{ accept, multiple }}
        capture={capture ? 'environment' : undefined}
        onChange={take}
      />
      <SecondaryButton
        onClick={({ currentTarget }) => {
          onChooser();
          (currentTarget.previousElementSibling as HTMLInputElement).click();
        }}
      >
        {label}
      </SecondaryButton>
    </>
  );
}
