/*
 * Inspects and edits the HTML of custom invoice layouts and turns them into a preview. The
 * functions share no mutable state: they take a string, parse it into a detached document when
 * they need its regions, and return a string or plain data. Saving uses the removal of hidden
 * regions, and the check for required fields guards the switching off of a region. The preview
 * takes another path, through cleaning, two filling passes and a fallback word, and adds sample
 * addresses last.
 */
import { type PaperPreviewValues, SAMPLE_BILL_TO, SAMPLE_SHIP_TO } from './sample-invoice';

// A custom layout is HTML whose regions carry `data-region`, and whose fields are placeholders such as {{due_date}}.

const PAPER_REGIONS = new Map([
  ['logo', 'Logo'],
  ['address', 'Address'],
  ['bill_to', 'Bill to'],
  ['ship_to', 'Ship to'],
  ['note', 'Note'],
  ['payment_terms', 'Payment terms'],
  ['tax', 'Tax'],
  ['discount', 'Discount'],
  ['column_description', 'Description'],
  ['column_qty', 'Qty'],
  ['column_price', 'Price'],
  ['column_amount', 'Amount'],
  ['column_sku', 'Item ID'],
  ['column_discount', 'Line discount'],
  ['column_tax', 'Line tax'],
]);
/**
 * One of these in a region is enough to make it required. There is no `g` flag, so repeated `test`
 * calls keep no position between regions.
 */
const REQUIRED_PAPER_PLACEHOLDERS = /\{\{(customer_name|invoice_number|due_date|line_items|invoice_total)\}\}/;

/**
 * Already HTML because of the line breaks, so it must enter the placeholder table without
 * escaping.
 */
const SAMPLE_BILL_TO_ADDRESS = SAMPLE_BILL_TO.join('<br>');
const SAMPLE_SHIP_TO_ADDRESS = SAMPLE_SHIP_TO.join('<br>');
const EMPTY_PICTURE = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA=';
/**
 * The `!important` rules beat sizes written inline in a layout, so a logo is scaled to its region
 * without being distorted.
 */
const LOGO_FIT_STYLE = `<style>
[data-region="logo"]{display:flex;align-items:center;justify-content:flex-start;overflow:hidden;min-width:0;min-height:0}
[data-region="logo"] img{width:100%!important;height:100%!important;max-width:100%!important;max-height:100%!important;
min-width:0!important;min-height:0!important;object-fit:contain!important;object-position:left center!important}
</style>`;

/**
 * The ampersand has to go first. Otherwise the `&` of a fresh `&lt;` would be escaped again and
 * show up as text.
 */
const escapeHtml = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;');

const parse = (html: string) => new DOMParser().parseFromString(html, 'text/html');
/**
 * The parser moves a leading style element into the head, so the body alone would lose the
 * layout's styling. Other head content is not written back.
 */
const serialise = ({ head, body }: Document) =>
  [...head.querySelectorAll('style')].map(({ outerHTML }) => outerHTML).join('') + body.innerHTML;
/**
 * The result is an array fixed at the time of the call, so callers may remove or rewrite elements
 * while looping. `text` is likewise the text from before such changes.
 */
const regionsIn = (page: Document) =>
  [...page.querySelectorAll('[data-region]')].map((element) => ({
    element,
    id: element.getAttribute('data-region') ?? '',
    text: element.textContent.replace(/\s+/g, ' ').trim(),
  }));

export function removeHiddenRegions(html: string, hidden: readonly string[]) {
  // Returns the very same string, since parsing and writing back could alter markup that nobody
  // asked to change.
  if (hidden.length === 0) return html;
  const page = parse(html);
  for (const { element, id } of regionsIn(page)) if (hidden.includes(id)) element.remove();
  return serialise(page);
}

export const presentRegions = (html: string) => new Set(regionsIn(parse(html)).map(({ id }) => id));

