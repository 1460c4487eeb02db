import { expect, greeting, test } from '../base';

test('without settings the workspace opens at once and asks nobody', async ({ page, baseURL }) => {
  const asked: string[] = [];
  page.on('request', (request) => {
    if (['fetch', 'xhr'].includes(request.resourceType()) || !request.url().startsWith(`${baseURL}`)) {
      asked.push(request.url());
    }
  });
  await page.goto('/app/');
  await expect(greeting(page)).toBeVisible();
  expect(asked).toEqual([]);
});
