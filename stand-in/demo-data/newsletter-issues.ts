/** The campaigns that have gone out, newest first. */
export const RELEASED_ISSUES = [
  {
    id: 2,
    subject: 'Let vendors send their own bills',
    released_at: '2026-11-17T15:00:00Z',
    html_body: `<p>Send a vendor a link, and their bill arrives in Payables with its file attached.</p>
<h2>How it works</h2>
<ul><li>Request a bill from the project that it belongs to.</li><li>The vendor opens the link and needs no account.</li><li>You check the amount and the due date, then approve.</li></ul>
<p>Requests that are still open stay in Payables, so you can see whom you are waiting for.</p>`,
  },
  {
    id: 1,
    subject: 'From a signed contract to its billing plan',
    released_at: '2026-10-06T15:00:00Z',
    html_body: `<p>Upload a contract, and Plovrin reads the client, the amount and the payment terms for you to check.</p>
<h2>What you do next</h2>
<ul><li>Correct anything that was read wrongly.</li><li>Create the project with its milestones.</li><li>Invoice each milestone from the project's page.</li></ul>`,
  },
];
