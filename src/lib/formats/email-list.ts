export const MULTI_EMAIL_HINT = 'Separate multiple addresses with commas.';

/** Takes the name off the end of what stands before an address in angle brackets. */
const withoutName = (text: string) =>
  text
    .trimEnd()
    // "Berg, Ana" or 'ana@x.co'
    .replace(/^(.*[\s,;])?(["']).+\2$/s, '$1')
    // Ana Berg, but no address before her name
    .replace(/(?<=^|[\s,;])[^,;@\n]+$/, '');

/** "Berg, Ana <", as Outlook copies the people of a company. One alone may also be two people, of whom one has no address. */
const LAST_NAME_FIRST = /(?<=^|;)([^,;<>@]+),([^,;<>@]+<)/g;
const withPlainNames = (text: string) =>
  (text.match(LAST_NAME_FIRST) ?? []).length > 1 ? text.replace(LAST_NAME_FIRST, '$1 $2') : text;

/**
 * Splits a text into addresses at spaces, commas and semicolons. Mail programs copy them with names. All else stays in
 * the list: a person who was typed without an address has to be refused, not passed over.
 */
export const parseEmailList = (text = '') =>
  withPlainNames(text)
    // ana@x.co <ana@x.co>, or ana@x.co<mailto:ana@x.co>
    .replace(/(?<=^|[\s,;<>])([^\s,;<>]+@[^\s,;<>]+)\s*<(?:mailto:)?\1>/gi, ' $1 ')
    // Ana Berg <ana@x.co>
    .replace(
      /(?<=^|[<>])([^<>]*)<(?:mailto:)?([^\s<>]+@[^\s<>]+)>/g,
      (_, before, address) => `${withoutName(before)} ${address} `,
    )
    .split(/[\s,;]+/)
    .filter(Boolean);

/** The addresses in a text as a request takes them: without names, and separated by commas. */
export const joinEmailList = (text: string) => parseEmailList(text).join(', ');

/** The Reply-To addresses of an invoice e-mail: the sender and copies, without duplicates or the recipients in `to`. */
export function threadReplyTo(mail: {
  senderEmail: string;
  cc: string;
  copySelf: boolean;
  selfEmail: string;
  to?: string;
}): string {
  const taken = new Set(parseEmailList(mail.to).map((address) => address.toLowerCase()));
  return [mail.senderEmail.trim(), ...parseEmailList(mail.cc), mail.copySelf ? mail.selfEmail.trim() : '']
    .filter((address) => {
      const key = address.toLowerCase();
      if (!key || taken.has(key)) return false;
      taken.add(key);
      return true;
    })
    .join(', ');
}

export const looksLikeEmail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text.trim());
