import type { Page, WebSocketRoute } from '@playwright/test';
import { expectAccessible } from '../accessibility';
import { expect, test } from '../base';
import { enter } from '../two-windows';

const chatLink = (page: Page) => page.getByRole('complementary').getByRole('link', { name: 'Chat' });
const railRow = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Conversations' }).getByRole('button', { name });
const rows = (page: Page) => page.getByRole('region', { name: /^Conversation / }).locator('[data-message-id]');

/** Intercepts the page's realtime socket. Messages sent while it is down are lost, so only a reload brings them. */
async function tapLine(page: Page) {
  const line = { isDown: false, socket: undefined as WebSocketRoute | undefined };
  await page.routeWebSocket(/access_token/, (socket) => {
    const server = socket.connectToServer();
    // Without the serial of the last message, the server replays nothing.
    socket.onMessage((frame) =>
      server.send(JSON.stringify({ ...JSON.parse(String(frame)), channelSerial: undefined })),
    );
    server.onMessage((frame) => {
      if (!line.isDown) socket.send(frame);
      if (String(frame).includes('"action":11')) line.socket = socket;
    });
  });
  return line;
}

test('two people talk in a channel, and one catches up after a lost connection', async ({
  page,
  browser,
  baseURL,
  email,
}) => {
  test.slow();
  const finn = await browser.newPage({ baseURL });
  const line = await tapLine(page);
  const finnsLine = await tapLine(finn);
  await enter(page, email);
  const act = await enter(finn, `finance+${email}`);
  await expect.poll(() => Boolean(line.socket && finnsLine.socket)).toBe(true);
  await chatLink(finn).click();
  await chatLink(page).click();
  await railRow(page, 'general').click();
  await expect(railRow(finn, 'general')).toBeVisible();

  await page.locator('[contenteditable=true]').click();
  await page.keyboard.type('@Fi');
  await page.getByRole('option', { name: 'Finn Berg' }).click();
  await page.keyboard.type('the figures are ');
  await page.keyboard.press('ControlOrMeta+b');
  await page.keyboard.type('final');
  await page
    .locator('input[type=file]')
    .setInputFiles({ name: 'figures.txt', mimeType: 'text/plain', buffer: Buffer.from('12') });
  await page.getByRole('button', { name: 'Send', exact: true }).click();

  await expect(railRow(finn, 'general')).toHaveAccessibleName('general 1 mention');
  await expect(chatLink(finn)).toHaveAccessibleName('Chat, 1 unread, 1 mention');
  await railRow(finn, 'general').click();
  const received = rows(finn).last();
  await expect(received).toContainText('@Finn Berg the figures are final');
  await expect(received.locator('strong')).toHaveText('final');
  await expect(received).toContainText('figures.txt');
  await expect(railRow(finn, 'general')).toHaveAccessibleName('general');
  await expect(chatLink(finn)).toHaveAccessibleName('Chat');

  await received.hover();
  await received.getByRole('button', { name: 'React with ✅' }).click();
  await received.getByRole('button', { name: 'Reply in thread' }).click();
  await finn.getByRole('region', { name: 'Thread' }).getByRole('textbox').fill('Booked.');
  await finn.keyboard.press('Enter');
  const sent = rows(page).last();
  await expect(sent.getByRole('button', { name: '✅ 1, react' })).toBeVisible();
  await sent.getByRole('button', { name: '1 reply' }).click();
  await expect(page.getByRole('region', { name: 'Thread' })).toContainText('Booked.');
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Close thread' }).click();
  await finn.getByRole('button', { name: 'Close thread' }).click();

  const before = await rows(page).count();
  const channels: { id: number; name: string }[] = await act('GET', '/chat/conversations');
  const say = (channel: string, body: string) =>
    act('POST', `/chat/conversations/${channels.find(({ name }) => name === channel)?.id}/messages`, { body });
  const missed = Array.from({ length: 60 }, (_, at) => `Missed ${at + 1}.`);
  line.isDown = true;
  for (const body of missed) await say('general', body);
  await say('billing', 'One here too.');
  await expect(rows(page)).toHaveCount(before);
  await line.socket?.close();
  line.isDown = false;

  await expect(rows(page)).toHaveCount(before + 60, { timeout: 30_000 });
  await expect(rows(page).filter({ hasText: 'Missed' })).toContainText(missed);
  await expect(rows(page).last()).toBeInViewport();
  await expect(railRow(page, 'general')).toHaveAccessibleName('general');
  await expect(railRow(page, 'billing')).toHaveAccessibleName('billing 1 unread');
  await expect(railRow(page, 'Bea Lindt')).toHaveAccessibleName(/2 unread$/);
  await expect(chatLink(page)).toHaveAccessibleName('Chat, 3 unread');
});

test('a link opens a conversation around one old message', async ({ page, email }) => {
  const act = await enter(page, email);
  const channels: { id: number; name: string }[] = await act('GET', '/chat/conversations');
  const id = channels.find(({ name }) => name === 'check-in')?.id;
  const newestFirst: { id: number }[] = await act('GET', `/chat/conversations/${id}/messages`);
  const old = newestFirst.at(-1);
  await page.goto(`/app/chat/c/${id}/m/${old?.id}`);
  await expect(page.locator(`[data-message-id="${old?.id}"]`)).toBeInViewport();
  await expect(page).toHaveURL(`/app/chat/c/${id}`);
  await page.getByRole('button', { name: 'Back to latest' }).click();
  await expect(rows(page).first()).toHaveAttribute('data-message-id', String(old?.id));
  await expect(rows(page).last()).toBeInViewport();

  // In a low window the messages need the room of the formatting bar.
  await page.setViewportSize({ width: 640, height: 400 });
  const bar = page.getByRole('toolbar', { name: 'Formatting' });
  await expect(bar).toBeHidden();
  await page.locator('[contenteditable=true]').fill('Terms');
  await page.keyboard.press('ControlOrMeta+a');
  await expect(bar).toBeVisible();
});
