/*
 * Takes agreements through review and signing with the people on both sides in browser contexts of
 * their own, as if on separate devices. The sender acts in the signed-in page, the others open the
 * address that `lastMessage` finds for them, and the sender's page then has to show the outcome.
 * Signed files are downloaded and read as text to prove what is in them. The later tests check how
 * signing and review pages behave when zoomed, slow to answer or squeezed into a small window.
 */
import { readFile } from 'node:fs/promises';
import { PDFiumLibrary } from '@hyzyla/pdfium';
import type { Download, Page } from '@playwright/test';
import type { LibraryDocument } from '../../../src/files/stored-file';
import { deferred } from '../../deferred';
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';
import { setUpTwoStep } from '../two-step';
import { enter } from '../two-windows';

const AGREEMENT = 'Kelluna Outfitters master agreement.pdf';
const TAX_FORM = 'Moreau Photography W-9.pdf';
/**
 * `tap()` needs `hasTouch`; without it Playwright throws. The width also serves below as the limit
 * for the page's scroll width.
 */
const PHONE = { viewport: { width: 390, height: 720 }, deviceScaleFactor: 3, isMobile: true, hasTouch: true };

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

async function textOf(download: Download) {
  // `path()` waits until the download has finished, so the whole file is read.
  const pdf = await (await PDFiumLibrary.init()).loadDocument(await readFile(await download.path()));
  return [...pdf.pages()].map((page) => page.getText()).join('\n');
}

