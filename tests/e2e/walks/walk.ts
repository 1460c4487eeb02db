import type { Page, Request } from '@playwright/test';
import { expect } from '../base';
import { enter } from '../two-windows';
import type { Screen } from './screens';

export const DESKTOP = { width: 1440, height: 900 };
export const PHONE = { width: 390, height: 800 };

/** Signs in, and returns the steps that lead through the screens. */
export async function startWalk(page: Page, email: string) {
  const underWay = new Set<Request>();
  page.on('request', (request) => underWay.add(request));
  page.on('requestfinished', (request) => underWay.delete(request));
  page.on('requestfailed', (request) => underWay.delete(request));
  page.on('domcontentloaded', () => underWay.clear());

  await page.setViewportSize(DESKTOP);
  await page.emulateMedia({ reducedMotion: 'reduce' });
  const api = await enter(page, email);
  const main = page.getByRole('main');

  /** Waits until requests, spinners and transitions have ended. It looks twice, as one answer can lead to a request. */
  async function settle() {
    let calmLooks = 0;
    const look = async () => {
      const moving = await page.evaluate(async () => {
        await new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)));
        const spinners = [...document.querySelectorAll('.animate-spin')].filter((one) => one.checkVisibility());
        const ending = document
          .getAnimations()
          .filter((one) => one.playState === 'running' && one.effect?.getTiming().iterations === 1);
        return spinners.length + ending.length;
      });
      calmLooks = moving + underWay.size === 0 ? calmLooks + 1 : 0;
      return calmLooks;
    };
    await expect(main).toBeVisible();
    await expect
      .poll(look, { message: `${page.url()} ends loading`, intervals: [30], timeout: 30_000 })
      .toBeGreaterThan(1);
  }

  async function addressOf({ at }: Screen) {
    const [mark, list] = /\{(.+)\}/.exec(at) ?? [];
    return `/app${mark && list ? at.replace(mark, (await api('GET', list))[0].id) : at}`;
  }

  /** Goes to an address inside the running workspace, which keeps the lists that it has loaded. */
  async function goTo(address: string) {
    await page.evaluate((to) => {
      history.pushState(null, '', to);
      dispatchEvent(new PopStateEvent('popstate'));
    }, address);
    await settle();
  }

  async function press({ press: text }: Screen) {
    if (!text) return;
    await main.getByText(text).first().click();
    await settle();
  }

  /** Calls `check` on the screen that is open, and on each other tab of a record. */
  async function eachTab({ isRecord }: Screen, check: (tab: string) => Promise<void>) {
    const tabs = isRecord ? await main.getByRole('tab').all() : [];
    if (tabs.length === 0) return check('');
    for (const tab of tabs) {
      await tab.click();
      await settle();
      await check((await tab.innerText()).replace(/\s*\d+$/, ''));
    }
  }

  async function open(screen: Screen) {
    await goTo(await addressOf(screen));
    await press(screen);
  }

  return { api, main, settle, addressOf, open, eachTab };
}
