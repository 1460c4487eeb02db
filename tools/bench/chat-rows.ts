import { MESSAGE_PAGE } from '../../src/chat/chat-rules.ts';
import { watchRows } from './changed-row.ts';
import type { Measure } from './measure.ts';
import { settled } from './waiting.ts';

const name = 'chat rows drawn again among 2,000';
const ROW = '[data-message-id]';
const COUNT = 2000;

/** A history by two people in turn, whose ids lie below those of all real messages. */
const history = (conversation_id: number) =>
  Array.from({ length: COUNT }, (_, at) => ({
    id: at + 1,
    conversation_id,
    author_user_id: 900 + (at % 2),
    author_name: at % 2 ? 'Ola' : 'Per',
    body: `Line ${at}`,
    created_at: new Date(Date.now() - (COUNT - at) * 600_000).toISOString(),
  }));

export const chatRows: Measure = {
  name,
  async run({ member }) {
    const page = await member.newPage();
    await page.addInitScript(watchRows, ROW);
    await page.route(/\/chat\/conversations\/\d+\/messages/, (route) => {
      if (route.request().method() !== 'GET') return route.fallback();
      const { pathname, searchParams } = new URL(route.request().url());
      const all = history(Number(pathname.split('/').at(-2)));
      // The one older page brings all the rest, which spares the bench 38 presses.
      return route.fulfill({
        json: searchParams.has('before') ? all.slice(0, -MESSAGE_PAGE) : all.slice(-MESSAGE_PAGE),
      });
    });
    await page.goto('/app/chat', { waitUntil: 'networkidle' });
    const asked = page.waitForRequest('**/messages');
    await page.getByRole('button', { name: /^general/ }).click();
    const request = await asked;
    await page.getByRole('button', { name: 'Load older messages' }).click();
    await page
      .locator(ROW)
      .nth(COUNT - 1)
      .waitFor();
    await page.locator('[contenteditable=true]').focus();

    async function count(change: () => Promise<unknown>) {
      await settled(page);
      await page.evaluate('drawnRows.clear()');
      await change();
      await settled(page);
      return Number(await page.evaluate('drawnRows.size'));
    }
    const byMessage = await count(async () => {
      const headers = { authorization: request.headers().authorization ?? '' };
      await page.request.post(request.url(), { headers, data: { body: 'One more line' } });
      await page.locator(ROW).nth(COUNT).waitFor();
    });
    const byKey = await count(() => page.keyboard.press('a'));
    return [
      // No row at all would mean that the bench no longer sees what React draws.
      {
        what: `${name}: an arriving message`,
        measured: String(byMessage),
        budget: '2',
        isWithin: [1, 2].includes(byMessage),
      },
      { what: `${name}: a key in the composer`, measured: String(byKey), budget: '0', isWithin: byKey === 0 },
    ];
  },
};
