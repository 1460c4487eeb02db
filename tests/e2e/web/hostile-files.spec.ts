import type { Page } from '@playwright/test';
import { expect, pressEnter, signIn, test } from '../base';

const SCRIPT = '<script>localStorage.setItem("ran", location.href)</script>';
const FILES = [
  { name: 'bill.pdf', mimeType: 'text/html', buffer: Buffer.from(`<!doctype html><p>Bill</p>${SCRIPT}`) },
  {
    name: 'logo.svg',
    mimeType: 'image/svg+xml',
    buffer: Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg">${SCRIPT}</svg>`),
  },
];
type Hostile = (typeof FILES)[number];

const whereItRan = (page: Page) => page.evaluate(() => localStorage.getItem('ran'));

/** Opens an address in a tab of its own, as "Open in new tab" does. It ends as a page or as a download. */
async function visit(page: Page, address: string) {
  const tab = await page.context().newPage();
  await tab.goto(address).catch((failure) => expect(String(failure)).toMatch(/Download is starting|ERR_ABORTED/));
  await tab.close();
}

/** Records every object address that the page makes. The function it returns opens each of them. */
async function watchAddresses(page: Page) {
  const made: string[] = [];
  await page.exposeFunction('noteAddress', (address: string) => made.push(address));
  await page.addInitScript(() => {
    const create = URL.createObjectURL;
    URL.revokeObjectURL = () => {};
    URL.createObjectURL = (bytes) => {
      const address = create(bytes);
      Reflect.get(window, 'noteAddress')(address);
      return address;
    };
  });
  return async () => {
    await expect.poll(() => made.length).toBeGreaterThan(0);
    for (const address of made.splice(0)) await visit(page, address);
  };
}

/** Stores a file in the library as another client could, and gives its id. */
async function store({ request }: Page, headers: Record<string, string>, { name, mimeType, buffer }: Hostile) {
  const data = { purpose: 'library', filename: name, content_type: mimeType, size: buffer.length };
  const address = await (await request.post('/api/files/upload-url', { headers, data })).json();
  await request.put(address.upload_url, { headers: { 'Content-Type': mimeType }, data: buffer });
  return (await (await request.post(`/api/files/${address.file_id}/complete`, { headers })).json()).id as number;
}

for (const file of FILES) {
  test(`${file.name} runs nothing while it is being added`, async ({ page, email }) => {
    const openAddresses = await watchAddresses(page);
    await page.goto('/app/');
    await signIn(page, email);
    await page.getByRole('button', { name: 'New document' }).click();
    await pressEnter(page.getByRole('button', { name: /^Upload file/ }));
    await page.getByLabel('Select files').setInputFiles(file);
    await pressEnter(page.getByRole('button', { name: 'Continue' }));
    if (file.name.endsWith('.pdf')) await pressEnter(page.getByRole('button', { name: 'Open window' }));
    else await expect(page.getByText('Preview not available')).toBeVisible();
    await openAddresses();
    expect(await whereItRan(page)).toBeNull();

    // The same bytes do run under their own type, so this test would notice a script.
    await page.evaluate(
      ([text, type]) => URL.createObjectURL(new Blob([text ?? ''], { type })),
      [file.buffer.toString(), file.mimeType],
    );
    await openAddresses();
    await expect.poll(() => whereItRan(page)).toMatch(/^blob:/);
  });

  test(`${file.name} runs nothing once it is stored, also when it comes through the API`, async ({ page, email }) => {
    const openAddresses = await watchAddresses(page);
    await page.goto('/app/');
    const asked = page.waitForRequest('**/api/me');
    await signIn(page, email);
    const headers = { authorization: (await (await asked).headerValue('authorization')) ?? '' };
    const id = await store(page, headers, file);
    await page.goto(`/app/documents?doc=${id}`);
    const download = page.getByRole('button', { name: 'Download', exact: true }).first();

    const stored = page.waitForRequest('**/api/storage/*');
    await pressEnter(download);
    await visit(page, (await stored).url());
    await openAddresses();

    // A sensitive file has no storage address: the page itself makes an address of its bytes.
    await page.route('**/api/files/*/download-url*', (route) =>
      route.fulfill({ status: 403, json: { detail: 'Sensitive.', code: 'sensitive_document' } }),
    );
    await page.reload();
    const fetched = page.waitForResponse('**/api/files/*/content');
    await pressEnter(download);
    await fetched;
    await openAddresses();
    expect(await whereItRan(page)).toBeNull();
  });
}
