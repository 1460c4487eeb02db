/*
 * Walks through the public pages in a browser as a visitor would: landing page, blog, early access
 * form, newsletter links, product updates and sample portals. Each test drives the page through
 * roles and labels, then checks what the visitor sees and, for the forms, what the browser sends.
 * The email, lastMessage and trouble fixtures supply an address, the link to open next and a
 * request that goes wrong. The tests share no variables, but within a test the order matters,
 * since later steps use the dialogs, drafts and subscriptions left by earlier ones.
 */
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

test('go from the landing page through an article to early access', async ({ page, email, trouble }) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await page.goto('/');
  // The landing page opens with a dialog, so it has to be dismissed before the plans and the
  // navigation behind it are used.
  await press('Not now');
  await expect(page.getByRole('region', { name: 'The plans side by side' }).getByRole('rowheader')).toHaveCount(9);
  await expectAccessible(page);
  await page.getByRole('navigation', { name: 'Site' }).getByRole('link', { name: 'Blog' }).click();
  await page
    .getByRole('link', { name: /From signed contract to first invoice/ })
    .first()
    .click();
  await page.getByRole('link', { name: 'Request early access' }).click();

  await page.getByLabel('Name', { exact: true }).fill('Kim');
  // A company of one blank counts as not filled in: the fields compared further down hold no
  // company entry at all.
  await page.getByLabel('Company').fill(' ');
  await page.getByLabel('Work email').fill(email);
  // The presses run one after another because a click needs exactly one match. The second Yes can
  // only be looked up once the page has reacted to the first.
  for (const name of ['Yes', 'Yes', 'Expenses', 'Contracts']) await press(name);
  await page.getByLabel('Photo (optional)').setInputFiles('public/plovrin-mark.png');
  await expect(page.getByAltText('Selected photo preview')).toBeVisible();
  await press('Remove photo');
  await expectAccessible(page);
  // dispatchEvent returns false when a listener cancelled the event, so the negation gives true
  // exactly when the half-filled form would make the browser ask before leaving.
  const browserAsks = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(await page.evaluate(browserAsks)).toBe(true);

  // The abort applies to a single request. The first submit therefore fails on the human check,
  // and later submits can load the script again.
  await page.route('**/stand-in/outside.js*', (route) => route.abort(), { times: 1 });
  await press('Request early access');
  await expect(page.getByRole('alert')).toHaveText(
    'Your signup was not saved. Could not verify you are human. Try again.',
  );
  await trouble('POST /early-access', { status: 409, detail: 'Already on the list' });
  await press('Request early access');
  await expect(page.getByRole('alert')).toHaveText('Your signup was not saved. Already on the list');

  // The clock is taken over before the submit that succeeds, so that timers the page starts
  // afterwards can be moved on with runFor instead of waiting in real time.
  await page.clock.install();
  // The wait starts before the press; started after it, a quick request could already be gone.
  const sent = page.waitForRequest('**/api/early-access');
  await press('Request early access');
  // Cuts the multipart body into name and value pairs: a header line with name="name", an empty
  // line and then Kim becomes ['name', 'Kim']. The dot stops at a line end, so a value never runs
  // into the next boundary. toEqual then also fails on a field that was matched but not expected.
  const fields = [...((await sent).postData() ?? '').matchAll(/name="(\w+)".*\r\n\r\n(.*)/g)];
  expect(Object.fromEntries(fields.map(([, name, value]) => [name, value]))).toEqual({
    email,
    name: 'Kim',
    source: 'direct',
    interested_features: '["expenses","contracts"]',
    recaptcha_token: 'human:early_access',
  });

  await expect(page.getByRole('dialog', { name: 'Your early access request was received' })).toBeVisible();
  await expect(page).toHaveURL('/');
  // After 2.5 seconds the update must still hold back while the confirmation is being read.
  // Another 7.5 seconds, 10 in all, bring it up, and then just one dialog may be open, not two on
  // top of each other.
  await page.clock.runFor(2500);
  await expect(page.getByText('Read update')).toBeHidden();
  await page.clock.runFor(7500);
  await expect(page.getByRole('link', { name: 'Read update' })).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(1);
});

