import { fileURLToPath } from 'node:url';
import type { Page } from '@playwright/test';
import babel from '@rolldown/plugin-babel';
import { reactCompilerPreset } from '@vitejs/plugin-react';
import { build } from 'vite';
import { expectAccessible } from '../accessibility';
import { expect, test } from '../base';
import type { EditorPage } from '../email-editor-page';

declare const editorPage: EditorPage;

// Editing and HTML parsing need a real browser, so these tests run the editor on a bare page without the site.
test.describe.configure({ mode: 'default' });

let script = '';
test.beforeAll(async () => {
  const built = await build({
    configFile: false,
    logLevel: 'error',
    plugins: [babel({ presets: [reactCompilerPreset()] })],
    build: {
      write: false,
      rolldownOptions: {
        input: fileURLToPath(new URL('../email-editor-page.tsx', import.meta.url)),
        output: { format: 'iife' },
      },
    },
  });
  const [output] = [built].flat();
  if (output && 'output' in output) script = output.output[0].code;
});

test.beforeEach(async ({ page }) => {
  await page.setContent('<!doctype html><html lang="en"><title>Send</title><body><main><h1>Invoice</h1></main>');
  await page.addScriptTag({ content: script });
});

const PICTURE = 'data:image/png;base64,iVBORw0KGgo=';

const SURVIVES = [
  '<p>Hi <b>Ana</b>, <i>see</i> <u>below</u><br>Kim</p>',
  '<ul><li>One</li></ul><ol start="3"><li>Three</li></ol>',
  '<a href="https://x.co/a?b=1&amp;c=2">pay</a> <a href="mailto:a@x.co">mail</a> <a href="tel:+1555">call</a>',
  '<a href="{{pay_link}}">Pay now</a>',
  '<img src="https://x.co/logo.png" alt="Logo" width="80">',
  `<img src="${PICTURE}">`,
  '<table><tbody><tr><td colspan="2" align="right">$5</td></tr></tbody></table>',
  '<span style="font-family: -apple-system, Arial; font-weight: bolder; color: rgb(1, 2, 3)">as the browser writes it</span>',
  'a &lt;script&gt; is only text',
];

const CLEANED: [dirty: string, clean: string][] = [
  ['<script>run()</script>a', 'a'],
  ['<p onclick="run()" id="root" class="fixed inset-0" data-x="1">a</p>', '<p>a</p>'],
  ['<img src="/x" onerror="run()">', '<img src="/x">'],
  ['<svg onload="run()"><a xlink:href="javascript:run()">a</a></svg>', ''],
  ['<a href="javascript:run()">a</a>', '<a>a</a>'],
  ['<a href="java&#10;script:run()">a</a>', '<a>a</a>'],
  ['<a href="&#1; JavaScript:run()">a</a>', '<a>a</a>'],
  [`<a href="${PICTURE}">a</a>`, '<a>a</a>'],
  ['<img src="data:text/html,x">a', 'a'],
  ['<img src="cid:1"><img src=CID:2><img src="file:///a.png"><img src="#"><img src=" "><img>a', 'a'],
  ['<iframe src="https://x.co"></iframe><form action="https://x.co"><input name="p">a</form>', 'a'],
  ['<style>p { display: none }</style><link rel="stylesheet" href="https://x.co">a', 'a'],
  ['<base href="https://x.co"><meta http-equiv="refresh" content="0">a', 'a'],
  ['<p style="position: fixed; inset: 0; color: red">a</p>', '<p style="color: red">a</p>'],
  ['<p style="background: url(https://x.co/seen)">a</p>', '<p>a</p>'],
  ['<p style="margin: 0 0 0 -900px; width: calc(1px - 9px)">a</p>', '<p>a</p>'],
  ['<p style="color: red; pos\\69tion: fixed">a</p>', '<p style="color: red">a</p>'],
  ['<math><mtext><table><mglyph><style><!--</style><img title="--&gt;&lt;img src=1 onerror=run()&gt;">', ''],
];

test('HTML from outside keeps its text and loses what could do harm', async ({ page }) => {
  const clean = (rows: string[]) => page.evaluate((all) => all.map((html) => editorPage.cleanHtml(html)), rows);
  expect(await clean(SURVIVES)).toEqual(SURVIVES);
  expect(await clean(CLEANED.map(([dirty]) => dirty))).toEqual(CLEANED.map(([, html]) => html));
});

const note = (page: Page) => page.getByRole('textbox', { name: 'Note' });
const html = (page: Page) => note(page).evaluate((area) => area.innerHTML);
const button = (page: Page, name: string) => page.getByRole('toolbar').getByRole('button', { name });

/** Sets the editor's value and waits for the render. */
const setValue = (page: Page, value: string) =>
  page.evaluate(async (next) => {
    editorPage.setValue(next);
    await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)));
  }, value);

/** Simulates pasting or dropping `data` into the editor. */
const bring = (page: Page, kind: 'paste' | 'drop', data: Record<string, string>) =>
  note(page).evaluate(
    (area, given) => {
      const transfer = new DataTransfer();
      for (const [type, text] of Object.entries(given.data)) transfer.setData(type, text);
      const how = { bubbles: true, cancelable: true };
      area.dispatchEvent(
        given.kind === 'paste'
          ? new ClipboardEvent('paste', { ...how, clipboardData: transfer })
          : new DragEvent('drop', { ...how, dataTransfer: transfer }),
      );
    },
    { kind, data },
  );

