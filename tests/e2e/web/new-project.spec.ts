/*
 * The first test uploads a contract, corrects the split of a milestone, creates the project and
 * confirms its plan, then compares the drafted invoices with the amounts to the cent. The second
 * holds back the server's answer to one project while the next is being typed. Both use trouble on
 * the same request, once to upset the answer and once to delay it.
 */
import { deferred } from '../../deferred';
import { SAMPLE_CONTRACT, sampleContractPdf } from '../../sample-contract.ts';
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

test('a PDF contract becomes a project whose confirmed plan drafts its invoices', async ({ page, email, trouble }) => {
  const { title, client, start, end, total } = SAMPLE_CONTRACT;
  const contract = sampleContractPdf();
  await page.goto('/app/work');
  await signIn(page, email);
  await expect(page.getByRole('table', { name: 'Projects' })).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'New project' }).click();

  const dialog = page.getByRole('dialog', { name: 'New project' });
  const press = (name: string) => dialog.getByRole('button', { name, exact: true }).first().click();
  await dialog.getByLabel('Upload contract').setInputFiles(contract);
  // The keys are the exact labels of the form's fields, and the values are what they must show
  // after the reading. A total of 12000.5, for example, is expected as "$12,000.50".
  const filled = {
    Title: title,
    'New client name': client,
    'Start date': start,
    'End date': end,
    'Amount (optional)': `$${total.toLocaleString('en-US', { minimumFractionDigits: 2 })}`,
  };
  for (const [label, value] of Object.entries(filled)) {
    await expect(dialog.getByLabel(label, { exact: true })).toHaveValue(value);
  }

  // Splitting makes two slices, and the second starts at 50. With 33.33 typed into the first, the
  // sum is 83.33, which is the number the alert must name.
  await press('Split this milestone');
  await dialog.getByLabel('Slice 1 percent').clear();
  // The number is typed key by key, so the field also has to bear the unfinished "33." on the way.
  await dialog.getByLabel('Slice 1 percent').pressSequentially('33.33');
  await press('Create project');
  await expect(dialog.getByRole('alert')).toHaveText('Research splits add up to 83.33. They need to add up to 100.');
  await expect(dialog.getByRole('alert')).toBeInViewport();
  // 33.33 and 66.67 add up to 100, and the alert must go as soon as that is so, without another
  // submit.
  await dialog.getByLabel('Slice 2 percent').fill('66.67');
  await expect(dialog.getByRole('alert')).toBeHidden();
  await expectAccessible(page);
  await trouble('POST /works', 'lost');
  await press('Create project');
  await page.getByRole('button', { name: 'Skip', exact: true }).click();
  await expect(page.getByRole('heading', { name: title })).toBeVisible();

  const schedule = page.getByRole('region', { name: 'Payment schedule' });
  await schedule.getByRole('button', { name: 'Confirm billing plan' }).click();
  // Research is worth 3,000.00, so 33.33% gives 999.90 and 66.67% gives 2,000.10, with no cent
  // lost. The list must hold these four drafts in this order and no others.
  await expect(schedule.getByRole('listitem')).toHaveText([
    /Research: Start.*\$999\.90Draft.*33\.33%/,
    /Research: End.*\$2,000\.10Draft.*66\.67%/,
    /Design.*\$5,000\.00Draft/,
    /Delivery.*\$4,000\.50Draft/,
  ]);
  await page.getByRole('tab', { name: /^Documents/ }).click();
  await expect(page.getByText(contract.name).first()).toBeVisible();

  await page.goto('/app/work');
  await page.getByRole('searchbox', { name: 'Search projects' }).fill(client);
  // A single row shows that the trouble during the creation did not leave a second project behind.
  await expect(page.getByRole('row', { name: title })).toHaveCount(1);
});

test('a project that is created late does not disturb the one that is begun meanwhile', async ({
  page,
  email,
  trouble,
}) => {
  await page.goto('/app/work');
  await signIn(page, email);
  // The locator finds whichever dialog is open under that name, so title means the first form now
  // and the second form after the reopening.
  const dialog = page.getByRole('dialog', { name: 'New project' });
  const title = dialog.getByLabel('Title', { exact: true });
  await page.getByRole('button', { name: 'New project' }).click();
  await title.fill('First');
  await dialog.getByLabel('Primary client').click();
  await page.getByRole('option', { name: /Osterby/ }).click();
  const { promise, resolve } = deferred();
  // The request stays open until the promise resolves, so the test itself decides when the first
  // project is finished.
  await trouble('POST /works', { after: promise });
  await dialog.getByRole('button', { name: 'Create project' }).click();
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'New project' }).click();
  await title.fill('Second');
  // The release comes after "Second" is typed. Any earlier, the late answer would find no second
  // form that it could clear or close.
  resolve();
  await expect(page.getByText('Project created')).toBeVisible();
  await expect(title).toHaveValue('Second');
});
