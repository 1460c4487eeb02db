const POLICY = "default-src 'none'; img-src data:; style-src 'unsafe-inline'; font-src data:";
const STYLE =
  'body{margin:0;font:14px/1.55 system-ui,sans-serif;color:#334155;overflow-wrap:anywhere}img{max-width:100%;height:auto}table{max-width:100%}';

/** The marks that the common mail programs put around an earlier message. */
const QUOTED_REPLY_SELECTORS = ['.gmail_quote', 'blockquote', '#divRplyFwdMsg', '#appendonsend', '.yahoo_quoted'];
/** A forwarded message is itself a quote, so only the quotes inside it are earlier messages. */
const NESTED_QUOTE_SELECTORS = ['.gmail_quote .gmail_quote', 'blockquote blockquote', '.gmail_quote blockquote'];

export const QUOTED_REPLY_PATTERN =
  /class=["'][^"']*gmail_quote|<blockquote\b|id=["'](divRplyFwdMsg|appendonsend)|yahoo_quoted/i;
export const FORWARD_SUBJECT_PATTERN = /^\s*fwd?\s*:/i;

/**
 * Elements that connect to another server, or lead the frame there, whatever the policy says. "math" and "svg" can hide
 * them in a text, which turns into elements when the frame reads the mail again.
 */
const CONNECTING_ELEMENTS = 'iframe, frame, frameset, object, embed, link, meta, base, template, math, svg';

function withoutConnections(html: string) {
  const mail = new DOMParser().parseFromString(html, 'text/html');
  for (const element of mail.querySelectorAll(CONNECTING_ELEMENTS)) element.remove();
  // Firefox loads the pictures of a "srcset" in spite of the policy.
  for (const picture of mail.querySelectorAll('[srcset]')) picture.removeAttribute('srcset');
  return mail.documentElement.outerHTML;
}

/** The document of a mail's frame. The policy comes first, because it binds only what is parsed after it. */
export function emailDocument(html: string, { forward, showsEarlier }: { forward: boolean; showsEarlier: boolean }) {
  const quotes = forward ? NESTED_QUOTE_SELECTORS : QUOTED_REPLY_SELECTORS;
  // An important rule in the first layer wins over the important rules of the mail's own style sheets.
  const hiding = showsEarlier ? '' : `@layer{${quotes.join(',')}{display:none!important}}`;
  return `<!doctype html><html><head><meta http-equiv="Content-Security-Policy" content="${POLICY}"><meta charset="utf-8"><base target="_blank"><style>${STYLE}${hiding}</style></head><body>${withoutConnections(html)}</body></html>`;
}

/** Zooms a mail that is too wide, and makes its frame as high as the mail. */
export function fitFrame(frame: HTMLIFrameElement) {
  const { height } = frame.style;
  try {
    // The document is null once a link has taken the frame to another site.
    const { body, documentElement: root } = frame.contentDocument ?? {};
    if (!body || !root) return;
    body.style.zoom = '';
    // A document measures at least as high as its frame.
    frame.style.height = '0';
    const width = root.scrollWidth;
    if (width > frame.clientWidth + 1) body.style.zoom = String(frame.clientWidth / width);
    frame.style.height = `${root.scrollHeight + 8}px`;
  } catch {
    // An element of the mail that is named "body" or "documentElement" takes that property's place.
    frame.style.height = height;
  }
}
