/*
 * Both tests work on the people list: the first adds an employee from an offer letter, decides on
 * time off and removes them again, the second edits an existing one and watches the keyboard
 * focus. They share openPeople, which signs in and brings the page from its locked state to a list
 * of 4 employees. That number is the base for the later counts, 5 after the new employee and 4
 * after the removal.
 */
import type { Page } from '@playwright/test';
import { makePdf } from '../../../stand-in/files/make-pdf.ts';
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

/**
 * The letter holds one detail to a line, and the test finds them again later: the job title in the
 * form, the name and "Bea Lindt" in the list.
 */
const offer = {
  name: 'offer.pdf',
  mimeType: 'application/pdf',
  buffer: Buffer.from(
    makePdf([
      'Dear Noor Halden,',
      'Position: Sign writer',
      'Reports to: Bea Lindt',
      'Start date: 2031-02-03',
      'Work state: OR',
    ]),
  ),
};

async function openPeople(page: Page, email: string) {
  await page.setViewportSize({ width: 1440, height: 900 });
  await page.goto('/app/people');
  // The app's own request shows which Authorization header it sends. The wait is set before the
  // sign-in, because the request goes out in the course of it.
  const asksForMe = page.waitForRequest('**/api/me');
  await signIn(page, email);
  await expect(page.getByText('People is locked')).toBeVisible();
  const headers = { Authorization: (await (await asksForMe).headerValue('Authorization')) ?? '' };
  // The organization is renamed with the borrowed header, so the call counts as the signed-in
  // user's. A refused call would not throw here; it would show below, where the list must be open
  // after the reload.
  await page.request.patch('/api/organization', { headers, data: { name: 'Larkmoor Test' } });
  await page.reload();
  await expect(page.getByText('4 employees')).toBeVisible();
}

test('an employee is added from an offer letter, and their time off is decided', async ({ page, email, trouble }) => {
  test.slow();
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const tab = (name: string) => page.getByRole('tab', { name }).click();
  const dialog = page.getByRole('dialog');
  await openPeople(page, email);
  await expectAccessible(page);

  await press('Add employee');
  await dialog.getByLabel('Upload PDF').setInputFiles(offer);
  await expect(dialog.getByLabel('Job title')).toHaveValue('Sign writer');
  await expectAccessible(page);
  // Two different requests are disturbed. The employee must be saved all the same, and only the
  // onboarding documents reported as not started.
  await trouble('POST /employees', 'lost');
  await trouble('/onboarding/runs', { status: 500, detail: 'Try later.' });
  await press('Save employee');
  await expect(page.getByRole('alert')).toHaveText(
    'Employee saved, but onboarding docs could not be started: Try later.',
  );
  // The count goes from 4 to 5 and not to 6, so the disturbed save did not add the employee twice.
  await expect(page.getByText('5 employees')).toBeVisible();
  // Clicking the manager's name within the row opens the employee, and it also proves that the
  // manager was read from the letter.
  await page.getByRole('row', { name: 'Noor Halden' }).getByText('Bea Lindt').click();

  await page.getByLabel('Upload documents').setInputFiles(offer);
  await page.getByLabel('Select offer.pdf').check();
  await expect(page.getByRole('button', { name: 'Send', exact: true })).toBeEnabled();
  await expectAccessible(page);

  await tab('Time off');
  await press('Request time off');
  await dialog.getByLabel('Start').fill('2031-03-07');
  // The end lies before the start, so the request is refused in the dialog. The start date stays
  // as it is and only the end is corrected.
  await dialog.getByLabel('End').fill('2031-03-01');
  await press('Submit request');
  await expect(dialog.getByRole('alert')).toContainText('must not be before');
  await dialog.getByLabel('End').fill('2031-03-10');
  await press('Submit request');
  await press('View request');
  await expectAccessible(page);
  await press('Approve');
  // March 7, 2031 is a Friday and March 10 a Monday. The weekend between them doesn't count, which
  // leaves 2 working days out of 4.
  await expect(page.getByRole('row', { name: 'Vacation' })).toContainText(/2 working days.*Approved/);

  await tab('Compliance');
  await expect(page.getByRole('link', { name: 'BOLI hiring guide' })).toBeVisible();
  await tab('Activity');
  await expect(page.getByText('Time off approved')).toBeVisible();
  await press('More actions for Noor Halden');
  await page.getByRole('menuitem', { name: 'Delete employee' }).click();
  await press('Remove');
  await expect(page.getByText('4 employees')).toBeVisible();

  await page.getByRole('row', { name: 'Design lead' }).getByText('Design lead').click();
  await tab('Expenses');
  await page.getByRole('button', { name: 'Open →' }).first().click();
  await expect(page.getByRole('heading', { name: /EXP-/ })).toBeVisible();
});

test('an employee and their papers are changed without losing the focus', async ({ page, email }) => {
  test.slow();
  // The exact option applies to plain strings; a regular expression is matched as it is written.
  // Of several matches the first is pressed.
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).first().click();
  const choose = async (label: string, name: string) => {
    await page.getByLabel(label).click();
    await page.getByRole('option', { name, exact: true }).click();
  };
  await openPeople(page, email);
  // The last two names are patterns because the text of those buttons goes on after the part given
  // here.
  for (const name of ['Add employee', 'Read from email', /^Our agreement/, /^Extract/]) await press(name);
  await expect(page.getByText('Applied from file')).toBeVisible();
  // The button that was pressed is gone once the file is applied, so the focus must move on to the
  // first field of the form.
  await expect(page.getByLabel('First name')).toBeFocused();
  await press('Cancel');

  await page.getByText('Design lead').click();
  await press('Edit employee');
  await page.getByLabel('Job title').fill('Art director');
  await press('Save changes');
  await expect(page.getByText('Art director · Design · California')).toBeVisible();

  await choose('Document type for', 'Form W-4');
  await expect(page.getByText('Sensitive', { exact: true })).toBeVisible();
  // Choosing a type also brings up the "Sensitive" mark. The focus has to be back on the same
  // control after that change, not lost with the closed list.
  await expect(page.getByLabel('Document type for')).toBeFocused();

  await page.getByRole('tab', { name: 'Time off' }).click();
  await press('View request');
  await press('Reject');
  await expect(page.getByRole('row', { name: 'Vacation' })).toContainText('Rejected');

  await page.getByRole('tab', { name: 'Compliance' }).click();
  await choose('Work state', 'Texas');
  // The line under the name follows the new work state at once, from California to Texas, and
  // keeps the job title saved before.
  await expect(page.getByText('Art director · Design · Texas')).toBeVisible();

  await press(/All people/);
  // Back in the list, the focus must stand in the row of the employee just left. The row is found
  // by the new job title, so the list has to show the edit too.
  await expect(page.getByRole('row', { name: 'Art director' }).getByRole('button').first()).toBeFocused();
});
