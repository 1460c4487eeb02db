/*
 * An account can belong to several organizations, and these tests check which one a page works
 * with. The choice belongs to the page or tab: it must survive a change made elsewhere, a trip to
 * another site, a reload and a sign-in. Most tests prepare their data through the act function
 * that enter returns, then use the interface, and the first one also reads the result back through
 * the API. The last test follows a visitor on a bill link while the same browser signs in.
 */
import type { Page } from '@playwright/test';
import { expect, signIn, test } from '../base';
import { enter } from '../two-windows';

test('a page that shows one organization saves to it and deletes it, though another was chosen meanwhile', async ({
  page,
  email,
}) => {
  // The button that opens the confirmation and the one that confirms it share a name. Taking the
  // last match reaches the confirming one while the dialog is open.
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  const act = await enter(page, email);
  const [first] = (await act('GET', '/me')).organizations;
  const second = await act('POST', '/organizations', { name: 'Second Studio' });
  // The last argument names the organization to ask, so the note can be read whatever the page
  // shows at the moment.
  const noteOf = async ({ id }: { id: number }) => (await act('GET', '/invoice-template', undefined, id)).default_note;
  const secondNote = await noteOf(second);

  await page.goto('/app/settings/templates');
  await page.getByRole('button', { name: /^Standard invoice/ }).click();
  await page.getByLabel('Default invoice note').fill('For the first one');
  await page.getByRole('complementary').getByTitle(`${first.name} · Administrator`).click();
  // The handler must be in place before the click that raises the question. Dismissing it keeps
  // the page, with its unsaved note, although another organization has just been picked. The
  // promise lets the test go on only after that.
  const stayed = new Promise((resolve) => page.once('dialog', (question) => question.dismiss().then(resolve)));
  await page.getByRole('button', { name: 'Second Studio' }).click();
  await stayed;

  await press('Save changes');
  await press('Save changes');
  await expect(page.getByText('All changes saved')).toBeVisible();
  expect(await noteOf(first)).toBe('For the first one');
  // The second organization's note is compared with the one read at the start, so a save that went
  // to the wrong place would show here.
  expect(await noteOf(second)).toBe(secondNote);

  await page.reload();
  await press('Organization');
  await press('Delete organization');
  // The name in the question is checked before the deletion is confirmed, as this is the last
  // point at which the wrong organization could be noticed.
  await expect(page.getByRole('alertdialog')).toContainText(`Delete ${first.name}?`);
  await press('Delete organization');
  await expect(page.getByRole('complementary').getByTitle('Second Studio · Administrator')).toBeVisible();
  // For arrays, toMatchObject also compares the length, so the second organization must be the
  // only one left.
  expect((await act('GET', '/me')).organizations).toMatchObject([{ id: second.id }]);
});

test('each tab keeps its own organization, also on the way back from Slack, and hands it to the tabs it opens', async ({
  page,
  context,
  email,
}) => {
  const act = await enter(page, email);
  const [{ name: first }] = (await act('GET', '/me')).organizations;
  const second = await act('POST', '/organizations', { name: 'Second Studio' });
  await act('PATCH', '/organization', { onboarding_completed: true }, second.id);
  const sidebar = (tab: Page) => tab.getByRole('complementary');
  const shows = (tab: Page, name: string) =>
    expect(sidebar(tab).getByTitle(`${name} · Administrator`)).toBeVisible({ timeout: 30_000 });
  // Takes a key press or click that is already under way and gives back the tab that it opens.
  const opened = async (press: Promise<void>) => (await Promise.all([context.waitForEvent('page'), press]))[0];

  const other = await context.newPage();
  await other.goto(`/app/money?org=${second.id}`);
  await shows(other, 'Second Studio');

  await sidebar(page).getByRole('link', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Integrations' }).click();
  const slack = page.getByRole('region', { name: 'Slack' });
  for (const name of ['Disconnect', 'Yes, disconnect', 'Connect Slack'])
    await slack.getByRole('button', { name }).click();
  await page.waitForURL(/visit/);
  // While the first tab is away at the Slack consent page, the other one keeps working in the
  // second organization. On its return the first tab must not take over that more recent choice.
  await sidebar(other).getByRole('link', { name: 'Clients' }).click();
  await page.getByRole('button', { name: 'Allow' }).click();
  await shows(page, first);

  const settings = sidebar(page).getByRole('link', { name: 'Settings' });
  // New tabs are opened once by keyboard and once by mouse, from tabs in different organizations.
  // Each must show the organization of the tab it came from.
  await shows(await opened(settings.press('ControlOrMeta+Enter')), first);
  const clients = sidebar(other).getByRole('link', { name: 'Clients' });
  await shows(await opened(clients.click({ modifiers: ['ControlOrMeta'] })), 'Second Studio');
  await page.reload();
  await shows(page, first);
});

test('a link opens its own organization through the sign-in, and a vendor gets back to theirs', async ({
  page,
  browser,
  baseURL,
  email,
}) => {
  const act = await enter(page, `vendor+${email}`);
  const [customer] = (await act('GET', '/me')).organizations;
  const own = await act('POST', '/organizations', { name: 'Own Studio' });

  const other = await browser.newPage({ baseURL });
  // The link names an organization, and this window has no session yet, so the org parameter has
  // to last through the whole sign-in.
  await other.goto(`/app/money?invoice=live-1&org=${own.id}`);
  await signIn(other, `vendor+${email}`);
  await other.getByRole('button', { name: 'Skip for now' }).click();
  const sidebar = other.getByRole('complementary');
  await sidebar.getByTitle('Own Studio · Administrator').click();
  await other.getByRole('button', { name: customer.name }).click();
  await sidebar.getByTitle(`${customer.name} · Vendor`).click();
  // With the menu open, a vendor in the customer's organization gets no offer to create one.
  await expect(other.getByRole('button', { name: 'New organization' })).toBeHidden();
  await other.keyboard.press('Escape');

  // At phone width the switcher sits in the banner instead of the sidebar, and from there the
  // vendor must get back as well.
  await other.setViewportSize({ width: 390, height: 800 });
  await other.getByRole('banner').getByTitle(`${customer.name} · Vendor`).click();
  await other.getByRole('button', { name: 'Own Studio' }).click();
  await expect(other.getByRole('banner').getByTitle('Own Studio · Administrator')).toBeVisible();
});

test('what is typed on a bill link stays when somebody signs in in another tab', async ({
  page,
  browser,
  baseURL,
  email,
}) => {
  // The link is fetched from a window with its own context, so the page that opens it below is
  // still signed out.
  const act = await enter(await browser.newPage({ baseURL }), email);
  const [request] = await act('GET', '/bills/requests');
  const { link } = await act('POST', `/bills/requests/${request.id}/resend`);
  await page.goto(link);
  await page.getByLabel('Your name').fill('Vic');

  // This tab belongs to the same context as the page and shares its storage, which is how the
  // sign-in can reach the bill link.
  const tab = await page.context().newPage();
  // The open page has to ask who is signed in by itself. The wait begins before the sign-in so
  // that this request is not missed.
  const known = page.waitForResponse('**/api/me');
  await enter(tab, email);
  await known;
  await expect(tab.getByRole('complementary')).toBeVisible();
  await expect(page.getByRole('link', { name: 'Open App' })).toBeVisible();
  // The typed name lives only in the form, so it would be lost if the page answered the sign-in
  // with a reload.
  await expect(page.getByLabel('Your name')).toHaveValue('Vic');
});