test('read a product update, join the newsletter and leave it', async ({ page, email, lastMessage, trouble }) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  // A locator is looked up anew at each check, so this one serves the confirm, unsubscribe and
  // invalid link pages alike.
  const heading = page.getByRole('heading', { level: 1 });
  await page.goto('/');
  await page.getByRole('dialog', { name: 'Let vendors send their own bills' }).getByRole('link').click();
  await expect(page.getByRole('heading', { name: 'How it works' })).toBeVisible();
  await page.getByRole('link', { name: 'Subscribe' }).click();
  await page.getByLabel('Name').fill('Kim');
  await page.getByLabel('Company').fill('Oak');
  await page.getByLabel('Email').fill(email);
  await trouble('POST /newsletter/subscribe', { status: 500, detail: 'Mail is down.' });
  await press('Subscribe');
  await expect(page.getByRole('alert')).toHaveText('Mail is down.');
  await expectAccessible(page);
  await press('Subscribe');
  await expect(page.getByText('Check your email')).toBeVisible();

  await page.goto(await lastMessage(email));
  await expect(heading).toHaveText('You are subscribed');
  // Opening the same confirmation link twice must not fail or subscribe again; the second visit
  // only reports the state.
  await page.reload();
  await expect(heading).toHaveText('Already subscribed');

  // The message is fetched again because confirming has led to a newer one, whose link opens the
  // unsubscribe page.
  await page.goto(await lastMessage(email));
  await press('Unsubscribe');
  await expect(page.getByRole('alert')).toHaveText('Pick a reason so we can improve.');
  await page.getByLabel('Other').check();
  await press('Unsubscribe');
  await expect(page.getByRole('alert')).toHaveText('Tell us a bit more when you choose Other.');
  // The text is typed while Other demands it and must survive the switch to another reason. It is
  // sent without its outer blanks, and the label Too many emails travels as too_frequent.
  // toMatchObject leaves room for further fields in the request.
  await page.getByLabel('Anything else? (required)').fill(' Weekly is too much ');
  await page.getByLabel('Too many emails').check();
  const sent = page.waitForRequest('**/api/newsletter/unsubscribe');
  await press('Unsubscribe');
  expect((await sent).postDataJSON()).toMatchObject({ reason: 'too_frequent', details: 'Weekly is too much' });
  await expect(page.getByText('You will not get further')).toBeVisible();
  await page.reload();
  await expect(page.getByText('This address was already removed')).toBeVisible();

  // One path has no token and the other an unknown one; both must end at the same heading.
  for (const path of ['confirm/', 'unsubscribe/?token=unknown']) {
    await page.goto(`/newsletter/${path}`);
    await expect(heading).toHaveText('Link not valid');
  }
});

test('an update can neither run script nor restyle the page, and a missing one says so', async ({ page }) => {
  // Each piece tests one thing. The hidden line must stay hidden, the style element must not hide
  // the page's own h1, the paragraph must survive, and the image, whose address is meant to fail,
  // must lose its onerror attribute.
  const html_body =
    '<div style="color:red;display:none">Line for the inbox</div><style>h1{display:none}</style><p>Kept</p><img src="/none" onerror="document.title=1">';
  const issue = { id: 7, subject: 'Bills & more', excerpt: '', released_at: '2026-11-03T12:00:00Z', html_body };
  await page.route('**/api/newsletter/public/issues/7', (route) => route.fulfill({ json: issue }));
  await page.goto('/blog/updates/7');
  await expect(page.getByText('Kept')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Bills & more' })).toBeVisible();
  await expect(page.locator('[onerror]')).toHaveCount(0);
  await expect(page.getByText('Line for the inbox')).toBeHidden();

  // Both numbers lead to a message instead of an empty page, but the wording differs: 0 is
  // answered with "not found", 99 with "does not exist".
  await page.goto('/blog/updates/0');
  await expect(page.getByText('That update was not found.')).toBeVisible();
  await page.goto('/blog/updates/99');
  await expect(page.getByText('This update does not exist.')).toBeVisible();
});

test('the landing page leads a signed-in person to the workspace', async ({ page, email }) => {
  await page.goto('/login/');
  await signIn(page, email);
  await page.waitForURL(/\/app/);
  await page.goto('/');
  await page.getByRole('dialog').getByRole('button', { name: 'Not now' }).click();
  await expect(page.getByRole('main').getByRole('link', { name: 'Open App' })).toHaveCount(5);
  // Copies of the text may remain in the document as long as they are hidden, hence the filter on
  // visible ones before counting.
  await expect(page.getByText('No card required.').filter({ visible: true })).toHaveCount(0);
});

test('the sample portals show each party its own part, also long after they were built', async ({ page }) => {
  // Sets the page's clock 90 days ahead, at 86,400,000 milliseconds a day. It must happen before
  // the first goto so that the portal's scripts start with that date.
  await page.clock.install({ time: Date.now() + 90 * 86_400_000 });
  // Repeats the click together with its check, since a click on a page that has just loaded may
  // have no effect yet. The short timeout of 500 milliseconds keeps a fruitless try from using up
  // the time for the next one.
  const pressUntil = (name: string, notice: string) =>
    expect(async () => {
      await page.getByRole('button', { name }).first().click();
      await expect(page.getByText(notice)).toBeVisible({ timeout: 500 });
    }).toPass();
  await page.goto('/portal/customer/');
  await pressUntil('Approve quote', 'Quote approved — thank you');
  // The customer must not see the seller's figures, so even the words for them are ruled out, in
  // upper or lower case.
  await expect(page.getByRole('main')).not.toContainText(/margin|profit|cost/i);

  await page.goto('/portal/supplier/');
  await pressUntil('Confirm PO', 'Confirmed PO-283');
  await expect(page.getByRole('button', { name: 'Confirm PO' })).toHaveCount(2);
});
