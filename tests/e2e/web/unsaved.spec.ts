/*
 * Checks that typed text is not lost when a person leaves a form or a page, first on a phone and
 * then in a wide window. Forms in a dialog ask before they close, while text typed directly on a
 * page is kept and shown again on return. Both kinds are tested by leaving and coming back with
 * Back, Escape, a click outside or the app's own links.
 */
import { expect, signIn, test } from '../base';
import { expectScreen } from '../screens';

// Applies to the whole file unless a group overrides it; tap works only with hasTouch.
test.use({ viewport: { width: 390, height: 720 }, isMobile: true, hasTouch: true });

test('an invoice that is typed on a phone stays when Back is pressed, until the person agrees', async ({
  page,
  email,
}) => {
  await page.goto('/app/work/');
  await signIn(page, email);
  await expectScreen(page, 'Projects');
  await page.getByRole('navigation', { name: 'Primary' }).getByRole('button', { name: 'Finance' }).tap();
  await page.getByRole('link', { name: 'Receivables' }).tap();
  await expectScreen(page, 'Invoices');
  await page.getByRole('button', { name: 'New invoice' }).tap();
  const editor = page.getByRole('dialog', { name: 'New invoice' });
  const question = page.getByRole('alertdialog', { name: 'Leave without saving?' });
  await editor.getByLabel('Message on invoice').fill('Ten hours of signage');
  // Pulling down would reload the page.
  await expect(page.locator('html')).toHaveCSS('overscroll-behavior-y', 'contain');

  // The first Back is answered with Cancel and the second with Leave, so the question must come up
  // again each time. Leave closes only the editor and stays on Invoices. The next Back reaches
  // Projects, which shows that the cancelled attempt left no extra step in the history.
  await page.goBack();
  await question.getByRole('button', { name: 'Cancel' }).tap();
  await expect(editor.getByLabel('Message on invoice')).toHaveValue('Ten hours of signage');
  await page.goBack();
  await question.getByRole('button', { name: 'Leave' }).tap();
  await expect(editor).toBeHidden();
  await expectScreen(page, 'Invoices');

  await page.goBack();
  await expectScreen(page, 'Projects');
});

test.describe('in a wide window', () => {
  // Turns off the phone settings from the top of the file for the tests in this group.
  test.use({ viewport: { width: 1280, height: 800 }, isMobile: false, hasTouch: false });

  test('large forms close at once while they are untouched, and ask once something was typed', async ({
    page,
    email,
  }) => {
    await page.goto('/app/companies/');
    await signIn(page, email);
    const main = page.getByRole('main');
    // Allows signs before the name, so New client also finds "+ New client", while the end of the
    // pattern keeps Edit from matching a longer name.
    const press = (name: string) =>
      main
        .getByRole('button', { name: new RegExp(`^\\W*${name}$`) })
        .first()
        .click();
    const question = page.getByRole('alertdialog', { name: 'Leave without saving?' });
    // Runs one form through its whole life: untouched it closes at once on Escape, with text in it
    // each way of leaving brings up the question, Cancel keeps the text and Leave closes the form.
    // The button must be on the current page, which is why the calls below open a company or
    // project first.
    const tryForm = async (button: string, title: string, field: string) => {
      const form = page.getByRole('dialog', { name: title });
      await press(button);
      // Escape should meet a form that is ready, not one that is still opening or loading its
      // record.
      await expect(form.getByLabel(field, { exact: true })).toBeEditable();
      await page.keyboard.press('Escape');
      await expect(form).toBeHidden();
      await press(button);
      await form.getByLabel(field, { exact: true }).fill('Typed');
      // The ways of leaving are functions so that each runs in its own round, after the previous
      // question was cancelled. The mouse click lands at the far left edge, beside the dialog.
      for (const leave of [() => page.keyboard.press('Escape'), () => page.mouse.click(3, 400)]) {
        await leave();
        await question.getByRole('button', { name: 'Cancel' }).click();
        await expect(form.getByLabel(field, { exact: true })).toHaveValue('Typed');
      }
      await page.keyboard.press('Escape');
      await question.getByRole('button', { name: 'Leave' }).click();
      await expect(form).toBeHidden();
    };
    await expectScreen(page, 'Clients');
    await tryForm('New client', 'New client', 'Company name');
    await press('Corvane Brewing');
    await expectScreen(page, 'Corvane Brewing');
    await tryForm('Edit', 'Edit company', 'Name');
    await page.goto('/app/work/');
    await expectScreen(page, 'Projects');
    await tryForm('New project', 'New project', 'Title');
    await press('Shop sign and bags');
    await tryForm('Edit', 'Edit work', 'Title');
    await page.goto('/app/money/?invoices=Draft');
    await tryForm('New invoice', 'New invoice', 'Message on invoice');
  });

  test('what is typed on a page is there when the person comes back', async ({ page, email }) => {
    await page.goto('/app/work/');
    await signIn(page, email);
    const main = page.getByRole('main');
    // Moves by the app's links on purpose. A page.goto would load the app anew and test something
    // else than coming back within it.
    const go = (name: RegExp) => page.getByRole('link', { name }).click();
    const openProject = async () => {
      await go(/^Projects/);
      await main.getByText('Shop sign and bags').first().click();
    };
    const openChannel = async () => {
      await go(/^Chat/);
      await page.getByRole('navigation', { name: 'Conversations' }).getByText('general').click();
    };
    // All three texts are typed before the first is checked, so each draft has to outlast visits
    // to the other pages and must not be replaced by theirs.
    await openProject();
    await main.getByLabel('New comment').fill('Call them about the');
    await go(/^Settings/);
    await main.getByLabel('Phone').fill('555 0100');
    await openChannel();
    await main.getByRole('textbox', { name: 'Message' }).fill('Has anybody seen');
    await openProject();
    await expect(main.getByLabel('New comment')).toHaveValue('Call them about the');
    await go(/^Settings/);
    await expect(main.getByLabel('Phone')).toHaveValue('555 0100');
    await openChannel();
    // The message box holds its draft as text content and not as the value of an input, hence
    // toHaveText.
    await expect(main.getByRole('textbox', { name: 'Message' })).toHaveText('Has anybody seen');
  });
});
