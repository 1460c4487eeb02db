import { escapeText, isMarkup, textAsHtml } from './message-html';

type Values = Readonly<Record<string, string>>;

/** Replaces each `{{name}}` for which `values` has an entry, even an empty one. Other placeholders stay as written. */
export const fillPlaceholders = (text: string | null | undefined, values: Values) =>
  (text ?? '').replace(/\{\{\s*(\w+)\s*\}\}/g, (written, name: string) =>
    Object.hasOwn(values, name) ? (values[name] ?? '') : written,
  );

const escapeValue = (value: string) => escapeText(value).replaceAll('"', '&quot;').replaceAll("'", '&#39;');

/** Fills the body of an e-mail, which may be HTML or plain text. The values stay text in both. */
export function fillMessage(template: string | null | undefined, values: Values): string {
  if (isMarkup(template ?? '')) {
    const escaped = Object.entries(values).map(([name, value]) => [name, escapeValue(value)]);
    return fillPlaceholders(template, Object.fromEntries(escaped));
  }
  return plainMessage(fillPlaceholders(template, values));
}

/** Plain text as the body of an e-mail. A text that could be taken for markup is escaped into HTML. */
export const plainMessage = (text: string) => (text.includes('<') ? textAsHtml(text) : text);
