import { fireEvent, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { newsletterOf } from '../../../stand-in/data/newsletter.ts';
import { find, hasFocus, open, press, shows } from '../../../tests/open-console';
import type { NewsletterIssue } from '../../newsletter/newsletter-api';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));
vi.setConfig({ testTimeout: 30_000 });

it('releases nothing after a failed save, and only once after a lost answer', async () => {
  const { standIn, writes } = await open('/admin/newsletter/issues/1');
  await userEvent.type(await find('textbox', 'Subject'), '!');
  await press('Resend');
  await find('button', 'Resend to 4');
  await userEvent.type(screen.getByRole('searchbox'), 'BRENWICK{Enter}');
  await press('Clear shown');
  await shows(/3 selected of 4\./);

  standIn.next('PATCH /api/newsletter/issues/1', { status: 409, detail: 'Not saved.' });
  await press('Resend to 3');
  await within(screen.getByRole('dialog')).findByText('Not saved.');
  expect(writes).toEqual(['PATCH /newsletter/issues/1']);

  standIn.next('POST /api/newsletter/issues/1/release', 'lost');
  await press('Resend to 3');
  await shows('Resend queued for 3 subscribers.');
  await find('tab', 'Delivery (3)');
  expect(screen.queryByText('jonas@brenwick.example')).toBeNull();
  expect(writes.filter((write) => write.endsWith('release'))).toHaveLength(1);
});

it('shows what is stored when a campaign may have been released', async () => {
  const { standIn } = await open('/admin/newsletter/issues/1', ({ people }) => {
    for (const issue of newsletterOf(people).issues) issue.status = 'draft';
  });
  await press('Release');
  await find('button', 'Release to 4');
  standIn.next('/api/newsletter/issues/1/recipients', { status: 500 });
  const { fetch } = standIn;
  standIn.fetch = async (ask) => {
    if (!ask.url.endsWith('/release')) return fetch(ask);
    for (const issue of newsletterOf(standIn.people).issues) issue.status = 'sent';
    return Response.json({}, { status: 500 });
  };
  await press('Release to 4');
  await shows(/may have been saved/);
  await press('Cancel');
  await find('button', 'Resend');
});

it('sends failed recipients the corrected text that is on the screen', async () => {
  const { standIn } = await open('/admin/newsletter/issues/1', ({ people }) => {
    for (const issue of newsletterOf(people).issues) Object.assign(issue, { status: 'failed', subject: null });
  });
  await userEvent.type(await find('textbox', 'Subject'), 'Corrected');
  await press('Retry failed');
  await shows('Retrying failed recipients in the background.');
  const sent = newsletterOf(standIn.people).issues.find(({ id }) => id === 1);
  expect(sent?.subject).toBe('Corrected');
});

/** Opens the first campaign with these fields, and gives the record that the server keeps. */
async function openCampaign(fields: Partial<NewsletterIssue>) {
  const opened = await open('/admin/newsletter/issues/1', ({ people }) => {
    for (const issue of newsletterOf(people).issues) Object.assign(issue, fields);
  });
  const [record] = newsletterOf(opened.standIn.people).issues.filter(({ id }) => id === 1);
  if (!record) throw new Error('The campaign is missing.');
  return { ...opened, record };
}

it('keeps the text that a colleague has corrected beside an edited subject', async () => {
  const { record, writes } = await openCampaign({ status: 'draft', subject: 'News' });
  await press('Save draft');
  await shows('Draft saved.');
  expect(writes).toEqual([]);
  record.html_body = '<p>Corrected</p>';
  await userEvent.type(await find('textbox', 'Subject'), ' of May');
  await press('Save draft');
  await shows('Corrected');
  expect(record).toMatchObject({ subject: 'News of May', html_body: '<p>Corrected</p>' });
});

it.each<[NewsletterIssue['status'], string, string?]>([
  ['failed', 'Retry failed'],
  ['sent', 'Resend', 'Resend to 4'],
  ['draft', 'Release', 'Release to 4'],
  ['draft', 'Schedule…', 'Schedule for 4'],
  ['scheduled', 'Release now', 'Release now'],
])(
  'shows the text of a %s campaign that a colleague has corrected before “%s” mails it',
  async (status, name, next) => {
    const { record, writes } = await openCampaign({ status, scheduled_at: '2999-01-01T09:00:00Z' });
    async function mail() {
      await press(name);
      if (next)
        await waitFor(() => userEvent.click(screen.getAllByRole('button', { name: next }).at(-1) as HTMLElement));
    }
    await find('button', name);
    record.html_body = '<p>Corrected</p>';
    await mail();
    await shows(/^This campaign has changed/);
    await shows('Corrected');
    expect(writes).toEqual([]);
    await mail();
    await find('tab', /^Delivery/);
    await waitFor(() => expect(writes).toHaveLength(1));
    expect(record.html_body).toBe('<p>Corrected</p>');
  },
);

