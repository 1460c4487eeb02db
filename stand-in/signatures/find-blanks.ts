/*
 * Turns the text lines of a generated PDF into signature fields. The file is cut at each
 * `endstream`, and the index of a piece serves as the page number. Estimated letter widths then
 * place each field where its underscores begin, in percent of the page.
 */
import { defaultFieldSize, type FieldType } from '../../src/esign/signature-fields.ts';
import type { SignatureField } from '../../src/esign/signature-records.ts';

const TYPES: Record<string, FieldType | undefined> = { Signature: 'signature', Date: 'date', Name: 'name' };

function widthOfSign(sign: string) {
  if (sign === '_') return 6.12;
  return /[ :.il]/.test(sign) ? 3 : 5.6;
}
/** The approximate width of a text in 11-point Helvetica, in points. */
const widthOf = (text: string) => [...text].reduce((sum, sign) => sum + widthOfSign(sign), 0);

/** Finds blanks such as "Signature: ____" in a PDF that `makePdf` wrote. Other files have none that it can read. */
export function findBlanks(pdf: Uint8Array, documentId: number, nextId: () => number): SignatureField[] {
  const pages = Buffer.from(pdf).toString('latin1').split('endstream');
  return pages.flatMap((content, page) => {
    let section = '';
    return [...content.matchAll(/\/Plain 11 Tf (\d+) (\d+) Td \((.*)\) Tj/g)].flatMap(
      ([, left, baseline, line = '']) => {
        // Holds for the following lines, until another such line or the next page.
        if (line.startsWith('For ')) section = line;
        return [...line.matchAll(/([A-Z][a-z ]*): (_{4,})/g)].map(({ 1: label = '', 2: blank = '', index }) => {
          const field_type = TYPES[label] ?? 'text';
          const { height } = defaultFieldSize(field_type);
          // The 2 covers the colon and space between label and blank.
          const x = (Number(left) + widthOf(line.slice(0, index + label.length + 2))) / 6.12;
          // PDF heights count from the bottom, `y` from the top: baseline 400 gives 100 - 396 /
          // 7.92 = 50, less the height.
          const y = 100 - (Number(baseline) - 4) / 7.92 - height;
          return {
            id: nextId(),
            request_file_id: documentId,
            page,
            x,
            y,
            width: widthOf(blank) / 6.12,
            height,
            field_type,
            label,
            section,
          };
        });
      },
    );
  });
}
