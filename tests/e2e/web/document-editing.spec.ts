import type { Locator, Page } from '@playwright/test';
import { unzipSync, zipSync } from 'fflate';
import { DOCX, docx } from '../../../stand-in/files/make-docx.ts';
import { makePdf } from '../../../stand-in/files/make-pdf.ts';
import { expectAccessible } from '../accessibility';
import { expect, pressEnter, signIn, test } from '../base';
import { setUpTwoStep } from '../two-step';

test.use({ viewport: { width: 1440, height: 900 } });

async function openDocument(page: Page, email: string, name: string) {
  await page.goto('/app/documents');
  await signIn(page, email);
  await page.getByLabel('Search documents').fill(name);
  await page.getByText(name, { exact: true }).first().click();
  await expect(page.getByRole('heading', { name, level: 1 })).toBeVisible();
}

/** Whether the top tenth of a page image has anything dark on it. */
const hasInkAtTop = (picture: Locator) =>
  picture.evaluate(async (image: HTMLImageElement) => {
    await image.decode();
    const width = image.naturalWidth;
    const height = Math.round(image.naturalHeight / 10);
    const canvas = new OffscreenCanvas(width, height).getContext('2d');
    canvas?.drawImage(image, 0, 0);
    return canvas?.getImageData(0, 0, width, height).data.some((level) => level < 128);
  });

test('a PDF is uploaded, found in its client’s folder, and a line of it is covered', async ({
  page,
  email,
  trouble,
}) => {
  const name = 'Osterby Books agreement.pdf';
  const buffer = Buffer.from(makePdf(['Account 12345678', '', '', '', 'Terms', '\f', 'Signatures']));
  await page.goto('/app/');
  await signIn(page, email);
  await page.getByRole('button', { name: 'New document' }).click();
  const assistant = page.getByRole('dialog', { name: 'New document' });
  await assistant.getByRole('button', { name: /^Upload/ }).click();
  await assistant.locator('input[type=file]').first().setInputFiles({ name, mimeType: 'application/pdf', buffer });
  await pressEnter(assistant.getByRole('button', { name: 'Continue' }));
  await assistant.getByRole('button', { name: /^Other/ }).click();
  await pressEnter(assistant.getByRole('button', { name: 'Continue' }));
  await pressEnter(assistant.getByRole('button', { name: 'Create document' }));
  await expect(page.getByRole('heading', { name, level: 1 })).toBeVisible();

  await page.goto('/app/documents');
  await page.getByText('Osterby Books', { exact: true }).first().click();
  await page.getByText(name, { exact: true }).first().click();
  const preview = (number: number) => page.getByRole('img', { name: `Page ${number} of ${name}` });
  await expect(preview(2)).toBeAttached();
  expect(await hasInkAtTop(preview(1))).toBe(true);
  await expectAccessible(page);

  await page.getByRole('button', { name: 'Edit', exact: true }).click();
  const editor = page.getByRole('dialog', { name: `Edit · ${name}` });
  const save = editor.getByRole('button', { name: 'Save' });
  await expect(save).toBeDisabled();
  const sheet = (await editor.getByRole('img', { name: 'Page 1' }).boundingBox()) ?? {
    x: 0,
    y: 0,
    width: 0,
    height: 0,
  };
  async function draw(top: number) {
    await page.mouse.move(sheet.x + sheet.width * 0.05, sheet.y + sheet.height * top);
    await page.mouse.down();
    await page.mouse.move(sheet.x + sheet.width * 0.6, sheet.y + sheet.height * (top + 0.05), { steps: 3 });
    await page.mouse.up();
  }
  await draw(0.05);
  await expectAccessible(page);
  // A text is as large as it will be in the file: 12 points on a page of 612.
  await editor.getByRole('button', { name: 'Text', exact: true }).click();
  await draw(0.3);
  const size = await editor.getByLabel('Text field').evaluate((field) => getComputedStyle(field).fontSize);
  expect(Number.parseFloat(size)).toBeCloseTo((12 / 612) * sheet.width, 0);

  await trouble('/files/*/pdf-edit', { status: 500, detail: 'Out of order.' });
  await save.click();
  await expect(editor.getByRole('alert')).toHaveText('Out of order.');
  await trouble('/files/*/pdf-edit', 'lost');
  await pressEnter(save);
  await expect(page.getByText('· Version 2')).toBeVisible();
  expect(await hasInkAtTop(preview(1))).toBe(false);
  expect(await hasInkAtTop(preview(2))).toBe(true);

  await page.getByRole('tab', { name: 'Versions 2' }).click();
  await page.getByRole('button', { name: /^Version 1/ }).click();
  await expect(page.getByText('· Version 1')).toBeVisible();
  expect(await hasInkAtTop(preview(1))).toBe(true);
});

