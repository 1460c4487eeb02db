/*
 * These tests take the dialog for a new document along three ways: a file dropped on the
 * assistant, the keyboard alone, and a mouse that clicks twice. They check that the steps follow
 * one another without skipping, that failures can be retried from the same screen, and that the
 * focus goes back to where it came from. The uploaded files hold nothing but a PDF header, so what
 * the dialog knows of them comes from their names.
 */
import type { Locator } from '@playwright/test';
import { expectAccessible } from '../accessibility';
import { expect, pressEnter, signIn, test } from '../base';

test('a document is dropped on the assistant, named, and put with its client', async ({ page, email, trouble }) => {
  await page.goto('/app/');
  await signIn(page, email);
  // A DataTransfer exists only inside the browser, so it is built there and kept through a handle.
  // The dragover and drop events then share the same file.
  const dataTransfer = await page.evaluateHandle(() => {
    const transfer = new DataTransfer();
    transfer.items.add(new File(['%PDF-1.1'], 'Osterby Books agreement.pdf', { type: 'application/pdf' }));
    return transfer;
  });
  const assistant = page.getByRole('button', { name: 'Open Plov AI' });
  // An event sent before the app listens is simply lost. The dragover is therefore repeated, with
  // a short wait of 200 ms each time, until the assistant's picture reacts.
  await expect(async () => {
    await assistant.dispatchEvent('dragover', { dataTransfer });
    await expect(assistant.locator('img[src*=surprised]')).toBeVisible({ timeout: 200 });
  }).toPass();
  await assistant.dispatchEvent('drop', { dataTransfer });

  const dialog = page.getByRole('dialog', { name: 'New document' });
  await expect(dialog.getByText('Got Osterby Books agreement.pdf')).toBeVisible();
  await expectAccessible(page);
  await pressEnter(dialog.getByRole('button', { name: 'Continue' }));
  await expect(dialog.getByRole('button', { name: /^AR contract Suggested/i })).toHaveAttribute('aria-pressed', 'true');
  await expectAccessible(page);
  await pressEnter(dialog.getByRole('button', { name: /^Other/ }));
  // In a low window, the button and the reason of a refusal stay in sight.
  await page.setViewportSize({ width: 1024, height: 400 });
  await pressEnter(dialog.getByRole('button', { name: 'Continue' }));
  // The client is recognized although the type was changed to Other one step earlier.
  await expect(dialog.getByText('This looks like a document with Osterby Books')).toBeVisible();
  await expectAccessible(page);

  const create = dialog.getByRole('button', { name: 'Create document' });
  await expect(create).toBeInViewport({ ratio: 0.9 });
  // Creation is disturbed at two stages. The first attempt is refused when it asks for an upload
  // address and must show the reason; the second meets trouble when the upload is completed and
  // must still end on the new document's page.
  await trouble('/files/upload-url', { status: 500, detail: 'Out of order.' });
  await pressEnter(create);
  await expect(dialog.getByRole('alert')).toHaveText('Out of order.');
  await expect(dialog.getByRole('alert')).toBeInViewport({ ratio: 0.9 });
  await trouble('/files/*/complete', 'lost');
  await pressEnter(create);
  await expect(page.getByRole('heading', { name: 'Osterby Books agreement.pdf' })).toBeVisible();
});

test('the dialog is left by keyboard, and the focus finds its way back', async ({ page, email }) => {
  await page.goto('/app/');
  await signIn(page, email);
  const start = page.getByRole('button', { name: 'New document' });
  await pressEnter(start);
  await expect(page.getByRole('button', { name: /^From a template 2 templates/ })).toBeVisible();
  // These keys depend on the tab order: the first Tab has to reach the choice that Enter opens,
  // and the next Tab has to reach the file button.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Tab');
  await expect(page.getByRole('button', { name: 'Select files' })).toBeFocused();
  await page.keyboard.press('Escape');
  // Escape closes the dialog, and the focus must return to the button that opened it, or a
  // keyboard user would start again from the top.
  await expect(start).toBeFocused();
});

test('a double click is one intent: it opens the dialog, and goes one step on', async ({ page, email }) => {
  await page.goto('/app/');
  await signIn(page, email);
  /** The second click comes once the screen has answered the first, as a hand's does. */
  const doubleClick = async (button: Locator, next: Locator) => {
    await button.click();
    await expect(next).toBeEnabled();
    // The pointer has not moved since the first click, so this press hits whatever now lies under
    // it, possibly a control of the next screen. The count of 2 marks it as the second half of a
    // double click.
    await page.mouse.down({ clickCount: 2 });
    await page.mouse.up({ clickCount: 2 });
  };
  const dialog = page.getByRole('dialog', { name: 'New document' });
  const upload = dialog.getByRole('button', { name: /^Upload/ });
  await doubleClick(page.getByRole('button', { name: 'New document' }), upload);
  // This click works only if the dialog is still on its first step, which shows that the second
  // click chose nothing.
  await upload.click();
  await dialog
    .locator('input[type=file]')
    .first()
    .setInputFiles({ name: 'Quillby agreement.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.1') });
  const next = dialog.getByRole('button', { name: 'Continue' });
  await next.click();
  await dialog.getByRole('button', { name: /^Other/ }).click();

  const create = dialog.getByRole('button', { name: 'Create document' });
  await doubleClick(next, create);
  // The button must still be waiting to be pressed. Had the second click gone through to it, the
  // creation would have begun by itself.
  await expect(create).toBeEnabled();
  await create.click();
  await expect(page.getByRole('heading', { name: 'Quillby agreement.pdf' })).toBeVisible();
});
