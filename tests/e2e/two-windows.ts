import type { Page } from '@playwright/test';
import { expect, signIn } from './base';

/** Signs in, and returns a helper that calls the API as that person, by default in their first organization. */
export async function enter(page: Page, email: string) {
  const asked = page.waitForRequest('**/api/me');
  await page.goto('/app/');
  await signIn(page, email);
  const { authorization = '' } = (await asked).headers();
  return async (method: 'GET' | 'POST' | 'PATCH', path: string, data?: object, organization?: number) => {
    const headers = { authorization, ...(organization && { 'X-Organization-Id': `${organization}` }) };
    const answer = await page.request.fetch(`/api${path}`, { method, data, headers });
    expect(answer.ok(), `${method} ${path}`).toBe(true);
    return answer.json();
  };
}

/** Waits until the page's realtime channel is attached. */
export async function connected(page: Page) {
  const line = await page.waitForEvent('websocket');
  await line.waitForEvent('framereceived', ({ payload }) => String(payload).includes('"action":11'));
}
