import { findViolations } from '../accessibility';
import { expect, greeting, signIn, test } from '../base';
import { findHarm, poisonAnswers } from '../walks/hostile';
import { AREAS, OTHER_PAGES } from '../walks/screens';
import { DESKTOP, PHONE, startWalk } from '../walks/walk';

/** The People section opens only for an organization of this name. */
const PILOT = 'Larkmoor Test';
const REASON = 'The database is down.';
const READS_AS_EMPTY =
  /\bNo \w+( \w+)? (yet|found|match)|Nothing (needs|here)|All caught up|not found|Needs you\s*0|\b0 of \d/i;

test('each page outside the workspace tells of a dropped connection, and can try again', async ({ page, email }) => {
  await page.goto('/login/');
  await signIn(page, `operator+${email}`);
  await expect(greeting(page)).toBeVisible();
  let isDown = true;
  await page.route(/\/api\/(?!me$)/, (route) => (isDown ? route.abort() : route.fallback()));
  const main = page.getByRole('main');
  for (const address of OTHER_PAGES) {
    isDown = true;
    await page.goto(address);
    await expect(main, address).toContainText("Plovrin can't be reached");
    await expect(main, address).not.toContainText(READS_AS_EMPTY);
    isDown = false;
    const answered = page.waitForResponse('**/api/**');
    await main.getByRole('button', { name: 'Try again' }).click();
    await answered;
    await expect(main, address).not.toContainText("Plovrin can't be reached");
  }
});

test('a failed first read leaves neither the console nor the chat of a vendor without a way on', async ({
  page,
  email,
}) => {
  let isDown = true;
  await page.goto('/app/chat/');
  await page.route('**/api/chat/conversations', (route) => (isDown ? route.abort() : route.fallback()));
  await signIn(page, `vendor+${email}`);
  await expect(page.getByRole('main')).toContainText("Plovrin can't be reached");
  await expect(page.getByRole('main').getByRole('button', { name: /^(Try again|Retry)$/ })).toBeVisible();

  await page.route('**/api/me', (route) => (isDown ? route.abort() : route.fallback()));
  await page.goto('/admin/push/');
  await expect(page.getByText("Your account couldn't be loaded")).toBeVisible();
  isDown = false;
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByText('only available to Plovrin platform administrators')).toBeVisible();
});

for (const [area, screens] of Object.entries(AREAS)) {
  test.describe(area, () => {
    test.slow();
    let walk: Awaited<ReturnType<typeof startWalk>>;

    test.beforeEach(async ({ page, email }) => {
      walk = await startWalk(page, email);
      await walk.settle();
      if (area !== 'people') return;
      await walk.api('PATCH', '/organization', { name: PILOT });
      await page.reload();
      await walk.settle();
    });
    test.afterEach(({ page }) => page.unrouteAll({ behavior: 'ignoreErrors' }));

    test('each screen passes the accessibility scan in both themes', async ({ page }) => {
      for (const screen of screens) {
        await walk.open(screen);
        await walk.eachTab(screen, async (tab) => {
          for (const theme of ['dark', 'light']) {
            await page.locator('html').evaluate((html, to) => html.setAttribute('data-theme', to), theme);
            await walk.settle();
            expect.soft(await findViolations(page), `${screen.at} ${tab}, ${theme}`).toEqual([]);
          }
        });
      }
    });

    test('hostile names neither run nor overflow', async ({ page }) => {
      const details = walk.main.getByRole('button', { name: 'Details', exact: true });
      async function expectUnharmed(where: string) {
        await walk.settle();
        expect.soft(await findHarm(page), where).toEqual([]);
      }

      await poisonAnswers(page, PILOT);
      await page.reload();
      await walk.settle();
      for (const screen of screens) {
        await walk.open(screen);
        if (screen.isRecord) await expect(walk.main).toContainText('onerror');
        await walk.eachTab(screen, async (tab) => {
          await expectUnharmed(`${screen.at} ${tab}, on a desktop`);
          await page.setViewportSize(PHONE);
          await expectUnharmed(`${screen.at} ${tab}, on a phone`);
          // On a phone, the tabs beside a document are in a drawer.
          if (tab && (await details.isVisible())) {
            await details.click();
            await expectUnharmed(`${screen.at} ${tab}, in the drawer`);
            await page.keyboard.press('Escape');
          }
          await page.setViewportSize(DESKTOP);
          await walk.settle();
        });
      }
    });

    test('each screen tells that the API fails, and can try again', async ({ page }) => {
      let isDown = false;
      // Without /me there is no workspace to walk.
      await page.route(/\/api\/(?!me$)/, (route) =>
        isDown ? route.fulfill({ status: 500, json: { detail: REASON } }) : route.fallback(),
      );
      const retry = walk.main.getByRole('button', { name: /^(Try again|Retry)$/ }).first();

      async function expectTold(where: string) {
        await expect.soft(walk.main, where).toContainText(REASON);
        await expect.soft(retry, where).toBeVisible();
        await expect.soft(walk.main, where).not.toContainText(READS_AS_EMPTY, { useInnerText: true });
      }
      const recover = (where: string) =>
        expect(async () => {
          if (await retry.isVisible()) await retry.click({ timeout: 5000 });
          await walk.settle();
          expect(await walk.main.innerText()).not.toContain(REASON);
        }, `${where} recovers`).toPass({ intervals: [0], timeout: 60_000 });

      for (const screen of screens) {
        const { at, isRecord, press, readsNothing = [] } = screen;
        if (isRecord && readsNothing !== true) {
          // The record's list has loaded, and only its own reads fail.
          isDown = true;
          await walk.open(screen);
          await walk.eachTab(screen, async (tab) => {
            if (!readsNothing.includes(tab)) await expectTold(`${at} ${tab}`);
          });
          isDown = false;
          await walk.eachTab(screen, (tab) => recover(`${at} ${tab}`));
        }
        if (press) continue;
        isDown = true;
        await page.goto(await walk.addressOf(screen));
        await walk.settle();
        if (isRecord || readsNothing !== true) await expectTold(`${at}, opened by its address`);
        isDown = false;
        await recover(at);
      }
    });
  });
}
