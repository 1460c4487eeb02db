import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { FileButton } from '../files/FileButton';
import { FileRow, FileRows } from '../files/FileRow';
import { IconButton, SecondaryButton } from '../kit/Button';
import { fieldClass, TextArea } from '../kit/fields/Field';
import { NumberField } from '../kit/fields/NumberField';
import { PlusIcon, XIcon } from '../kit/icons';
import { Note } from '../kit/Note';
import { MAX_BILL_FILES, READABLE_BILL_FILES } from './bill-files';
import { type BillLine, newBillLine, totalOf } from './bill-form';
import { FormBox } from './FormBox';
import type { BillEditor } from './use-bill-form';

const COLUMNS = 'grid grid-cols-[minmax(0,1fr)_7.5rem_1.75rem] items-center gap-x-1.5 sm:gap-x-2';

export function LinesBox({ form: { lines }, change, files, running, ...editor }: BillEditor) {
  const list = useRef<HTMLDivElement>(null);
  const addButton = useRef<HTMLButtonElement>(null);
  function addLine() {
    flushSync(() => change({ lines: [...lines, newBillLine()] }));
    list.current?.lastElementChild?.querySelector('input')?.focus();
  }
  function removeLine(line: BillLine) {
    change({ lines: lines.filter((other) => other !== line) });
    addButton.current?.focus({ preventScroll: true });
  }
  const total = (
    <p className="figures text-ink-2">
      USD <span className="font-semibold text-ink text-lg">{totalOf(lines)}</span>
    </p>
  );
  return (
    <FormBox title="Line items *" aside={total}>
      <div className="flex flex-wrap items-center gap-x-3 gap-y-1.5 rounded-md border border-edge border-dashed px-3 py-2.5">
        <FileButton
          label="Upload to fill lines"
          className="tap"
          accept={READABLE_BILL_FILES}
          busy={running === 'reading'}
          disabled={running !== undefined || files.length >= MAX_BILL_FILES}
          onFiles={([file]) => editor.uploadAndFillLines(file)}
        >
          {running === 'reading' ? 'Reading…' : undefined}
        </FileButton>
        <p className="text-ink-3 text-xs">PDF, Word (.docx), image, or Excel</p>
      </div>
      {editor.extractionNote && <Note role="alert">{editor.extractionNote}</Note>}
      <div ref={list} className="grid grid-cols-1 gap-2">
        <div aria-hidden="true" className={`${COLUMNS} caps text-ink-3`}>
          <span>Description</span>
          <span className="text-right">Amount</span>
        </div>
        {lines.map((line, at) => (
          <LineItemRow
            key={line.key}
            line={line}
            number={at + 1}
            onChange={(changes) => change({ lines: lines.with(at, { ...line, ...changes }) })}
            onRemove={lines.length > 1 ? () => removeLine(line) : undefined}
          />
        ))}
      </div>
      <SecondaryButton ref={addButton} className="tap justify-self-start" onClick={addLine}>
        <PlusIcon size={14} />
        Add line
      </SecondaryButton>
    </FormBox>
  );
}

type LineItemRowProps = {
  line: BillLine;
  number: number;
  onChange: (changes: Partial<BillLine>) => void;
  onRemove?: () => void;
};

const LineItemRow = ({ line: { description, amount }, number, onChange, onRemove }: LineItemRowProps) => (
  <div className={COLUMNS}>
    <input
      aria-label={`Description of line ${number}`}
      placeholder="What this line is for"
      className={`${fieldClass} text-ellipsis`}
      value={description}
      onChange={(event) => onChange({ description: event.target.value })}
    />
    <NumberField
      aria-label={`Amount of line ${number}`}
      prefix="$"
      decimals={2}
      placeholder="0.00"
      className="*:text-right"
      value={amount}
      onChange={(amount) => onChange({ amount })}
    />
    <IconButton name="Remove line" className="size-7" disabled={!onRemove} onClick={onRemove}>
      <XIcon size={16} />
    </IconButton>
  </div>
);

export function FilesBox({ form, change, files, running, readFileId, ...editor }: BillEditor) {
  const isBusy = running !== undefined;
  return (
    <FormBox>
      <TextArea
        label="Additional note"
        placeholder="Anything else to include on the bill"
        rows={3}
        value={form.notes}
        onChange={(event) => change({ notes: event.target.value })}
      />
      <div className="flex items-center justify-between gap-3">
        <div className="text-xs">
          <p className="font-medium">Supporting documents</p>
          <p className="text-ink-3">Optional · 10 MB · 8 files{files.length > 0 && ` · ${files.length} attached`}</p>
        </div>
        <FileButton
          multiple
          label={files.length > 0 ? 'Add more' : 'Attach files'}
          className="tap"
          busy={running === 'attaching'}
          disabled={isBusy || files.length >= MAX_BILL_FILES}
          onFiles={editor.attachBillFiles}
        >
          {running === 'attaching' ? 'Uploading…' : undefined}
        </FileButton>
      </div>
      {files.length > 0 && (
        <FileRows label="Supporting documents">
          {files.map((file) => (
            <FileRow key={file.id} name={file.filename}>
              <SecondaryButton
                size="sm"
                className="tap"
                busy={readFileId === file.id}
                disabled={isBusy}
                onClick={() => editor.fillLinesFromFile(file)}
              >
                {readFileId === file.id ? 'Reading…' : 'Fill lines'}
              </SecondaryButton>
              <IconButton
                name={`Remove ${file.filename}`}
                className="size-7"
                disabled={isBusy}
                onClick={() => editor.removeAttachedFile(file)}
              >
                <XIcon size={16} />
              </IconButton>
            </FileRow>
          ))}
        </FileRows>
      )}
    </FormBox>
  );
}