test('a Word file is edited in the office editor and opens as its new version', async ({ page, email, trouble }) => {
  await openDocument(page, email, 'Mutual NDA.docx');
  const text = page.frameLocator('iframe[title=Stand-in]').getByRole('textbox');
  await expect(text).not.toBeEditable();
  await page.setViewportSize({ width: 1000, height: 900 });
  await page.getByRole('button', { name: 'Edit', exact: true }).click();
  const editor = page.getByRole('dialog', { name: 'Mutual NDA.docx' });
  await expect(editor.getByText('Edits save when you click Done')).toBeVisible();
  await editor.getByRole('button', { name: 'Done' }).press('Tab');
  await expect(text).toBeFocused();
  await text.fill('Both sides');

  await trouble('/files/*/editor-forcesave', { status: 500, detail: 'Out of order.' });
  await editor.getByRole('button', { name: 'Done' }).click();
  await expect(editor.getByRole('alert')).toHaveText('Out of order.The latest changes may not be stored.');
  await expect(editor.getByRole('button', { name: 'Close anyway' })).toBeVisible();
  await text.fill('Both sides keep quiet.');
  await pressEnter(editor.getByRole('button', { name: 'Done' }));
  await expect(editor).toBeHidden({ timeout: 15_000 });
  await expect(page.getByText(/Version 2$/).first()).toBeVisible();
  await expect(text).toHaveValue('Both sides keep quiet.');
});

test('a turned tablet keeps what the other party has typed into an agreement', async ({ page, email, lastMessage }) => {
  await openDocument(page, email, 'Mutual NDA.docx');
  await page.getByRole('button', { name: 'Ask for review' }).click();
  await page.getByLabel('Emails').fill(`noor-${email}`);
  await page.keyboard.press('Enter');
  await page.getByText(/^We emailed/).waitFor();
  await page.goto(await lastMessage(`noor-${email}`));
  const text = page.frameLocator('iframe[title=Stand-in]').getByRole('textbox');
  await text.fill('Both sides keep quiet.');

  await page.setViewportSize({ width: 900, height: 1200 });
  await expect(text).toBeHidden();
  const open = page.getByRole('button', { name: 'Open document editor' });
  await open.click();
  const editor = page.getByRole('dialog', { name: 'Mutual NDA.docx' });
  await expect(editor).toBeFocused();
  await expect(text).toHaveValue('Both sides keep quiet.');
  await expectAccessible(page);
  await page.keyboard.press('Tab');
  await expect(editor.getByRole('button', { name: 'Close' })).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(open).toBeFocused();

  await page.setViewportSize({ width: 1200, height: 900 });
  await expect(text).toHaveValue('Both sides keep quiet.');
  await text.fill('Both sides keep quiet for a year.');
  await page.getByRole('button', { name: 'Save edits' }).click();
  await expect(page.getByText('Your turn to review · v2')).toBeVisible();
  await expect(text).toHaveValue('Both sides keep quiet for a year.');
});

