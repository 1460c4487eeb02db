import { expect, type Page } from '@playwright/test';

/** Waits for the workspace's screen with this heading, and checks that it has loaded whole and fits the window. */
export async function expectScreen(page: Page, heading: string | RegExp) {
  const main = page.getByRole('main');
  await expect(main.getByRole('heading', { level: 1, name: heading, exact: true })).toBeVisible();
  await expect(main.getByText(/^Loading.*…$/).filter({ visible: true })).toHaveCount(0);
  await expect(main.getByRole('button', { name: 'Try again' })).toHaveCount(0);
  const overflow = await main.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth);
  expect(overflow, `sideways scrolling of ${heading}`).toBe(0);
}
