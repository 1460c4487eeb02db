/** One row of a record's history, prepared for display. */
export type DetailActivityItem = {
  id: string;
  /** For the kind "email_sent", `detail` holds the e-mail as JSON. */
  kind?: string;
  label: string;
  detail?: string;
  workName?: string;
  actor?: string;
  /** The channel through which the person acted. */
  via?: string;
  /** A time, or a text to show for it. */
  at?: string;
};

const CHANNELS = new Map([
  ['slack', 'Slack'],
  ['mcp', 'MCP'],
]);

/** The actor's name, followed by the channel if they acted from outside the app: "Ana via Slack". */
export function actorVia(actor = '', via = '') {
  const channel = CHANNELS.get(via.trim().toLowerCase());
  return [actor.trim(), channel && `via ${channel}`].filter(Boolean).join(' ');
}

/** A sent e-mail. Any of its fields may be empty. */
export type SentEmail = { to: string[]; cc: string[]; subject: string; message: string; status: string };

const textOf = (value: unknown) => (typeof value === 'string' ? value : '');
const textsOf = (value: unknown) => (Array.isArray(value) ? value.filter((one) => typeof one === 'string') : []);

/** Parses the e-mail of an "email_sent" entry. Returns null for other entries and for a plain-text detail. */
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