it('deletes no campaign that a colleague has scheduled since', async () => {
  const { record, writes } = await openCampaign({ status: 'draft' });
  const remove = async () => {
    await press('Delete');
    await userEvent.click(within(await find('alertdialog', /^Delete/)).getByRole('button', { name: 'Delete' }));
  };
  await find('button', 'Release');
  Object.assign(record, { status: 'scheduled', scheduled_at: '2999-01-01T09:00:00Z' });
  await remove();
  await shows(/^This campaign has changed/);
  await shows(/^Scheduled for/);
  await remove();
  await find('heading', 'Campaigns');
  expect(writes).toEqual(['DELETE /newsletter/issues/1']);
});

it('counts the deliveries of each kind', async () => {
  await open('/admin/newsletter/issues/1', ({ people }) => {
    const recipients = newsletterOf(people).issues.find(({ id }) => id === 1)?.recipients ?? [];
    for (const recipient of recipients.slice(1)) recipient.status = 'failed';
    for (const recipient of recipients.slice(3)) recipient.status = 'skipped';
  });
  for (const count of ['Queued 0', 'Sent 1', 'Failed 2', 'Skipped 1']) await shows(count);
});

it('schedules a campaign for the time of the operator’s own zone', async () => {
  const { record } = await openCampaign({ status: 'draft' });
  await press('Schedule…');
  await find('button', 'Schedule for 4');
  fireEvent.change(screen.getByLabelText(/^Send at/), { target: { value: '2999-01-01T09:00' } });
  await press('Schedule for 4');
  await shows(/^Scheduled for .* Cancel schedule/);
  expect(record.scheduled_at).toBe(new Date('2999-01-01T09:00').toISOString());
});

it('refuses a time that has passed before anything is sent', async () => {
  const { writes } = await openCampaign({ status: 'draft' });
  await userEvent.type(await find('textbox', 'Subject'), '!');
  await press('Schedule…');
  await find('button', 'Schedule for 4');
  fireEvent.change(screen.getByLabelText(/^Send at/), { target: { value: '2020-01-01T09:00' } });
  await press('Schedule for 4');
  await shows('Choose a time in the future.');
  expect(writes).toEqual([]);
});

it('duplicates a campaign with what was just typed, and asks before the menu drops it', async () => {
  const { record } = await openCampaign({ status: 'draft', subject: 'News' });
  await userEvent.type(await find('textbox', 'Subject'), ' of May');
  await press(/^Audience Sub/, 'link');
  await press('Cancel');
  await press('Duplicate');
  await find('heading', 'News of May (copy)');
  expect(record.subject).toBe('News of May');
  await press(/^Audience Sub/, 'link');
  await find('heading', 'Audience');
});

it.each(['cancelled', 'failed'] as const)(
  'leaves unticked who has the mail of a %s campaign already',
  async (status) => {
    const { record } = await openCampaign({ status });
    for (const recipient of record.recipients.slice(1)) recipient.status = 'skipped';
    await press('Resend');
    await find('button', 'Resend to 3');
    await press('Select shown');
    await find('button', 'Resend to 4');
    await press('Clear shown');
    expect(await find('button', 'Resend to 0')).toHaveProperty('disabled', true);
  },
);

it('leaves unticked who has got the mail from a colleague since the recipients were chosen', async () => {
  const { record } = await openCampaign({ status: 'draft' });
  await press('Release');
  await find('button', 'Release to 4');
  record.status = 'cancelled';
  for (const recipient of record.recipients.slice(1)) recipient.status = 'skipped';
  await press('Release to 4');
  await shows(/^This campaign has changed/);
  await press('Resend');
  await find('button', 'Resend to 3');
});

it('opens a campaign for editing when its schedule is cancelled, and stays on that tab during an edit', async () => {
  await open('/admin/newsletter/issues/1');
  await press('Duplicate');
  await find('button', 'Save draft');
  await press('HTML', 'tab');
  await userEvent.type(await find('textbox', 'HTML'), '<html>');
  await press('Schedule…');
  await find('button', 'Schedule for 4');
  fireEvent.change(screen.getByLabelText(/^Send at/), { target: { value: '2999-01-01T09:00' } });
  await press('Schedule for 4');
  await find('tab', 'Delivery (4)');
  await hasFocus(/^Scheduled for .* Cancel schedule to edit again\.$/);
  await press('Cancel schedule');
  await userEvent.click(
    within(await screen.findByRole('alertdialog')).getByRole('button', { name: 'Cancel schedule' }),
  );
  await userEvent.clear(await find('textbox', 'HTML'));
  expect(screen.getByRole('tab', { selected: true }).textContent).toBe('HTML');
});

