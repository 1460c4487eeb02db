import { test as base, expect, type Locator, type Page } from '@playwright/test';
import type { Message } from '../../stand-in/sign-in/messages.ts';
import { PASSWORD } from '../../stand-in/stand-in.ts';
import type { Trouble } from '../../stand-in/trouble.ts';

export { expect };

type Fixtures = {
  /** An e-mail address unique to the test, with its own organization and data. */
  email: string;
  /**
   * Injects a fault into the page's next request to an API path. With a method before the path, as in "POST /comments",
   * requests with other methods pass, such as the read that precedes a creation.
   */
  trouble: (request: string, trouble: Trouble) => Promise<unknown>;
  /** The link or code that was last sent to an address. */
  lastMessage: (to: string) => Promise<string>;
  /**
   * Fails the test if the page threw an error or requested a route that the stand-in lacks. The page runs without what
   * the oldest supported browsers lack.
   */
  noFaults: undefined;
};

export const test = base.extend<Fixtures>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads from the pattern what a fixture needs
  email: ({}, use, { testId, retry }) => use(`kim-${testId}-${retry}@x.co`),

  trouble: ({ page }, use) =>
    use((request, trouble) => {
      const [path, method] = request.split(' ').reverse();
      let isSpent = false;
      return page.route(`**/api${path}`, async (route) => {
        if (isSpent || (method && route.request().method() !== method)) return route.fallback();
        isSpent = true;
        if (trouble === 'lost') {
          await route.fetch();
          await route.abort();
        } else if ('after' in trouble) {
          const response = await route.fetch();
          await trouble.after;
          await route.fulfill({ response });
        } else {
          const { status, code, detail = `Trouble: ${status}` } = trouble;
          await route.fulfill({ status, json: { detail, code } });
        }
      });
    }),

  lastMessage: ({ request }, use) =>
    use(async (to) => {
      const messages: Message[] = await (await request.get(`/stand-in/messages/${to}`)).json();
      return messages.at(-1)?.content ?? '';
    }),

  noFaults: [
    async ({ page, context }, use) => {
      await context.addInitScript(() => {
        Reflect.deleteProperty(URL, 'canParse');
        Reflect.deleteProperty(URLSearchParams.prototype, 'size');
      });
      const faults: string[] = [];
      page.on('pageerror', (error) => faults.push(String(error)));
      page.on('response', (answer) => {
        if (answer.status() === 501) faults.push(`No answer to ${answer.request().method()} ${answer.url()}`);
      });
      await use(undefined);
      expect(faults).toEqual([]);
    },
    { auto: true },
  ],
});

/** Fills in and submits the sign-in form that the page is showing. */
export async function signIn(page: Page, email: string, password = PASSWORD) {
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
}

/** Presses Enter on a control. Unlike `click`, Playwright's `press` does not wait until the control is enabled. */
export async function pressEnter(control: Locator) {
  await expect(control).toBeEnabled();
  await control.press('Enter');
}

/** The greeting heading of the workspace's home screen. */
export const greeting = (page: Page, name = '') =>
  page.getByRole('heading', { name: new RegExp(`^Good (morning|afternoon|evening)${name && `, ${name}`}`) });

export async function signOut(page: Page) {
  await page.getByRole('complementary').getByRole('button', { expanded: false }).last().click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  // Until the workspace is gone, a sign-in would fill the Email field of My Account.
  await expect(page.getByRole('complementary')).toBeHidden();
}
