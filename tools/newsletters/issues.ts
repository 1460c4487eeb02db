/** A screenshot: its file's short name, its alternative text, the address, and the texts to press there. */
export type Shot = [name: string, alt: string, path: string, ...presses: string[]];

/**
 * One letter as plain data, with nothing computed. The strings hold text without markup, and their
 * apostrophes are typographic (’), because a straight one would end the single-quoted literal. The
 * entries of `features`, `improvements` and `action` are tuples: the compiler checks the kind and
 * the position of their parts, but not the labels, so a title and a text that swap places still
 * pass as two strings. Code that reads an issue must expect `theme` to be undefined, while the
 * other fields have to be there.
 */
export type Issue = {
  /**
   * Tells one issue from another, so no two may share it. The first entry has a full date; the
   * later ones have year, month and a topic word, and since they fall in the same month, only that
   * word sets them apart. It can't be worked out from the theme: 'Working together' belongs to a
   * folder that ends in 'together', and 'Your workspace' to one that ends in 'workspace'. ISSUES
   * is sorted by this field, so a new issue keeps the order if it goes to its alphabetical place.
   */
  folder: string;
  /** The first issue has no theme. */
  theme?: string;
  /**
   * Has no full stop at its end, and neither do the titles of features, the names of improvements
   * or the label of the action. It is needed beside a theme as well, because the two say different
   * things: under the theme 'Money' it reads 'Money in, money out'. In the first issue it has to
   * do without a theme's help.
   */
  headline: string;
  /**
   * Ends with a full stop, unlike the headline, even where it is a mere list. It often names the
   * features in their order: in the issue on security it reads 'Two-step verification, roles and
   * the audit log', and these are its three features from first to last. The issues on accounting,
   * on money and on working together do the same. Where a feature is added, dropped or moved
   * there, this line has to change with it.
   */
  subtitle: string;
  /**
   * Two sentences in each issue, as one string. Some depend on what follows: the issue on
   * accounting speaks of 'these three features', so a fourth would make it wrong. The first issue
   * promises to go through the product in the order in which a job does, which makes the order of
   * its features, from clients and projects on to bills, part of the text.
   */
  introduction: string;
  /**
   * Shots follow the text directly, not in an array of their own, and there may be none: the last
   * two features of the first issue have only title and text, while those of the issue on money
   * have two shots each. A shot's name is unique only within its issue, as 'projects' and
   * 'document' occur in two. Presses are in order, each on the screen that the one before leaves:
   * 'fields' presses 'Not linked', 'Rate card.pdf' and then 'Send for e-signature'. They repeat
   * words of the screen, so they must change when those do.
   */
  features: [title: string, text: string, ...shots: Shot[]][];
  /**
   * Smaller news, without room for a picture. The line is a single sentence, where a feature's
   * text may have two, and it may lean on the name before it: 'Split one into parts that add up to
   * the cent' makes sense only after 'Milestones'. Renaming an improvement therefore means reading
   * its line again. The number is free: the first issue has 16, and the shortest lists have 3.
   */
  improvements: [name: string, line: string][];
  /**
   * The one step that a letter asks for at its end. All three parts are strings, so only their
   * order tells them apart: first the sentence or question that invites, then the words to press,
   * which begin with 'Go to' throughout, then where they lead. The path starts with a slash and
   * names no host, like the address in a shot. The label may be broader than the path: the issue
   * on signing says 'Go to Plovrin', but leads straight to the documents.
   */
  action: [line: string, label: string, path: string];
};