test('the caret stays while the text goes out and comes back, and typing can be undone', async ({ page }) => {
  const { keyboard } = page;
  await note(page).click();
  await keyboard.press('Home');
  await keyboard.type('Oh, ');
  await keyboard.press('End');
  await keyboard.press('Enter');
  await keyboard.type('see below');
  expect(await html(page)).toBe('<p>Oh, Hello Ana</p><p>see below</p>');
  expect(await page.evaluate(() => editorPage.value)).toBe(await html(page));
  for (let step = 0; step < 5; step++) await keyboard.press('ControlOrMeta+z');
  expect(await html(page)).toBe('<p>Hello Ana</p>');

  await setValue(page, 'Not while somebody writes');
  expect(await html(page)).toBe('<p>Hello Ana</p>');
  await page.getByLabel('Cc').click();
  await setValue(page, 'First template');
  await setValue(page, '<p onclick="run()">Second<img src="data:image/png,broken"></p>');
  await expect.poll(() => html(page)).toBe('<p>Second</p>');
  await setValue(page, 'First template');
  expect(await html(page)).toBe('<p>First template</p>');
});

test('a template that arrives late fills an empty editor, also under the cursor', async ({ page }) => {
  await setValue(page, '');
  await note(page).click();
  await setValue(page, 'Template');
  await page.getByLabel('Cc').click();
  expect(await page.evaluate(() => editorPage.value)).toBe('<p>Template</p>');
});

test('a value that was written once shows again after another', async ({ page }) => {
  await note(page).click();
  await page.getByLabel('Cc').click();
  const written = await page.evaluate(() => editorPage.value);
  await setValue(page, 'Template');
  await setValue(page, written);
  expect(await html(page)).toBe('<p>Hello Ana</p>');
});

test('text is formatted by mouse and by keyboard alone, and buttons tell what is on', async ({ page }) => {
  const { keyboard } = page;
  await expectAccessible(page);
  await note(page).click();
  await keyboard.press('Home');
  await keyboard.press('ControlOrMeta+Shift+ArrowRight');
  await button(page, 'Bold').click();
  await expect(button(page, 'Bold')).toHaveAttribute('aria-pressed', 'true');
  await keyboard.press('Shift+Tab');
  await expect(button(page, 'Bold')).toBeFocused();
  await keyboard.press('ArrowRight');
  await keyboard.press('Enter');
  await expect(note(page)).toBeFocused();
  await expect(button(page, 'Italic')).toHaveAttribute('aria-pressed', 'true');
  expect(await html(page)).toMatch(/^<p><b><i>Hello ?<\/i><\/b> ?Ana<\/p>$/);
  await keyboard.press('End');
  await expect(button(page, 'Bold')).toHaveAttribute('aria-pressed', 'false');
});

test('a link is made of the selected text, and only of an address that can be followed', async ({ page }) => {
  const { keyboard } = page;
  await note(page).click();
  await keyboard.press('ControlOrMeta+a');
  await button(page, 'Add link').click();
  await page.getByLabel('URL').fill('javascript:run()');
  await keyboard.press('Enter');
  await expect(page.getByText('This address leads nowhere')).toBeVisible();
  await page.getByLabel('URL').fill('x.co/prices');
  await keyboard.press('Enter');
  await expect(note(page)).toBeFocused();
  expect(await html(page)).toBe('<p><a href="https://x.co/prices">Hello Ana</a></p>');
  expect(await page.evaluate(() => editorPage.value)).toBe(await html(page));

  await button(page, 'Add link').click();
  await keyboard.press('Escape');
  await expect(note(page)).toBeFocused();
  await keyboard.press('ArrowRight');
  await keyboard.type('!');
  expect(await note(page).innerText()).toBe('Hello Ana!');
});

test('only plain text is pasted and dropped', async ({ page }) => {
  const { keyboard } = page;
  await note(page).click();
  await keyboard.press('End');
  const { calls } = await page.evaluate(() => editorPage);
  await bring(page, 'paste', { 'text/html': '<img src="https://x.co/a.png">' });
  expect(await page.evaluate(() => editorPage.calls)).toBe(calls);

  await bring(page, 'paste', { 'text/plain': ',\nsee <b>', 'text/html': '<h1>see</h1>' });
  expect(await html(page)).toBe('<p>Hello Ana,</p><p>see &lt;b&gt;</p>');
  expect(await page.evaluate(() => editorPage.value)).toBe(await html(page));
  await keyboard.press('ControlOrMeta+z');
  expect(await html(page)).toBe('<p>Hello Ana</p>');

  await bring(page, 'drop', { 'text/plain': 'Oh', 'text/html': '<img src="https://x.co/a.png">Oh' });
  expect(await html(page)).toMatch(/^<p>[^<]*Oh[^<]*<\/p>$/);
});

test('pasting works where the browser refuses its own command', async ({ page }) => {
  await note(page).click();
  await page.keyboard.press('ControlOrMeta+a');
  await page.evaluate(() => {
    document.execCommand = () => false;
  });
  await bring(page, 'paste', { 'text/plain': 'One\nTwo' });
  await page.keyboard.type('!');
  expect(await note(page).innerText()).toBe('One\nTwo!');
});

test('the message stays as written while the browser translates the page', async ({ page }) => {
  await page.evaluate('window.translation = { marks: true }');
  await page.addScriptTag({ path: 'tests/page-translation.js' });
  await expect(page.getByRole('heading', { name: 'Send invoice·' })).toBeVisible();
  await note(page).press('End');
  await page.keyboard.type(', see below');
  expect(await page.evaluate(() => editorPage.value)).toBe('<p>Hello Ana, see below</p>');
});
