/*
 * Two browser windows work on related accounts: the first only watches, while the second acts
 * through direct API calls. The test pays bills and sends a chat message from the second window,
 * and checks that the first one updates its task list, unread counts and system notifications
 * without a reload. The unread count of the bell runs through the whole test, from 5 to 6 to 7, so
 * the order of the steps matters.
 */
import { expect, test } from '../base';
import { connected, enter } from '../two-windows';

test('two people see what the other does, also after a lost connection', async ({
  page,
  context,
  browser,
  baseURL,
  email,
}) => {
  // A test can't see system notifications, so the page records each one's title and a way to click it.
  await context.grantPermissions(['notifications']);
  // An init script runs before the page's own scripts, so the app finds the replaced Notification
  // and PushManager from its first line on.
  await page.addInitScript(() => {
    const Shown = window.Notification;
    window.Notification = class extends Shown {
      // The headless shell reports "denied", whatever was granted.
      static override permission: NotificationPermission = 'granted';
      constructor(title: string, options?: NotificationOptions) {
        super(title, options);
        const button = document.createElement('button');
        button.textContent = `Notice: ${title}, ${options?.body}`;
        button.onclick = () => this.onclick?.(new Event('click'));
        document.body.append(button);
      }
    };
    // The test browser has no push service, so the subscription is faked.
    PushManager.prototype.subscribe = async () =>
      ({ endpoint: 'https://push.test/1', getKey: () => new ArrayBuffer(3) }) as unknown as PushSubscription;
  });
  // Listening starts before the sign-in, because the connection may open while enter is still at
  // work. It is awaited once the second window is in too.
  const hears = connected(page);
  await enter(page, email);
  const other = await browser.newPage({ baseURL });
  const act = await enter(other, `finance+${email}`);
  await hears;

  const bills: { id: number; number: string }[] = await act('GET', '/bills');
  const pay = (number: string) => act('POST', `/bills/${bills.find((bill) => bill.number === number)?.id}/mark-paid`);
  const task = (name: string) => page.getByRole('row').filter({ hasText: name });
  const bell = page.getByRole('complementary').getByRole('button', { name: 'Notifications' });
  const chat = page.getByRole('complementary').getByRole('link', { name: 'Chat' });
  await expect(task('DH-2210')).toBeVisible();
  await expect(bell).toHaveAccessibleName('Notifications, 5 unread');

  // A mailto link must not close the realtime connection.
  await page.getByRole('complementary').getByRole('link', { name: 'Help and support' }).click();
  // The wait is registered before the bill is paid, as a response that arrives earlier than the
  // wait would be missed.
  const pushed = page.waitForResponse('**/push/channelSubscriptions**');
  await pay('DH-2210');
  await expect(task('DH-2210')).toBeHidden();
  await expect(bell).toHaveAccessibleName('Notifications, 6 unread');
  const notice = page.getByRole('button', { name: 'Notice: Bill paid, DH-2210' });
  await expect(notice).toBeVisible();
  expect((await pushed).ok()).toBe(true);

  // Only the watching window loses its network. The other was opened with browser.newPage, which
  // gives it a context of its own, so its API calls still go through.
  await context.setOffline(true);
  await pay('MP-26');
  const [{ id }] = await act('GET', '/chat/conversations');
  await act('POST', `/chat/conversations/${id}/messages`, { body: 'All paid.' });
  // The paid bill still being listed proves that the page really was cut off. Without this check,
  // the row's absence after the reconnect would say nothing about catching up.
  await expect(task('MP-26')).toBeVisible();
  await context.setOffline(false);
  await expect(task('MP-26')).toBeHidden();
  await expect(bell).toHaveAccessibleName('Notifications, 7 unread');
  await expect(chat).toHaveAccessibleName('Chat, 3 unread');

  // The button hangs in the document body, which a reload would have thrown away, so finding it
  // here also shows that the page caught up in place.
  await notice.click();
  await expect(page).toHaveURL(/\/app\/money\?.*bill=live-\d+/);
});
