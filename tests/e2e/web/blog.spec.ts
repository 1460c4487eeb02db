import { expectAccessible } from '../accessibility.ts';
import { expect, test } from '../base.ts';

test.describe('with scripts off', () => {
  test.use({ javaScriptEnabled: false });

  test('read an article, open a question and go on to the security guide', async ({ page }) => {
    await page.goto('/solutions/contract-to-invoice');
    await expect(page).toHaveTitle('From signed contract to first invoice, without retyping — Plovrin');
    await expect(page.getByRole('cell', { name: '$16,800' })).toBeVisible();
    const answer = page.getByText('You can upload an agreement that was signed on paper');
    await expect(answer).toBeHidden();
    await page.getByText('Does the contract have to be signed in Plovrin?').click();
    await expect(answer).toBeVisible();
    await expect(page.getByRole('link', { name: 'Share on LinkedIn' })).toHaveAttribute(
      'href',
      /\?url=https%3A%2F%2Fplovrin\.example%2Fsolutions%2Fcontract-to-invoice$/,
    );
    await page.getByRole('link', { name: 'Security and Trust' }).click();
    await expect(page.locator('#questions')).toContainText('Reviewed October 18, 2026');
  });
});

test('find articles by topic, and meet "not found" where no page was built', async ({ page }) => {
  const posts = page.getByRole('list', { name: 'Posts' }).getByRole('link');
  await page.goto('/blog?topic=Growth');
  await posts.click();
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Agency billing');
  await expectAccessible(page);

  await page.getByRole('navigation', { name: 'Breadcrumb' }).getByRole('link', { name: 'Blog' }).click();
  await page.getByRole('link', { name: 'Operations', exact: true }).click();
  await expect(posts).toHaveCount(3);
  await expectAccessible(page);
  await posts.filter({ hasText: 'Securing' }).click();
  await expect(page.getByRole('heading', { name: /^Securing/ })).toBeInViewport();

  await page.goto('/legal/imprint');
  await expect(page.getByRole('heading', { name: 'Page not found' })).toBeVisible();
});