test('a sensitive document opens only on request, and its new version never goes to the storage', async ({
  page,
  email,
}) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await page.goto('/app/');
  await signIn(page, email);
  await press('Set it up');
  await setUpTwoStep(page);
  await page.getByRole('complementary').getByText('Documents', { exact: true }).click();
  await page.getByRole('searchbox', { name: 'Search documents' }).fill('Rate card');
  await page.getByText('Rate card.pdf', { exact: true }).first().click();
  const firstPage = page.getByRole('img', { name: /^Page 1 of/ });
  await expect(firstPage).toBeVisible();

  await press('Mark sensitive');
  await expect(page.getByText('Opening it is recorded in the audit log.')).toBeVisible();
  await expect(firstPage).toBeHidden();
  await expectAccessible(page);
  await press('Open document');
  await expect(firstPage).toBeVisible();

  const uploads: string[] = [];
  page.on('request', (request) => uploads.push(...(/upload-\w+/.exec(request.url()) ?? [])));
  await page.getByRole('tab', { name: /^Versions/ }).click();
  const file = { name: 'Rates.pdf', mimeType: 'application/pdf', buffer: Buffer.from(makePdf(['New rates'])) };
  await page.getByRole('tabpanel').locator('input').setInputFiles(file);
  await expect(page.getByRole('heading', { name: 'Rates.pdf', level: 1 })).toBeVisible();
  expect(uploads).toEqual(['upload-sensitive']);
  await expect(page.getByRole('button', { name: 'Open document' })).toBeVisible();

  await press('Unmark sensitive');
  await press('Unmark');
  await expect(firstPage).toBeVisible();
});

const LINKS = {
  web: 'HTTPS://example.com/terms',
  mail: 'mailto:kim@example.com',
  relative: '/terms',
  script: 'javascript:alert(1)',
  phone: 'tel:123',
  data: 'data:text/html,x',
};

/** A Word file with a link for each of `LINKS`, whose own style rules ask for a script and for an event handler. */
function hostileWordFile() {
  const parts = unzipSync(docx(['# Heading', 'LINKS']));
  const field = (type: string) => `<w:r><w:fldChar w:fldCharType="${type}"/></w:r>`;
  const links = Object.entries(LINKS).map(
    ([label, address]) =>
      `<w:p>${field('begin')}<w:r><w:instrText> HYPERLINK "${address}" </w:instrText></w:r>${field('separate')}<w:r><w:t>${label}</w:t></w:r>${field('end')}</w:p>`,
  );
  const styled = (style: string, text: string) =>
    `<w:p><w:pPr><w:pStyle w:val="${style}"/></w:pPr><w:r><w:t>${text}</w:t></w:r></w:p>`;
  const body = [...links, styled('Run', 'alert(1)'), styled('Trap', 'Trap')].join('');
  const xml = Buffer.from(parts['word/document.xml'] ?? []).toString();
  return zipSync({
    ...parts,
    'word/document.xml': Buffer.from(xml.replace('</w:body>', `${body}</w:body>`)),
    'mammoth/style-map': Buffer.from("p.Run => script:fresh\np.Trap => h6[onclick='alert(1)']:fresh"),
  });
}

test('a Word file that the viewer can’t show is shown as text, cleaned', async ({ page, email }) => {
  await page.route('**/editor-config*', (route) => route.fulfill({ status: 503, json: { detail: 'No server' } }));
  await openDocument(page, email, 'Mutual NDA.docx');
  await expect(page.getByText('Rich preview unavailable (No server). Showing a simplified text view.')).toBeVisible();
  await page.getByRole('tab', { name: /^Versions/ }).click();
  const buffer = Buffer.from(hostileWordFile());
  await page.getByRole('tabpanel').locator('input').setInputFiles({ name: 'Links.docx', mimeType: DOCX, buffer });

  const article = page.getByRole('article');
  await expect(article.getByRole('heading', { name: 'Heading', level: 1 })).toBeVisible();
  await expect(article.locator('a')).toHaveText(Object.keys(LINKS));
  await expect(article.locator('a[href]')).toHaveText(['web', 'mail', 'relative']);
  await expect(article.locator('a[target=_blank][rel~=noopener]')).toHaveText(['web', 'mail', 'relative']);
  await expect(article.getByRole('heading', { name: 'Trap', level: 6 })).toBeVisible();
  await expect(article.locator('script, [onclick]')).toHaveCount(0);
});
