import { expect, type Page } from '@playwright/test';

/**
 * Lists the parts that show a scroll bar without need: the page itself, sideways the sidebar and the screen, and each box
 * in the screen that hides less than a line.
 */
export const needlessScrollBars = (page: Page) =>
  page.evaluate(() => {
    const page = document.documentElement;
    const sideways = [page, ...document.querySelectorAll('aside, main')].filter(
      ({ scrollWidth, clientWidth }) => scrollWidth > clientWidth,
    );
    const down = page.scrollHeight > page.clientHeight ? ['the page, downwards'] : [];
    const boxes = [...document.querySelectorAll('main *')].filter((box) => {
      const hidden = box.scrollHeight - box.clientHeight;
      const { overflowY, scrollbarWidth } = getComputedStyle(box);
      return hidden > 0 && hidden < 12 && /auto|scroll/.test(overflowY) && scrollbarWidth !== 'none';
    });
    return [
      ...sideways.map(({ localName }) => `${localName}, sideways`),
      ...down,
      ...boxes.map((box) => `${box.ariaLabel ?? box.className}, downwards`),
    ];
  });

/** Waits for the workspace's screen with this heading, and checks that it has loaded whole and fits the window. */
export async function expectScreen(page: Page, heading: string | RegExp) {
  const main = page.getByRole('main');
  await expect(main.getByRole('heading', { level: 1, name: heading, exact: true })).toBeVisible();
  await expect(main.getByText(/^Loading.*…$/).filter({ visible: true })).toHaveCount(0);
  await expect(main.getByRole('button', { name: 'Try again' })).toHaveCount(0);
  expect(await needlessScrollBars(page), `scroll bars of ${heading}`).toEqual([]);
}
