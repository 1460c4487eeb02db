/*
 * Drives the e-signature dialog in a real browser: a field is dropped and dragged on a sheet, the
 * invitation is previewed and sent, and fields are added from the keyboard. Both tests sign in,
 * find a document by search and open the dialog from it. Positions are read as bounding boxes and
 * compared with the sheet, the pointer's path or another field, so the checks hold wherever the
 * dialog lies in the window.
 */
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

test('a field is dropped on a page and moved, and the invitation is previewed without its note’s script', async ({
  page,
  email,
}) => {
  await page.route('**/api/signature-requests', async (route) => {
    // The request still reaches the server. Only `message` in its JSON answer is replaced, so the
    // dialog goes on with real data while the preview has to clean up hostile markup.
    const response = await route.fetch();
    const message =
      '<p onclick="document.title=1">Back by Friday<img src="cid:logo"></p><a href="https://example.com/">Terms</a>';
    await route.fulfill({ response, json: { ...(await response.json()), message } });
  });
  await page.goto('/app/documents');
  await signIn(page, email);
  await page.getByRole('searchbox', { name: 'Search documents' }).fill('Rate card');
  await page.getByText('Rate card.pdf').first().click();
  await page.getByRole('button', { name: 'Send for e-signature' }).click();
  const layer = page.getByRole('dialog', { name: 'Send for e-signature' });
  const sheet = layer.locator('[data-sheet]');
  await expect(sheet.getByRole('img')).toBeVisible();

  await layer
    .getByRole('button', { name: 'Signature', exact: true })
    .dragTo(sheet, { targetPosition: { x: 100, y: 200 } });
  const field = sheet.getByRole('button', { name: 'Signature' });
  // Gives the field's offset from the sheet, rounded to tens: 103 and 198 become 100 and 200.
  // While either box is missing the result is null, so the poll tries again.
  const place = async () => {
    const box = await field.boundingBox();
    const paper = await sheet.boundingBox();
    return box && paper && [Math.round((box.x - paper.x) / 10) * 10, Math.round((box.y - paper.y) / 10) * 10];
  };
  await expect.poll(place).toEqual([100, 200]);

  // Picking up an unselected field changes the toolbar, which must not move the page under the pointer.
  await page.keyboard.press('Escape');
  const start = (await field.boundingBox()) ?? { x: 0, y: 0 };
  // The pointer takes the field 30 by 10 pixels inside its corner and lets go at 80 by 40, so the
  // field itself must move by 50 and 30.
  await page.mouse.move(start.x + 30, start.y + 10);
  await page.mouse.down();
  await page.mouse.move(start.x + 80, start.y + 40, { steps: 3 });
  await page.mouse.up();
  await expect
    .poll(() => field.boundingBox())
    .toMatchObject({ x: expect.closeTo(start.x + 50, 0), y: expect.closeTo(start.y + 30, 0) });
  await expectAccessible(page);

  await layer.getByText('Preview email').first().click();
  const preview = layer.getByRole('article', { name: 'Email preview' });
  await expect(preview.getByText('Back by Friday')).not.toHaveAttribute('onclick');
  await expect(preview.locator('img')).toHaveCount(0);
  await expect(preview.getByRole('link', { name: 'Terms' })).toHaveAttribute('target', '_blank');

  await layer.getByLabel('Email', { exact: true }).fill('lee@x.co');
  await layer.getByRole('button', { name: 'Send', exact: true }).click();
  await expect(page.getByText('Signing link sent to lee@x.co')).toBeVisible();
  await expect(page.getByText('Sent — awaiting signature')).toBeVisible();
});

test('a pressed field goes to the page in view, beside the fields that are there', async ({ page, email }) => {
  await page.goto('/app/documents');
  await signIn(page, email);
  await page.getByRole('searchbox', { name: 'Search documents' }).fill('Kelluna Outfitters master');
  await page.getByText('Kelluna Outfitters master agreement.pdf').first().click();
  await page.getByRole('button', { name: 'Send for e-signature' }).click();
  const layer = page.getByRole('dialog', { name: 'Send for e-signature' });
  const lastSheet = layer.locator('[data-sheet]').last();
  await expect(lastSheet.getByRole('img')).toBeVisible();
  const fields = lastSheet.getByRole('button', { name: 'Initial', exact: true });

  await layer.getByRole('region', { name: 'Pages' }).press('End');
  await expect(lastSheet).toBeInViewport({ ratio: 0.5 });
  for (const count of [1, 2]) {
    // A placed field carries the same name as the button that places it, so `first()` keeps the
    // press on the button in the second round.
    await layer.getByRole('button', { name: 'Initial', exact: true }).first().press('Enter');
    await expect(fields).toHaveCount(count);
    await expect(fields.last()).toBeInViewport({ ratio: 1 });
  }
  const first = await fields.first().boundingBox();
  const second = await fields.last().boundingBox();
  // The second field must start below the bottom edge of the first: with a top of 300 and a height
  // of 40, anything above 340 passes.
  expect(second?.y).toBeGreaterThan((first?.y ?? 0) + (first?.height ?? 0));
});
