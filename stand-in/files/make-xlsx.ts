/*
 * Builds a minimal spreadsheet in memory: rows become cells of one sheet, zipped with the parts
 * that lead a reader to it. Numbers stay numbers, while texts are escaped and have their control
 * characters turned into spaces. The path runs from the package to the workbook and from there to
 * the sheet, so the part names and relationship targets must change together.
 */
import { zipSync } from 'fflate';

export const XLSX = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

const SCHEMAS = 'http://schemas.openxmlformats.org';
const SHEETS = `xmlns="${SCHEMAS}/spreadsheetml/2006/main"`;
/**
 * Serves both as the namespace of "r:" in the workbook and as the start of each relationship type.
 */
const RELATIONS = `${SCHEMAS}/officeDocument/2006/relationships`;

// A text is stored as a text cell, so a name that starts with "=" never becomes a formula.
const cell = (value: string | number) =>
  typeof value === 'number'
    ? `<c><v>${value}</v></c>`
    : `<c t="inlineStr"><is><t>${value
        .replace(/&/g, '&amp;')
        .replace(/</g, '&lt;')
        .replace(/\p{Cc}/gu, ' ')}</t></is></c>`;

/**
 * Each relationships part holds a single link with the id "a", which the workbook's r:id names. A
 * target is relative to the folder of the part that it belongs to, hence "xl/workbook.xml" from
 * the root but "sheet.xml" from the workbook.
 */
const linkTo = (type: string, target: string) =>
  Buffer.from(
    `<Relationships xmlns="${SCHEMAS}/package/2006/relationships"><Relationship Id="a" Type="${RELATIONS}/${type}" Target="${target}"/></Relationships>`,
  );

/** A spreadsheet file with one sheet of these rows. */
export const xlsx = (rows: (string | number)[][]): Uint8Array =>
  zipSync({
    '[Content_Types].xml': Buffer.from(
      `<Types xmlns="${SCHEMAS}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="${XLSX}.main+xml"/><Override PartName="/xl/sheet.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.worksheet+xml"/></Types>`,
    ),
    '_rels/.rels': linkTo('officeDocument', 'xl/workbook.xml'),
    'xl/_rels/workbook.xml.rels': linkTo('worksheet', 'sheet.xml'),
    'xl/workbook.xml': Buffer.from(
      `<workbook ${SHEETS} xmlns:r="${RELATIONS}"><sheets><sheet name="Report" sheetId="1" r:id="a"/></sheets></workbook>`,
    ),
    'xl/sheet.xml': Buffer.from(
      `<worksheet ${SHEETS}><cols><col min="1" max="8" width="24" customWidth="1"/></cols><sheetData>${rows.map((row) => `<row>${row.map(cell).join('')}</row>`).join('')}</sheetData></worksheet>`,
    ),
  });
