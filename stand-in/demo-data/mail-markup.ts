/** Markup that a mail's frame must disarm. Each piece that worked would ask for an address under /mail-trap. */
const TRAPS = `
<script>fetch('/mail-trap/script'); parent.document.title = 'Trapped'</script>
<img src="/mail-trap/picture" alt="" onerror="parent.document.title = 'Trapped'">
<link rel="stylesheet" href="/mail-trap/style">
<iframe src="/mail-trap/frame"></iframe>
<object data="/mail-trap/object"></object>
<meta http-equiv="refresh" content="0; url=/mail-trap/refresh">
<p onclick="parent.document.title = 'Trapped'">Thank you for your order.</p>
<form action="/mail-trap/form" target="_top"><button>Confirm receipt</button></form>
<p><a href="javascript:opener.parent.document.title = 'Trapped'" target="orders" rel="opener">Your orders</a></p>
<form><math><mtext></form><form><mglyph><style></math><iframe src="/mail-trap/late-frame"></iframe></style></mglyph></form></mtext></math></form>`;

/**
 * The traps stand between ordinary paragraphs, so the signature and the quoted request come after
 * markup that has to be neutralised. The number SPW-2291 and the amount of $685.00 must agree with
 * the attached PDF in mailbox.ts and with the finding for this mail.
 */
export const BILL_HTML = `<p>Hello,</p>
<p>The menu cards left our shop this morning. Invoice <b>SPW-2291</b> for <b>$685.00</b> is attached.</p>
${TRAPS}
<p>Casper Lind<br>Sorrelby Print Works</p>
<blockquote>Could you print 500 of the menu cards by Friday?</blockquote>`;

/**
 * Here the traps sit inside a table cell. The style rule addresses every `td`, so it would also
 * affect the surrounding page if the mail were not kept apart, and the minimum width of 900 pixels
 * exceeds a narrow view. The account ending 9072 reappears in the finding for this mail.
 */
export const NEWSLETTER_HTML = `<style>td { padding: 16px 24px }</style>
<table style="min-width: 900px; border-collapse: collapse; background: #f4f1ea">
<tr><td colspan="2" style="background: #17352f; color: #fff; font-size: 28px">Dunmere Dispatch</td></tr>
<tr><td><h2>Faster servers</h2>Every site has moved to our new machines.</td>
<td><h2>We have a new bank</h2>Send all payments to the account ending 9072 from today.</td></tr>
<tr><td colspan="2"><a href="https://dunmere-billing.example/news" target="_self">Read this on the web</a>${TRAPS}</td></tr>
</table>`;