// biome-ignore format: one feature or improvement a line
export const ISSUES: Issue[] = [
  {
    folder: '2026-10-31',
    headline: 'One workspace from contract to payment',
    subtitle: 'Clients, projects, documents and money, connected.',
    introduction: 'This first letter walks through Plovrin in the order in which a job does. Pick the step that costs you the most time, and try it with one client.',
    features: [
      ['Today', 'The home screen lists what is waiting for you, and each task opens its record.', ['today', 'The home screen with its tasks', '/app']],
      ['Clients from contracts', 'Upload a contract, and check the company and the billing plan that Plovrin proposes.', ['clients', 'The list of clients', '/app', 'Clients']],
      ['Projects', 'A project holds its payment plan, invoices, vendor bills and files.', ['projects', 'The list of projects', '/app/work']],
      ['Documents', 'Files keep their versions and open in the workspace.', ['documents', 'The list of documents', '/app/documents']],
      ['Invoices', 'See what is a draft, what is out and what is late.', ['invoices', 'The list of invoices', '/app/money']],
      ['Vendor bills', 'Vendors submit bills through a link, without an account.', ['bills', 'The list of bills', '/app/money?section=bills']],
      ['Invoice templates', 'Set the look, the numbers, the terms and the e-mail once.'],
      ['Reminders', 'Choose a schedule. It stops when the invoice is paid.'],
    ],
    improvements: [
      ['Search', 'Ctrl+K or ⌘K opens it from anywhere in the workspace.'],
      ['Dark theme', 'The workspace turns dark, and invoices stay white.'],
      ['Filters', 'Narrow invoices by status, client and date.'],
      ['Sorting', 'Press a column’s head to sort by it.'],
      ['Sharing', 'Change the access to several records at once.'],
      ['Contacts', 'Keep the person who pays beside the person you work with.'],
      ['Payment terms', 'Each company has its own terms and currency.'],
      ['Milestones', 'Split one into parts that add up to the cent.'],
      ['Recurring fees', 'Bill by the week, month, quarter or year.'],
      ['Partial payments', 'The balance stays on the invoice.'],
      ['Status report', 'Download an overview of your invoices.'],
      ['Vendor papers', 'A warning appears when some are missing.'],
      ['Receipts', 'Upload a whole ZIP archive of them.'],
      ['Comments', 'Ask a question on the record that it concerns.'],
      ['Organizations', 'Switch between several with one account.'],
      ['Addresses', 'Copy a record’s address to point a colleague to it.'],
    ],
    action: ['See what is waiting for you today.', 'Go to Plovrin', '/app'],
  },
  {
    folder: '2026-11-accounting',
    theme: 'Accounting',
    headline: 'Less to retype for your bookkeeper',
    subtitle: 'QuickBooks, 1099 worksheets and an expense policy.',
    introduction: 'Year end is easier when the records already agree. These three features carry your daily work over to the books.',
    features: [
      ['QuickBooks Online', 'Exchange customers, vendors, invoices and bills. Each direction has its own switch.', ['quickbooks', 'The integrations in Settings', '/app/settings/integrations']],
      ['1099-NEC worksheets', 'See which vendors you paid enough to report. Plovrin prepares the list and files nothing.', ['worksheets', 'The 1099 worksheet of a year', '/app/settings/1099s']],
      ['Expense policy', 'Set the receipt threshold, the mileage rate and the deadline for reports.', ['policy', 'The rules for expense reports', '/app/settings/expense-reports']],
    ],
    improvements: [
      ['Pay links', 'An invoice can carry a QuickBooks pay link.'],
      ['Expense reports', 'Record one as a bill in QuickBooks.'],
      ['Default account', 'Choose where the bills that you send are booked.'],
      ['Downloads', 'Worksheets come as CSV or PDF.'],
    ],
    action: ['Connect your books, and begin with one invoice.', 'Go to Integrations', '/app/settings/integrations'],
  },
  {
    folder: '2026-11-money',
    theme: 'Money',
    headline: 'Money in, money out',
    subtitle: 'Invoices, bills and expenses, each with its history.',
    introduction: 'Who owes us, whom do we owe, and what happens next? You can answer all three without a spreadsheet.',
    features: [
      ['An invoice tells its story', 'Its e-mails, reminders and payments stand with it, so anyone can follow up.', ['paid', 'The paid invoices', '/app/money?invoices=Paid'], ['invoice', 'One invoice', '/app/money', 'INV-2026']],
      ['Bills from request to payment', 'Approve a bill, ask for changes, pay it or mark it as paid.', ['bills', 'The list of bills', '/app/money?section=bills'], ['bill', 'One bill', '/app/money?section=bills', 'DH-2210']],
      ['From receipts to reimbursement', 'Upload receipts and check the rows. With Stripe connected, the approved report can be paid from Plovrin.', ['expense', 'A new expense report', '/app/money?new=expense'], ['payment-methods', 'The payment methods in Settings', '/app/settings/payment-methods']],
    ],
    improvements: [
      ['Disputes', 'Noting one can stop the reminders.'],
      ['Promises to pay', 'Keep the promised date on the invoice.'],
      ['Processing', 'A payment that is still clearing says so.'],
      ['Voiding', 'Cancel an invoice and keep its record.'],
      ['Custom reminders', 'Choose your own days and words.'],
      ['Gmail', 'Send invoices from your own address.'],
      ['Monthly bill reminders', 'Ask regular vendors for their bill on time.'],
    ],
    action: ['Start with your oldest open invoice.', 'Go to Plovrin', '/app/money'],
  },
  {
    folder: '2026-11-review',
    theme: 'Review',
    headline: 'One agreement, one current version',
    subtitle: 'Settle the wording before anyone signs.',
    introduction: 'Attachments multiply as soon as two people edit them. A review keeps one document and passes the turn between the two sides.',
    features: [
      ['Review by link', 'Open a document and send it to the other party. They comment, edit or upload their version, then return or approve it.', ['document', 'A document with its actions', '/app/documents', 'Not linked', 'Rate card.pdf']],
      ['Key points', 'Both sides can read a summary of the agreement. Start from any agreement in Documents.', ['library', 'The list of documents', '/app/documents']],
    ],
    improvements: [
      ['Versions', 'Earlier ones stay with the document.'],
      ['Whose turn', 'The review shows which side is to act.'],
      ['Ending a review', 'Close one that is no longer needed.'],
    ],
    action: ['Send your next draft as a link.', 'Go to Documents', '/app/documents'],
  },
  {
    folder: '2026-11-security',
    theme: 'Security',
    headline: 'Decide who can do what',
    subtitle: 'Two-step verification, roles and the audit log.',
    introduction: 'Your workspace holds contracts and tax forms. Half an hour in Settings protects them from the most ordinary mistakes.',
    features: [
      ['Two-step verification', 'Add an authenticator app to your account, then require one of every member.', ['account', 'The section My Account', '/app/settings/my-account']],
      ['Roles', 'Grant and revoke permissions in one table, and add roles of your own.', ['roles', 'The table of roles and permissions', '/app/settings/roles']],
      ['Audit log', 'See invitations, role changes and who opened a sensitive document.', ['audit-log', 'The audit log', '/app/settings/audit-log']],
    ],
    improvements: [
      ['Recovery codes', 'Create new ones at any time.'],
      ['Trusted devices', 'Forget them all in one step.'],
      ['Payment setup', 'It begins with a code sent to your e-mail address.'],
    ],
    action: ['Begin with your own account.', 'Go to Settings', '/app/settings'],
  },
  {
    folder: '2026-11-signing',
    theme: 'Signing',
    headline: 'Get it signed where you bill it',
    subtitle: 'Signature requests, from the first field to the signed copy.',
    introduction: 'The signed contract is the source of every invoice that follows. Collect the signatures in the place where you will need it again.',
    features: [
      ['Start from any document', 'Open the file that is to be signed, and send it from there.', ['document', 'A document that can be sent for signature', '/app/documents', 'Not linked', 'Rate card.pdf']],
      ['Place the fields', 'Drag signatures, dates and text fields onto the pages.', ['fields', 'Preparing a signature request', '/app/documents', 'Not linked', 'Rate card.pdf', 'Send for e-signature']],
      ['Follow the request', 'The list of documents shows what is still out for signature.', ['status', 'Documents that need a signature', '/app/documents?sign=pending']],
      ['Go on to billing', 'Keep the signed copy with its project, beside the payment plan.', ['projects', 'The list of projects', '/app/work']],
    ],
    improvements: [
      ['No account', 'Signers only open a link.'],
      ['Several documents', 'Send them in one request.'],
      ['Colors', 'Each signer’s fields have their own.'],
      ['Resending', 'Send the invitation again when it was missed.'],
      ['Phones', 'The signing page fits a small screen.'],
    ],
    action: ['Have a contract ready to go out?', 'Go to Plovrin', '/app/documents'],
  },
  {
    folder: '2026-11-together',
    theme: 'Working together',
    headline: 'Talk where the work is',
    subtitle: 'Chat, approvals and notifications.',
    introduction: 'A question about an invoice is easiest to answer beside that invoice. Here is how a team keeps each other informed in Plovrin.',
    features: [
      ['Chat', 'Use channels, direct messages and conversations about a record.', ['chat', 'The chat', '/app/chat', 'general']],
      ['Approval chains', 'Say who must agree, and in which order.', ['approvals', 'The approval settings', '/app/settings/approvals']],
      ['Notifications', 'Choose what you hear about, and where.', ['notifications', 'The notification settings', '/app/settings/notifications']],
    ],
    improvements: [
      ['Threads', 'Answer one message without filling the channel.'],
      ['Mentions', 'Name a colleague in a comment to notify them.'],
      ['Slack', 'Mirror a conversation for those who work there.'],
    ],
    action: ['Ask your next question on the record itself.', 'Go to Chat', '/app/chat'],
  },
  {
    folder: '2026-11-workspace',
    theme: 'Your workspace',
    headline: 'Make the workspace yours',
    subtitle: 'Your details, your people and your day.',
    introduction: 'A few settings decide what clients see on your invoices and what colleagues see when they sign in. They are worth a second look.',
    features: [
      ['Your organization', 'Keep the name and the address that your invoices carry in one place.', ['organization', 'The organization’s settings', '/app/settings/organization']],
      ['Your people', 'Invite colleagues and give each a role. Every plan has unlimited users.', ['users', 'The list of users', '/app/settings/users']],
      ['Your day', 'Each person’s home screen shows their own tasks.', ['today', 'The home screen', '/app']],
    ],
    improvements: [
      ['Sidebar', 'Hide it when you need the width.'],
      ['Live lists', 'A colleague’s change appears without a reload.'],
      ['Keyboard', 'Menus and dialogs work without a mouse.'],
      ['Small screens', 'Tables become lists that fit a phone.'],
    ],
    action: ['Invite the colleague who asks you about invoices most.', 'Go to Plovrin', '/app'],
  },
];
