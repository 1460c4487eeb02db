export const MULTI_EMAIL_HINT = 'Separate multiple addresses with commas.';

/** Splits a text into addresses at spaces, commas and semicolons. */
export const parseEmailList = (text = '') => text.split(/[\s,;]+/).filter(Boolean);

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