it.each([
  ['www.x.co', '<a .*href="https://www.x.co"'],
  ['/pricing', `<a .*href="${window.location.origin}/pricing"`],
  [' ', '<p>Prices</p>'],
])('makes of the typed link %j one that leads somewhere from a mail', async (typed, expected) => {
  const { record } = await openCampaign({
    status: 'draft',
    subject: 'News',
    html_body: '<p><a href="https://old.example">Prices</a></p>',
  });
  await press('Link');
  await userEvent.clear(await find('textbox', 'URL'));
  await userEvent.type(await find('textbox', 'URL'), `${typed}{Enter}`);
  await press('Save draft');
  await shows('Draft saved.');
  expect(record.html_body).toMatch(new RegExp(expected));
});

it('takes from the clipboard rows of a table, and no picture that only this device can show', async () => {
  const { record } = await openCampaign({ status: 'draft', subject: 'News', html_body: '' });
  const html = `<table><tr><td>Plan</td><td>$5</td></tr></table>
    <img src="file:///Users/ana/a.png"><img src="cid:a@x.co"><img src="blob:https://x.co/1"><img src="https://x.co/a.png">`;
  const getData = (type: string) => (type === 'text/html' ? html : '');
  fireEvent.paste(await find('textbox', 'Body'), { clipboardData: { getData } });
  await press('Save draft');
  await shows('Draft saved.');
  expect(record.html_body).toBe('<p>Plan $5</p><img src="https://x.co/a.png">');
});

it('sends the stored text of a campaign that a colleague has scheduled during an edit, and keeps what was typed', async () => {
  const { record } = await openCampaign({ status: 'draft', subject: 'News' });
  await press('HTML', 'tab');
  await userEvent.type(await find('textbox', 'HTML'), 'Typed');
  await press('Preview', 'tab');
  const preview = () => screen.getByTitle('Newsletter preview');
  await waitFor(() => expect(preview()).toHaveProperty('srcdoc', expect.stringMatching(/Typed.*Unsubscribe/s)));
  Object.assign(record, { status: 'scheduled', scheduled_at: '2999-01-01T09:00:00Z', subject: 'Corrected' });
  await press('Save draft');
  await shows(/^Scheduled for/);
  expect(await find('textbox', 'Subject')).toHaveProperty('value', 'Corrected');
  expect(await screen.findByTitle('Newsletter preview')).toHaveProperty('srcdoc', expect.not.stringContaining('Typed'));
  await press('Duplicate');
  await userEvent.click(
    within(await find('alertdialog', 'Leave without saving?')).getByRole('button', { name: 'Cancel' }),
  );
  await press('Release now');
  await userEvent.click(within(await find('alertdialog', 'Release now?')).getByRole('button', { name: 'Release now' }));
  await shows(/^Released to/);
  expect(record.html_body).not.toContain('Typed');

  await press('Resend');
  await press('Resend to 4');
  await shows(/^This text has unsaved changes/);
  expect(document.activeElement?.textContent).toBe('Resend');
  expect(record.html_body).not.toContain('Typed');
  await press('HTML', 'tab');
  expect(await find('textbox', 'HTML')).toHaveProperty('value', expect.stringContaining('Typed'));
  await press(/^Delivery/, 'tab');
  await press('Resend');
  await press('Resend to 4');
  await shows(/^Resend queued/);
  expect(record.html_body).toContain('Typed');
});

it('keeps the chosen recipients and time when a colleague has changed the text, until the dialog is cancelled', async () => {
  const { record } = await openCampaign({ status: 'draft' });
  await press('Schedule…');
  await find('button', 'Schedule for 4');
  await userEvent.type(screen.getByRole('searchbox'), 'BRENWICK');
  await press('Clear shown');
  fireEvent.change(screen.getByLabelText(/^Send at/), { target: { value: '2999-01-01T09:00' } });
  record.html_body = '<p>Corrected</p>';
  await press('Schedule for 3');
  await shows(/^This campaign has changed/);

  await press('Schedule…');
  await find('button', 'Schedule for 3');
  expect(screen.getByLabelText(/^Send at/)).toHaveProperty('value', '2999-01-01T09:00');
  await press('Cancel');
  await press('Schedule…');
  await find('button', 'Schedule for 4');
});
