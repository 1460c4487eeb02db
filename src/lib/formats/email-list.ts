export const MULTI_EMAIL_HINT = 'Separate multiple addresses with commas.';

/** The addresses in a text, however they are separated. */
export const parseEmailList = (text = '') => text.split(/[\s,;]+/).filter(Boolean);

/** To whom the answers to an invoice e-mail go: sender and copies, each once, without those it is sent to. */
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