/** Draws a wave on the open pad with a finger, and goes far enough down to scroll a page that would let it. */
async function drawWithFinger(page: Page) {
  const pad = page.getByRole('img', { name: 'Signature pad' });
  // A trial click does all the waiting of a click but does not press. The pad is therefore visible
  // and at rest before its box is measured.
  await pad.click({ trial: true });
  const { x, y, width, height } = (await pad.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  const screen = await page.context().newCDPSession(page);
  // The points are a rest parameter because a `touchEnd` must be sent with an empty list.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    withLimit(screen.send('Input.dispatchTouchEvent', { type, touchPoints }), `${type} was not handled`);
  // Runs from 10% to about 89% of the width, since 0.1 + 30/38 is 0.89, and swings a third of the
  // height either way around the middle. On a pad twice as wide as high that gives 0.79 × 2 /
  // 0.67, a shape about 2.4 times as wide as high.
  for (let step = 0; step <= 30; step++) {
    const point = { x: x + width * (0.1 + step / 38), y: y + height * (0.5 + Math.sin(step / 2) / 3) };
    // Step 0 puts the finger down and the other steps move it, so the browser sees one unbroken
    // stroke.
    await touch(step ? 'touchMove' : 'touchStart', point);
  }
  await touch('touchEnd');
}

/** Names a call that hangs, which would otherwise take the whole test's time. */
function withLimit<Answer>(call: Promise<Answer>, problem: string) {
  let timer: NodeJS.Timeout | undefined;
  const limit = new Promise<never>((_, reject) => {
    // A promise runs this function at once, so `timer` is set before the race begins.
    timer = setTimeout(() => reject(new Error(problem)), 30_000);
  });
  // The timer is cleared whichever side wins, so no late rejection is left behind. The call itself
  // is not cancelled when the limit wins.
  return Promise.race([call, limit]).finally(() => clearTimeout(timer));
}

test('an agreement is reviewed by the other party, who needs no account', async ({
  page: sender,
  browser,
  email,
  lastMessage,
}) => {
  const party = { name: 'Noor Haddad', email: `noor-${email}` };
  // Collects uncaught errors of the reviewer's page. They are compared at the end, so an error
  // fails the test even when every step looked right.
  const faults: unknown[] = [];
  await test.step('the sender asks for a review', async () => {
    await sender.goto('/app/documents/');
    await signIn(sender, email);
    await sender.getByRole('searchbox').last().fill(AGREEMENT);
    await sender.getByRole('row').getByText(AGREEMENT).click();
    await button(sender, 'Ask for review').click();
    const dialog = sender.getByRole('dialog', { name: 'Ask for review' });
    await dialog.getByLabel('Emails').fill(party.email);
    await dialog.getByLabel('Name').fill(party.name);
    await sender.keyboard.press('Enter');
    await expect(dialog).toContainText(`We emailed ${party.email}.`);
    await button(sender, 'Done').click();
    await expect(sender.getByRole('heading', { name: 'Waiting on them' })).toBeVisible();
  });

  await test.step('the other party comments, uploads a version and approves, without an account', async () => {
    // A new context shares no cookies with the sender, so the reviewer really comes without a
    // session.
    const reviewer = await (await browser.newContext()).newPage();
    reviewer.on('pageerror', (fault) => faults.push(fault));
    await reviewer.goto(await lastMessage(party.email));
    await expect(reviewer.getByRole('region', { name: 'Key points' })).toContainText('Kelluna Outfitters');
    await expect(button(reviewer, 'Save edits')).toBeEnabled();
    await reviewer.getByLabel('Comment or request a change').fill('We need a longer notice.');
    await button(reviewer, 'Post comment').click();
    await expect(reviewer.getByRole('listitem').getByText(party.name, { exact: true })).toBeVisible();
    await expect(reviewer.getByLabel('Comment or request a change')).toBeFocused();

    // The demo's PDFs are not compressed, so a word of the same length can be swapped in their bytes.
    const draft = await reviewer.request.get(
      `${reviewer.url().replace(/\/negotiate\/([^/]+).*/, '/api/negotiate-links/$1')}/download`,
    );
    // Latin-1 turns each byte into one character and back, so the binary parts survive the trip
    // through a string. Equal length matters because a PDF finds its objects by byte offsets.
    const buffer = Buffer.from((await draft.body()).toString('latin1').replace('30 days', '60 days'), 'latin1');
    await reviewer.getByLabel('Choose a file').setInputFiles({ name: AGREEMENT, mimeType: 'application/pdf', buffer });
    await expect(reviewer.getByText('Your turn to review · v2')).toBeVisible();
    await reviewer.getByRole('button', { name: /^v1/ }).click();
    await expect(reviewer.getByText('Viewing v1 — read only')).toBeVisible();
    await button(reviewer, 'Approve').click();
    // Approving while v1 is open must not count as consent to v2. The first press only explains
    // this, and the second one, on the current version, approves.
    await expect(reviewer.getByText(/^You were reading an earlier version/)).toBeVisible();
    await button(reviewer, 'Approve').click();
    await expect(reviewer.getByText('This agreement is approved.')).toBeVisible();
    await expect(reviewer.getByRole('heading', { name: AGREEMENT })).toBeFocused();
    await expectAccessible(reviewer);
    await reviewer.context().close();

    // The sender's page has been open since the request was made, so it has to fetch the new
    // state.
    await button(sender, 'Refresh').click();
    await expect(sender.getByRole('heading', { name: 'Accepted' })).toBeVisible();
    await expect(sender.getByRole('tabpanel')).toContainText('We need a longer notice.');
    await expectAccessible(sender);
  });
  expect(faults).toEqual([]);
});

test('an agreement is sent, signed by two people, and comes back with their signatures', async ({
  page: sender,
  browser,
  email,
  lastMessage,
}) => {
  const signers = [
    { name: 'Noor Haddad', email: `noor-${email}` },
    { name: 'Tomas Lindqvist', email: `tomas-${email}` },
  ] as const;
  const faults: unknown[] = [];
  // Opens the invitation sent to one address in a context of its own, with a device's settings if
  // given. It returns only when the first page of the agreement is drawn, so callers can act at
  // once.
  async function openInvitation(to: string, device = {}) {
    const page = await (await browser.newContext(device)).newPage();
    page.on('pageerror', (fault) => faults.push(fault));
    await page.goto(await lastMessage(to));
    await expect(page.getByRole('img', { name: `Page 1 of ${AGREEMENT}` })).toBeVisible();
    return page;
  }

  await test.step('the sender picks two files and names two signers', async () => {
    await sender.goto('/app/documents/');
    await signIn(sender, email);
    for (const file of [AGREEMENT, 'Rate card.pdf']) {
      await sender.getByRole('searchbox').last().fill(file);
      // The ticks must outlast the change of search: the first file is no longer searched for when
      // the second is ticked, yet both go into the batch.
      await sender.getByRole('checkbox', { name: `Select ${file}` }).check();
    }
    await sender.getByRole('searchbox').last().fill('');
    await button(sender, 'Send for e-signature').click();
    await sender.getByLabel('Batch name').fill('Kelluna pack');
    await button(sender, 'Continue').click();
    await button(sender, 'Add signer').click();
    for (const [index, signer] of signers.entries()) {
      const card = sender.getByRole('group', { name: `Signer ${index + 1}` });
      await card.getByLabel('Name').fill(signer.name);
      await card.getByLabel('Email').fill(signer.email);
    }
    await sender.getByRole('radio', { name: /^In order/ }).check();
    await expect(sender.getByRole('button', { name: /^Tomas Lindqvist 2/ })).toBeVisible();
    await button(sender, 'Send').click();
    await expect(sender.getByRole('dialog')).toBeHidden();
    // With signing in order, the second signer may not be written to before the first has
    // finished.
    expect(await lastMessage(signers[1].email)).toBe('');
  });

  await test.step('the first signer draws a signature on a phone', async () => {
    const phone = await openInvitation(signers[0].email, PHONE);
    await expectAccessible(phone);
    // Finishing too early is deliberate: it brings up the list of empty fields, from which the
    // test jumps to the signature.
    await button(phone, 'Finish').tap();
    await phone.getByRole('button', { name: /^Signature.*Go to field/ }).tap();
    await expect(button(phone, 'Add Signature')).toBeFocused();
    await button(phone, 'Add Signature').tap();
    await drawWithFinger(phone);
    await button(phone, 'Clear').click();
    await expect(button(phone, 'Use signature')).toBeDisabled();
    await drawWithFinger(phone);
    await expectAccessible(phone);
    // After touch events that were sent by hand, the browser sometimes makes no click of the next tap.
    await button(phone, 'Use signature').click();
    const signature = phone.getByRole('img', { name: 'Signature', exact: true });
    // Measures the image's own pixels, not its size on the page, so the layout has no influence on
    // the ratio.
    const shape = () => signature.evaluate((image: HTMLImageElement) => image.naturalWidth / image.naturalHeight);
    const drawn = await shape();
    // The wave is 2.4 times as wide as high, and the pad only twice.
    expect(drawn).toBeGreaterThan(2.2);
    await button(phone, 'Edit Signature').click();
    await button(phone, 'Use signature').click();
    // Opening the signature and using it unchanged must give the same shape, without another crop
    // or stretch.
    expect(await shape()).toBe(drawn);

    await button(phone, 'Next empty field').tap();
    const date = phone.getByLabel('Date', { exact: true });
    await expect(date).toBeFocused();
    await expect(date).toBeInViewport({ ratio: 1 });
    // Mobile Safari zooms in on a focused input whose text is smaller than 16 pixels.
    await expect(date).toHaveCSS('font-size', '16px');
    await phone.setViewportSize({ width: 844, height: 390 });
    await expect(date).toHaveCSS('min-width', '176px');
    await phone.setViewportSize(PHONE.viewport);
    await date.fill('2026-12-01');
    await button(phone, '+ Name').tap();
    await phone.getByRole('textbox', { name: 'Name' }).fill(signers[0].name);
    // A greater scroll width would mean that something sticks out and the phone's page can be
    // pushed sideways.
    expect(await phone.evaluate(() => document.documentElement.scrollWidth)).toBe(PHONE.viewport.width);

    await button(phone, 'Finish').tap();
    await expectAccessible(phone);
    // Only the first request is cut off. The same button must then work again, with everything the
    // signer filled in still there.
    await phone.route('**/api/sign/*', (route) => route.abort(), { times: 1 });
    await button(phone, 'Confirm and sign').tap();
    await expect(phone.getByRole('alert')).toContainText("can't be reached");
    await button(phone, 'Confirm and sign').tap();
    await expect(phone.getByRole('heading', { name: "You're done" })).toBeFocused();
  });

  await test.step('the second signer, whose browser translates the page, types one and gets the signed copy', async () => {
    const desk = await openInvitation(signers[1].email);
    await desk.addScriptTag({ path: 'tests/page-translation.js' });
    // Waits until the script has wrapped text in `font` elements, so that the following steps work
    // on a page whose nodes were changed from outside.
    await expect(desk.locator('font').first()).toBeVisible();
    const sheet = desk.locator('[data-sign-sheet]').first();
    await button(desk, 'Checkbox').dragTo(sheet, { targetPosition: { x: 600, y: 60 } });
    await desk.getByRole('checkbox').check();
    await button(desk, 'Next empty field').click();
    await desk.keyboard.press('Enter');
    await button(desk, 'Type').click();
    // The line break is typed as the Enter key, which accepts the typed name.
    await desk.keyboard.type(`${signers[1].name}\n`);
    await desk.getByLabel('Date', { exact: true }).fill('2026-12-02');
    await expect(desk.getByRole('img', { name: 'Signature', exact: true })).toBeVisible();
    await expectAccessible(desk);
    await button(desk, 'Finish').click();
    await button(desk, 'Confirm and sign').click();
    // Listening starts before the click, or the download's event could be missed.
    const download = desk.waitForEvent('download');
    await desk.getByRole('link', { name: /^Download Kelluna.*-signed\.pdf/ }).click();
    expect(await textOf(await download)).toContain(signers[1].name);
    // The string is evaluated in the page, where the script keeps its findings in a global. An
    // empty list means it noted nothing during the whole signing.
    expect(await desk.evaluate('translation.found')).toEqual([]);
  });

  await test.step('the sender sees "Signed" and downloads both names', async () => {
    await sender.reload();
    await sender.getByRole('tab', { name: /^E-signature history/ }).click();
    const batch = sender.getByRole('row').filter({ hasText: 'Kelluna pack' });
    await expect(batch.getByText('Signed', { exact: true })).toBeVisible();
    await expectAccessible(sender);
    await sender.getByRole('tab', { name: /^All documents/ }).click();
    await sender.getByRole('searchbox').last().fill(AGREEMENT);
    await button(sender, `More actions for ${AGREEMENT}`).click();
    await sender.getByRole('menuitem', { name: 'Download' }).click();
    const download = sender.waitForEvent('download');
    await sender.getByRole('button', { name: /^After signing/ }).click();
    const text = await textOf(await download);
    // The signed copy must still hold the agreement's own words, not just what the signers added.
    expect(text).toContain('30 days');
    for (const { name } of signers) expect(text).toContain(name);
  });
  expect(faults).toEqual([]);
});

test('two people sign two files side by side, and the sender’s copy masks the taxpayer number', async ({
  page: sender,
  browser,
  email,
  lastMessage,
}) => {
  const noor = `noor-${email}`;
  const tomas = `tomas-${email}`;
  await sender.goto('/app/settings/my-account');
  await signIn(sender, email);
  await setUpTwoStep(sender);

  await sender.goto('/app/documents/');
  const search = sender.getByRole('searchbox').last();
  await search.fill('Rate card.pdf');
  await sender.getByRole('checkbox', { name: 'Select Rate card.pdf' }).check();
  await search.fill(TAX_FORM);
  await sender.getByRole('checkbox', { name: `Select ${TAX_FORM}` }).check();
  await button(sender, 'Send for e-signature').click();
  await button(sender, 'Continue').click();

  // The blank on the tax form is found by itself. Noor also gets a text field there, and Tomas signs the rate card.
  const layer = sender.getByRole('dialog', { name: 'Send for e-signature' });
  // The dialog may hold placed fields with the same name as the button, so the first match is
  // pressed.
  const place = (type: string) => layer.getByRole('button', { name: type, exact: true }).first().click();
  await button(sender, 'Add signer').click();
  await layer.getByLabel('Email', { exact: true }).first().fill(noor);
  await layer.getByLabel('Email', { exact: true }).last().fill(tomas);
  await layer.getByRole('radio', { name: /^Everyone at once/ }).check();
  await button(sender, 'Send').click();
  // Sending is refused while one of the recipients has nothing to fill in, and the dialog stays
  // open for the missing field.
  await expect(layer.getByRole('alert')).toContainText('Give each recipient at least one field');
  await place('Signature');
  await layer.getByRole('button', { name: `2. ${TAX_FORM}` }).click();
  // File and recipient are both chosen before "Text" is pressed, as the new field goes to the ones
  // that are current.
  await button(sender, '1. Signer').click();
  await place('Text');
  await expect(layer.getByRole('img', { name: `Page 1 of ${TAX_FORM}` })).toBeVisible();
  await button(sender, 'Send').click();
  await expect(sender.getByText('Signing links sent to everyone at once (2 people)')).toBeVisible();

  const phone = await (await browser.newContext(PHONE)).newPage();
  const desk = await (await browser.newContext()).newPage();
  await phone.goto(await lastMessage(noor));
  await desk.goto(await lastMessage(tomas));
  // Signs by keyboard through the next empty field, which must be focused and fully in view. The
  // last check also fixes the number of required fields at one for this person.
  async function signNext(page: Page, name: string) {
    await button(page, 'Next empty field').click();
    await expect(button(page, 'Add Signature')).toBeFocused();
    await expect(button(page, 'Add Signature')).toBeInViewport({ ratio: 1 });
    await page.keyboard.press('Enter');
    await button(page, 'Type').click();
    await page.keyboard.type(`${name}\n`);
    await expect(page.getByText('All 1 required field filled')).toBeVisible();
  }
  await signNext(phone, 'Noor Haddad');
  // The page already counted all required fields as filled, so this one is optional. Its number is
  // looked for in the sender's copies below.
  await phone.getByRole('textbox', { name: 'Text' }).fill('98-7654321');
  await signNext(desk, 'Tomas Lindqvist');
  // The order matters: the first to finish reads "You're done" while the other still has to sign,
  // and the last one finds the batch "Signed".
  for (const [page, end] of [
    [desk, "You're done"],
    [phone, 'Signed'],
  ] as const) {
    await button(page, 'Finish').click();
    await button(page, 'Confirm and sign').click();
    await expect(page.getByRole('heading', { name: end })).toBeVisible();
  }
  await expect(phone.getByText(/it is not attached to email/)).toBeVisible();
  await expect(phone.getByRole('link', { name: /^Download/ })).toHaveCount(2);

  // Downloads one variant of a file from the sender's list and returns its text. `choice` has to
  // fit a single button, as a click on several matches fails.
  async function copyOf(file: string, choice: RegExp) {
    await search.fill(file);
    await button(sender, `More actions for ${file}`).click();
    await sender.getByRole('menuitem', { name: 'Download' }).click();
    const download = sender.waitForEvent('download');
    await sender.getByRole('button', { name: choice }).click();
    return textOf(await download);
  }
  await sender.reload();
  expect(await copyOf('Rate card.pdf', /^After signing/)).toContain('Tomas Lindqvist');
  // Only the last four digits stay readable: 98-7654321 turns into **-***4321. The next line asks
  // for the other copy, with the number in full.
  expect(await copyOf(TAX_FORM, /^After signing .*masked/)).toContain('**-***4321');
  expect(await copyOf(TAX_FORM, /^After signing, numbers shown/)).toContain('98-7654321');
  await sender.getByRole('row').getByText(TAX_FORM).click();
  await button(sender, 'Open document').click();
  await sender.getByText('After signing').click();
  await expect(sender.getByRole('img', { name: 'Page 1 of the signed copy' })).toBeVisible();
  await expectAccessible(sender);
});

/** The link of somebody who has not signed yet. */
async function findSigningLink(page: Page, email: string): Promise<string> {
  const api = await enter(page, email);
  const library = await api('GET', '/files/library');
  // Needs a library with at least one pending document; otherwise `find` gives undefined and
  // taking the id from it throws.
  const { signature_batch_id: id } = library.find((file: LibraryDocument) => file.signature_status === 'pending');
  // The answer to a resend carries the signers with their links, so no message has to be read.
  const { signers } = await api('POST', `/signature-requests/${id}/resend`, {});
  return signers[0].signing_url;
}

test('with a mouse, the browser’s zoom enlarges the contract, which scrolls sideways', async ({ page, email }) => {
  await page.goto(await findSigningLink(page, email));
  const sheet = page.locator('[data-sign-sheet]').first();
  // The fallback keeps the type simple. A sheet without a box would give a width of 0 here, which
  // is why it is awaited before the width is measured.
  const edges = async () => (await sheet.boundingBox()) ?? { x: 0, width: 0 };
  await expect(sheet).toBeVisible();
  const { width } = await edges();
  const well = sheet.locator('../..');
  // Browser zoom leaves fewer CSS pixels in the same window, so it is imitated by a smaller
  // viewport: 1280 by 1024 becomes 640 by 512 at 200% and 320 by 256 at 400%.
  for (const [zoomedWidth, height] of [
    [910, 430],
    [640, 512],
    [320, 256],
  ] as const) {
    await page.setViewportSize({ width: zoomedWidth, height });
    // An unchanged width in CSS pixels is what makes the contract larger on the screen. A sheet
    // that shrank to fit would cancel the zoom.
    expect((await edges()).width).toBe(width);
    // Its lower scroll bar is within reach.
    expect((await well.boundingBox())?.height).toBeLessThan(height);
    // The wheel acts on what lies under the pointer, so the pointer has to be over the sheet
    // first.
    await sheet.hover({ position: { x: 50, y: 50 } });
    await page.mouse.wheel(2000, 0);
    // The sheet's right edge must come inside the window, which shows that the far side can be
    // reached by scrolling.
    await expect.poll(async () => (await edges()).x + width).toBeLessThan(zoomedWidth);
  }
});

test('on a phone, neither the sign-in nor a signing page jumps when its answer arrives', async ({
  page,
  email,
  trouble,
}) => {
  await page.setViewportSize({ width: 390, height: 800 });
  /** Opens an address, and gives back how far the page moved until it was whole. */
  async function movement(address: string, request: string, before: string, whole: string) {
    const { promise, resolve } = deferred();
    // The answer is held back until `resolve` is called. This has to be arranged before the page
    // is opened, or the early state might never be seen.
    await trouble(request, { after: promise });
    await page.goto(address);
    await expect(page.getByText(before, { exact: true })).toBeVisible();
    resolve();
    await expect(page.getByText(whole).first()).toBeVisible();
    return page.evaluate(() => {
      const observer = new PerformanceObserver(() => {});
      observer.observe({ type: 'layout-shift', buffered: true });
      // Takes the buffered entries straight away, including shifts from before the observer
      // existed, so the callback has nothing to do.
      const shifts = observer.takeRecords() as (PerformanceEntry & { value: number })[];
      // Adds up all shifts since the document was opened: 0.004 and 0.003 make 0.007, which stays
      // under the limit of 0.01.
      return shifts.reduce((sum, { value }) => sum + value, 0);
    });
  }
  expect(await movement('/login/', '/signup', 'Forgot password?', 'Create an account')).toBeLessThan(0.01);

  const link = await findSigningLink(page, email);
  expect(await movement(link, '/sign/*', 'Loading documents…', 'Next empty field')).toBeLessThan(0.01);
});

test('in a low, narrow window the details scroll, and show a review action that failed', async ({
  page,
  email,
  trouble,
}) => {
  await page.goto('/app/documents/');
  await signIn(page, email);
  await page.getByRole('searchbox').last().fill('Berth map agreement');
  await page.getByRole('row').getByText('Berth map agreement.pdf').click();
  // The window shrinks only after the document is open. At this width its details are reached
  // through a button and shown in a drawer.
  await page.setViewportSize({ width: 390, height: 560 });
  await button(page, 'Details').click();
  const drawer = page.getByRole('dialog', { name: /details$/ });
  // Puts the pointer over the drawer, so that the wheel scrolls its content and not the page
  // behind it.
  await drawer.getByRole('button', { name: 'Void' }).hover();
  await page.mouse.wheel(0, 3000);
  await expect(drawer.getByRole('heading', { name: 'Versions in play' })).toBeInViewport();

  await trouble('POST /files/*/negotiate/accept', { status: 409, detail: 'Not now.' });
  await button(page, 'Accept').click();
  // Being in the document is not enough: the drawer is scrolled, and the message must be where the
  // person is looking.
  await expect(drawer.getByText('Not now.')).toBeInViewport();
});
