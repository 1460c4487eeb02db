import { expect, type Page } from '@playwright/test';

/** Lists the frame's parts that show a scroll bar without need: the page itself, and sideways the sidebar and the screen. */
export const needlessScrollBars = (page: Page) =>
  page.evaluate(() => {
    const page = document.documentElement;
    const sideways = [page, ...document.querySelectorAll('aside, main')].filter(
      ({ scrollWidth, clientWidth }) => scrollWidth > clientWidth,
    );
    const down = page.scrollHeight > page.clientHeight ? ['the page, downwards'] : [];
    return [...sideways.map(({ localName }) => `${localName}, sideways`), ...down];
  });

/** Waits for the workspace's screen with this heading, and checks that it has loaded whole and fits the window. */
export async function expectScreen(page: Page, heading: string | RegExp) {
  const main = page.getByRole('main');
  await expect(main.getByRole('heading', { level: 1, name: heading, exact: true })).toBeVisible();
  await expect(main.getByText(/^Loading.*…$/).filter({ visible: true })).toHaveCount(0);
  await expect(main.getByRole('button', { name: 'Try again' })).toHaveCount(0);
  expect(await needlessScrollBars(page), `scroll bars of ${heading}`).toEqual([]);
}
