import { useEffect, useRef, useState } from 'react';
import { FileButton } from '../../../files/FileButton';
import { SecondaryButton } from '../../../kit/Button';
import { SegmentedControl } from '../../../kit/fields/choices';
import { FormError, TextArea } from '../../../kit/fields/Field';
import { textIn } from '../../../lib/formats/text-file';
import { isSignOf } from '../../../state/currencies';
import type { SetLines } from '../editor';
import { appendLines, type ImportedSheet, parseLineItems } from './line-import';

const MODES = [
  { id: 'append', label: 'Append' },
  { id: 'replace', label: 'Replace' },
] as const;
const SAMPLE = 'Item ID\tDescription\tQty\tPrice\nDESIGN\tLogo design\t1\t1200\nSETUP\tSetup & handling\t1\t20';
const NO_WORKBOOKS =
  'Excel binary files aren’t read in-browser yet. Open the sheet, copy the rows, and paste here — or export as CSV.';

type LineImportProps = {
  /** The invoice's currency. */
  currency: string;
  taxExempt: boolean;
  isOpen: boolean;
  onImported: () => void;
  setLines: SetLines;
};

/** What the imported sheet says otherwise than the invoice. The invoice may still change. */
function differences({ currency, hasTaxes }: ImportedSheet, invoice: Pick<LineImportProps, 'currency' | 'taxExempt'>) {
  const isOtherCurrency = currency && !isSignOf(currency, invoice.currency);
  return [
    isOtherCurrency && `The prices are in ${currency}, but this invoice is in ${invoice.currency}.`,
    hasTaxes && invoice.taxExempt && 'The sheet has taxes, but this invoice is tax exempt.',
  ].filter((difference) => typeof difference === 'string');
}

/** Turns pasted rows or a CSV file into lines. Refused rows stay in sight after closing, so that none goes unnoticed. */
export function LineImport({ currency, taxExempt, isOpen, onImported, setLines }: LineImportProps) {
  const [text, setText] = useState('');
  const [errors, setErrors] = useState<string[]>([]);
  /** What was imported and has not been replaced since. */
  const [sheet, setSheet] = useState<ImportedSheet>({});
  const [mode, setMode] = useState<'append' | 'replace'>('append');
  const told = useRef<HTMLDivElement>(null);
  // What an import says may lie below the edge, and a refused one would seem to do nothing.
  useEffect(() => {
    if (errors.length > 0) told.current?.scrollIntoView({ block: 'nearest' });
  }, [errors]);

  function importLineItems(source: string) {
    const { lines, errors, currency, hasTaxes } = parseLineItems(source);
    setErrors(errors);
    setText(lines.length > 0 ? '' : source);
    if (lines.length === 0) return;
    const staying = mode === 'append' ? sheet : {};
    setSheet({ currency: currency ?? staying.currency, hasTaxes: hasTaxes || staying.hasTaxes });
    setLines((now) => (mode === 'replace' ? lines : appendLines(now, lines)));
    // The next sheet must not take the place of this one unasked.
    setMode('append');
    onImported();
  }
  function upload([file]: [File, ...File[]]) {
    if (/\.xlsx?$/i.test(file.name)) setErrors([NO_WORKBOOKS]);
    else textIn(file).then(importLineItems, () => setErrors(['Could not read that file.']));
  }

  const messages = [...differences(sheet, { currency, taxExempt }), ...errors];
  return (
    <>
      {isOpen && (
        <div className="grid gap-3 rounded-lg bg-sunken p-3">
          <TextArea
            label="Rows to import"
            hint="Paste from Excel (Tab-separated) or upload a CSV. Columns: Item ID, Description, Qty, Price — header row optional."
            autoFocus
            rows={4}
            placeholder={SAMPLE}
            value={text}
            onChange={({ target }) => setText(target.value)}
          />
          <div className="flex flex-wrap items-center gap-2">
            <SegmentedControl options={MODES} value={mode} onChange={setMode} />
            <SecondaryButton className="sm:ml-auto" disabled={!text.trim()} onClick={() => importLineItems(text)}>
              Import rows
            </SecondaryButton>
            <FileButton label="Upload CSV" accept=".csv,.tsv,.txt,.xlsx,.xls" onFiles={upload} />
          </div>
        </div>
      )}
      {messages.length > 0 && (
        <div ref={told}>
          <FormError>
            <span className="block max-h-48 overflow-y-auto whitespace-pre-line">{messages.join('\n')}</span>
          </FormError>
        </div>
      )}
    </>
  );
}
