import { fileKey } from '../../files/chosen-files';
import { DropArea } from '../../files/DropZone';
import { FileButton } from '../../files/FileButton';
import { FileRow, FileRows } from '../../files/FileRow';
import { LinkButton } from '../../kit/Button';
import { fileSizeText } from '../../lib/formats/file-sizes';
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
        <FileRows label="Chosen files">
          {files.map((file) => (
            <FileRow key={fileKey(file)} name={file.name} size={fileSizeText(file.size)}>
              <LinkButton aria-label={`Remove ${file.name}`} onClick={() => onRemove(file)} className="tap text-xs">
                Remove
              </LinkButton>
            </FileRow>
          ))}
        </FileRows>
      )}
      <DropArea
        title={first ? 'Add more files' : 'Drag and drop files here'}
        hint={
          <>
            PDF, Word, PNG or JPEG{isWide ? '' : ' · or take a photo'} ·{' '}
            <span className="whitespace-nowrap">up to 25 MB each</span>
          </>
        }
        compact={Boolean(first)}
        isOver={isOver}
      >
        <FileButton
          label={first ? 'Select more' : 'Select files'}
          accept={ACCEPTED}
          multiple
          onFiles={onAdd}
          onChooser={onChooser}
        />
        {!isWide && <FileButton label="Take photo" accept="image/*" capture onFiles={onAdd} onChooser={onChooser} />}
      </DropArea>
    </>
  );
}
