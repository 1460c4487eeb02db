/** One row of a record's history, as the record's screen prepares it. */
export type DetailActivityItem = {
  id: string;
  /** "email_sent" keeps the e-mail itself in `detail`. */
  kind?: string;
  label: string;
  detail?: string;
  workName?: string;
  actor?: string;
  /** The channel through which the person acted. */
  via?: string;
  /** As it is shown. */
  at?: string;
};

const CHANNELS = new Map([
  ['slack', 'Slack'],
  ['mcp', 'MCP'],
]);

/** Who did something and, when that was not here, from where. */
export function actorVia(actor = '', via = '') {
  const channel = CHANNELS.get(via.trim().toLowerCase());
  return [actor.trim(), channel && `via ${channel}`].filter(Boolean).join(' ');
}

/** An e-mail that was sent. Every text may be empty. */
export type SentEmail = { to: string[]; cc: string[]; subject: string; message: string; status: string };

const textOf = (value: unknown) => (typeof value === 'string' ? value : '');
const textsOf = (value: unknown) => (Array.isArray(value) ? value.filter((one) => typeof one === 'string') : []);

/** The e-mail that an entry tells of; nothing where its detail is a plain text. */
export function readSentEmail({ kind, detail = '' }: Pick<DetailActivityItem, 'kind' | 'detail'>): SentEmail | null {
  if (kind !== 'email_sent' || !detail.trim().startsWith('{')) return null;
  try {
    const { to, cc, subject, message, status } = JSON.parse(detail) as Record<string, unknown>;
    return {
      to: textsOf(to),
      cc: textsOf(cc),
      subject: textOf(subject),
      message: textOf(message),
      status: textOf(status),
    };
  } catch {
    return null;
  }
}