/** Whether a region holds a field that every invoice needs. */
export const isRegionRequired = (html: string, region: string) =>
  regionsIn(parse(html)).some(({ id, text }) => id === region && REQUIRED_PAPER_PLACEHOLDERS.test(text));

/** The known regions, then the layout's others. A column is named by its heading in the preview. */
export function regionSwitches(preview: string, present: Set<string>) {
  // Rows may carry the same column ids as the headings, so only `th` elements can supply a name.
  const headings = regionsIn(parse(preview)).filter(({ element, id }) => element.matches('th') && /^column_/.test(id));
  // The set keeps the first place of an id, so known regions stay in front and a repeated one gets
  // a single switch. An id without heading or known label, such as `thank_you`, becomes 'thank
  // you'.
  return [...new Set([...PAPER_REGIONS.keys(), ...present])].map((id) => ({
    id,
    label: headings.find((heading) => heading.id === id)?.text || PAPER_REGIONS.get(id) || id.replaceAll('_', ' '),
  }));
}

/** The HTML for each placeholder. */
function placeholderTable(values: PaperPreviewValues) {
  const { invoice_number: number, invoice_total: total } = values;
  const texts = {
    ...values,
    company_logo: values.company_logo || EMPTY_PICTURE,
    line_items: 'Design',
    line_qty: '1',
    line_sku: 'SKU-1001',
    line_amount: total,
    line_items_2: 'Support',
    line_qty_2: '2',
    line_sku_2: 'SKU-1002',
    line_amount_2: total,
    line_discount: '0.00',
    line_tax: '0.00',
    line_discount_2: '0.00',
    line_tax_2: '0.00',
  };
  const link = '<a href="#" style="color:#1d4ed8;text-decoration:underline">here</a>';
  // A map finds just its own keys, so `{{constructor}}` counts as unknown instead of reaching an
  // inherited property. The last three entries are markup, so any value inside them is escaped on
  // its own.
  return new Map([
    ...Object.entries(texts).map(([name, text]) => [name, escapeHtml(text)] as const),
    ['bill_to_address', SAMPLE_BILL_TO_ADDRESS],
    ['ship_to_address', SAMPLE_SHIP_TO_ADDRESS],
    ['payment_link', `To pay invoice ${escapeHtml(number)} for ${escapeHtml(total)}, click ${link}.`],
  ]);
}

/** An address block without a digit holds no address yet. */
function fillSampleAddresses(html: string) {
  const page = parse(html);
  for (const { element, id, text } of regionsIn(page)) {
    // Runs after the filling, so a block whose placeholder brought '410 Alder Street' has digits
    // and is left alone, while one that says just 'To' gets a sample address.
    if ((id !== 'bill_to' && id !== 'ship_to') || /\d/.test(text)) continue;
    if (text) element.innerHTML += `<br>${SAMPLE_BILL_TO_ADDRESS}`;
    else element.innerHTML = id === 'bill_to' ? SAMPLE_BILL_TO_ADDRESS : SAMPLE_SHIP_TO_ADDRESS;
  }
  return serialise(page);
}

/** The layout with sample values. Removing scripts here only tidies up: the sandboxed frame is what keeps it safe. */
export function renderPaperPreview(html: string, values: PaperPreviewValues) {
  const table = placeholderTable(values);
  // The replacement is a function, so `$&` in a note is inserted literally. An unknown name stays
  // as written until the last step turns it into 'Sample'.
  const fill = (text: string) => text.replace(/\{\{(\w+)\}\}/g, (written, name) => table.get(name) ?? written);
  const tidy = html
    .replace(/<script\b.*?<\/script>/gis, '')
    .replace(/(?<!\s)\s+on\w+\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+)/gi, '');
  // The second pass fills the placeholders that a value, such as the note, has brought in.
  return LOGO_FIT_STYLE + fillSampleAddresses(fill(fill(tidy)).replace(/\{\{\s*\w+\s*\}\}/g, 'Sample'));
}
