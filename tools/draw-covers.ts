// node tools/draw-covers.ts: draws the articles' covers into public/blog/covers. Each shows its article's worked example.
import { readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { chromium } from '@playwright/test';
import { findBrowser } from './browser.mjs';
import { smallPng } from './small-png.ts';

/**
 * The path counts from the working directory, as does the covers' folder below, so the script has
 * to run from the project's root.
 */
const TOKENS = readFileSync('src/kit/tokens.css', 'utf8');
/** A token's first value is that of the light theme. */
const color = (role: string) => new RegExp(`--color-${role}: (#\\w+)`).exec(TOKENS)?.[1];

/**
 * Both parts are strings, because each drawing reads the second in its own way: ledger prints it
 * at the right edge, columns also takes its number, and steps sets it as a note under the label.
 */
type Row = [label: string, value: string];

/**
 * `fill` is the role of a color token, not a color. A radius of half the width turns a square into
 * a circle, which steps uses for its stations.
 */
const box = (x: number, y: number, width: number, height: number, fill: string, radius = 8) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${color(fill)}"/>`;
/**
 * `y` is the baseline, not the top of the letters. The words go into the markup as they stand, so
 * a < among them would open a tag.
 */
const text = (x: number, y: number, words: string, fill = 'ink', anchor = 'start', size = 30) =>
  `<text x="${x}" y="${y}" fill="${color(fill)}" text-anchor="${anchor}" font-size="${size}">${words}</text>`;
const title = (words: string) => `<g font-weight="600">${text(220, 196, words, 'ink', 'start', 46)}</g>`;
const rule = (y: number) => box(220, y, 760, 2, 'line', 0);

/** Lines of an invoice, with the last one highlighted. */
const ledger = (...rows: Row[]) =>
  rows.map(([label, value], at) => {
    // Rows are 92 high and start at 256, so the fourth begins at 532. A fifth would begin at 624
    // and its highlight would end at 712, below the picture's edge at 675.
    const y = 256 + at * 92;
    const isLast = at === rows.length - 1;
    const fill = isLast ? 'accent' : 'ink-2';
    // The highlight reaches 24 beyond the text on both sides, from 196 to 1004. It takes the place
    // of the last row's rule.
    const ground = isLast ? box(196, y + 4, 808, 84, 'accent-soft', 12) : rule(y);
    // SVG paints in document order, so the ground must come before the words that lie on it.
    return ground + text(220, y + 57, label, fill) + text(980, y + 57, value, fill, 'end');
  });

/** Columns as high as the numbers in their values. */
function columns(marked: number, ...rows: Row[]) {
  // Drops all but digits and points: '$10,800' becomes 10800, '$9.99' becomes 9.99 and '40%'
  // becomes 40.
  const sizes = rows.map(([, value]) => Number(value.replace(/[^\d.]/g, '')));
  // Each step includes a gap of 20 after its bar. With three rows a step is 260, and the last bar
  // ends at 220 + 780 - 20 = 980, level with the right end of the rules.
  const step = 780 / rows.length;
  return rows.map(([label, value], at) => {
    // The greatest value gets 240, and the others their share: $1,200 beside $14,400 gets 20. A
    // value of $0 still shows as a sliver of 4. At least one value must be above zero, or the
    // division yields NaN.
    const height = Math.max(4, Math.round((240 * (sizes[at] ?? 0)) / Math.max(...sizes)));
    // Starts at 210 instead of 220, because half of the gap has to come off: the first of three
    // bars spans 220 to 460, and its middle is 210 + 130 = 340.
    const middle = 210 + step * (at + 0.5);
    // Bars stand on 548 and grow upwards, so a greater height means a smaller y. `marked` counts
    // from 0, unlike `done` in steps.
    return (
      box(220 + step * at, 548 - height, step - 20, height, at === marked ? 'accent' : 'accent-line') +
      text(middle, 532 - height, value, 'ink', 'middle', 28) +
      text(middle, 596, label, 'ink-3', 'middle', 26)
    );
  });
}

/** Stations on a line, of which the first `done` are reached. */
function steps(done: number, ...rows: Row[]) {
  // The stations sit on both ends of the line, so there is one gap fewer than stations: four stand
  // at 290, 497, 703 and 910. It takes at least two rows, as one would divide by zero.
  const step = 620 / (rows.length - 1);
  const stations = rows.map(([label, note], at) => {
    const x = Math.round(290 + step * at);
    // A disc with a smaller one in the panel's color on top looks like a ring. Both are centered
    // on y = 386, as is the line, which is 6 high from 383.
    return (
      box(x - 24, 362, 48, 48, at < done ? 'accent' : 'accent-line', 24) +
      box(x - 10, 376, 20, 20, 'panel', 10) +
      text(x, 476, label, 'ink', 'middle') +
      text(x, 518, note, 'ink-3', 'middle', 26)
    );
  });
  // The lines come first, so that the stations cover them. The darker one ends at the last station
  // reached: with 2 of 3 done it is 310 long and stops at 600. `done` must be at least 1, or its
  // width turns negative.
  return [box(290, 383, 620, 6, 'accent-line'), box(290, 383, step * (done - 1), 6, 'accent'), ...stations];
}

const checks = (...labels: string[]) =>
  labels.map((label, at) => {
    const y = 256 + at * 92;
    const tick = `<path d="M231 ${y + 47}l8 8 15-16" fill="none" stroke="#fff" stroke-width="4" stroke-linecap="round"/>`;
    return rule(y) + box(220, y + 24, 44, 44, 'accent', 10) + tick + text(290, y + 57, label, 'ink-2');
  });

/**
 * Built as the module loads, so it must stay below TOKENS and the helpers that it calls.
 */
const SIGNATURE = [
  ...[760, 700, 480].map((width, at) => box(220, 256 + at * 38, width, 12, 'line')),
  `<path d="M240 520c50-30 100-130 70-130s-40 150-10 150 50-90 70-80-10 70 20 66 36-56 54-48 0 50 30 44 70-40 150-34" fill="none" stroke="${color('accent')}" stroke-width="6" stroke-linecap="round"/>`,
  rule(560),
  text(220, 604, 'Signed June 1', 'ink-3', 'start', 26),
  text(980, 604, 'Deposit $7,200', 'accent', 'end', 26),
];

// biome-ignore format: one cover a line
const COVERS: [ground: string, title: string, drawing: string[]][] = [
  ['accent', 'Payment plan', ledger(['Kickoff, 25%', '$12,000'], ['Findings, 35%', '$16,800'], ['Final report, 40%', '$19,200'], ['Contract', '$48,000'])],
  ['rail', 'Reminders', steps(2, ['May 17', '3 days before'], ['May 20', 'Due date'], ['May 27', '7 days after'])],
  ['accent-line', 'The one-hour test', checks('Enter the deal', 'Bill the first stage', 'Spoil the plan', 'Hand it to a colleague')],
  ['press', 'Service agreement', SIGNATURE],
  ['accent', 'From contract to payment', steps(4, ['Agree', 'Documents'], ['Plan', 'Projects'], ['Bill', 'Invoices'], ['Collect', 'Payments'])],
  ['rail', 'Three plans, by the month', columns(1, ['Free', '$0'], ['Business', '$9.99'], ['AI Business', '$24.99'])],
  ['press', 'Minutes spent on 24 bills', columns(0, ['Collecting', '144'], ['Approving', '120'], ['Paying', '48'])],
  ['accent-line', 'Where is the limit?', checks('Invoices a month', 'Clients', 'Users', 'Payment fees')],
  ['accent', 'Build, then support', columns(2, ['Jan', '$10,800'], ['Feb', '$0'], ['Mar', '$14,400'], ['Apr', '$10,800'], ['May', '$1,200'], ['Jun', '$1,200'])],
  ['rail', 'Open invoices by age', columns(2, ['Not yet due', '$50,000'], ['Up to a month late', '$22,000'], ['Older', '$12,000'])],
  ['accent-line', 'One trip, three totals', ledger(['Spent', '$880'], ['Reimbursed', '$460'], ['Meals, not billable', '$86'], ['Billed to the client', '$794'])],
  ['press', 'Billing and the books', steps(2, ['Issue', 'The invoice'], ['Sync', 'To the books'], ['Compare', 'At month end'])],
  ['accent', 'One client’s October', ledger(['Retainer', '$6,000'], ['Campaign', '$7,500'], ['Media budget', '$10,000'], ['Left after outside costs', '$10,700'])],
  ['rail', 'The fee by phase', columns(2, ['Schematic', '15%'], ['Design', '20%'], ['Documents', '40%'], ['Bidding', '5%'], ['Site', '20%'])],
  ['press', 'Days lost at each handover', columns(2, ['Signing', '12'], ['Start', '6'], ['Drafting', '14'], ['Approval', '5'], ['Paid late', '7'])],
  ['accent-line', 'Does it add up?', ledger(['Deposit', '$5,000'], ['First installment, less deposit', '$15,000'], ['Second installment', '$20,000'], ['Fee', '$40,000'])],
  ['rail', 'Half an hour of security', checks('One account each', 'Two-step verification', 'Narrow roles', 'Sensitive documents marked')],
  ['accent', 'Your first engagement', steps(3, ['Client', 'Created'], ['Project', 'Planned'], ['Invoice', 'Sent'], ['Payment', 'Due Nov 17'])],
];

const fontFile = import.meta.resolve(
  '@fontsource-variable/hanken-grotesk/files/hanken-grotesk-latin-wght-normal.woff2',
);
/**
 * The font travels inside the page as a data URL, so the page needs no server to load it.
 */
const font = readFileSync(fileURLToPath(fontFile), 'base64');
const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--disable-lcd-text'] });
const page = await browser.newPage({ viewport: { width: 1200, height: 675 } });
// The position in COVERS gives the file its number, from 01.png on, so a cover put in the middle
// renames all that follow. The covers share one browser page and must be drawn one after another.
for (const [at, [ground, heading, drawing]] of COVERS.entries()) {
  await page.setContent(`
    <style>@font-face { font-family: H; font-weight: 100 900; src: url(data:font/woff2;base64,${font}) }</style>
    <body style="margin: 0; font: 500 1em H; background: ${color(ground)}">
    <svg width="1200" height="675" display="block">${box(150, 90, 900, 620, 'panel', 24)}${title(heading)}${drawing.join('')}</svg>`);
  // Setting the content doesn't ensure that the font is ready. Without this wait, a cover could
  // show a fallback font.
  await page.evaluate(() => document.fonts.ready);
  writeFileSync(`public/blog/covers/${String(at + 1).padStart(2, '0')}.png`, await smallPng(page));
}
await browser.close();
