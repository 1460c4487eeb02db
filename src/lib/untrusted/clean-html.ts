import createPurifier, { type DOMPurify } from 'dompurify';
import { isSafeLink } from './safe-link';

const words = (text: string) => text.split(' ');

const ALLOWED = {
  ALLOWED_TAGS: words(
    'a abbr b big blockquote br caption center cite code col colgroup dd del div dl dt em font h1 h2 h3 h4 h5 h6 hr i img ins kbd li mark ol p pre q s small span strike strong sub sup table tbody td tfoot th thead tr tt u ul',
  ),
  // `class` and `id` are not allowed: with this site's classes, a message could cover the page and pose as part of it.
  ALLOWED_ATTR: words(
    'align alt bgcolor border cellpadding cellspacing color colspan dir face height href lang reversed rowspan size span src start style title type valign value width',
  ),
  ALLOW_DATA_ATTR: false,
  ALLOW_ARIA_ATTR: false,
};

const STYLES = new Set(
  words(
    'background background-color border border-bottom border-collapse border-color border-left border-radius border-right border-spacing border-style border-top border-width color direction font-family font-size font-style font-variant font-weight height letter-spacing line-height list-style list-style-type margin margin-bottom margin-left margin-right margin-top max-width min-width padding padding-bottom padding-left padding-right padding-top text-align text-decoration text-decoration-line text-indent text-transform vertical-align white-space width word-break',
  ),
);
/** Style values may hold no slash, escape or negative number, so they can't load a URL or move content out of place. */
const PLAIN_VALUE = /^(?!.*(^|[\s(,])-[\s\d.])[\w\s#%.,'"()!-]+$/;

const cleanStyle = (style: string) =>
  style
    .split(';')
    .filter((declaration) => {
      const [name = '', value = '', ...rest] = declaration.split(':');
      return rest.length === 0 && STYLES.has(name.trim().toLowerCase()) && PLAIN_VALUE.test(value);
    })
    .join(';')
    .trim();

/** Mails begin with a hidden line for the list of mails. Without its style, it would be seen. */
const HIDING = /(^|;)\s*(display\s*:\s*none|visibility\s*:\s*hidden)/i;

const isEmbeddedPicture = (address: string) => /^data:image\//i.test(address);

let purifier: DOMPurify | undefined;

function makePurifier() {
  // A private instance, because hooks added to the shared one would affect every library that uses it.
  const purify = createPurifier(window);
  // In an unsupported environment, the purifier would return its input unsanitised.
  if (!purify.isSupported) throw new Error('HTML cannot be cleaned here');
  purify.addHook('uponSanitizeAttribute', (element, attribute) => {
    const { attrName, attrValue } = attribute;
    if (attrName === 'style') {
      if (HIDING.test(attrValue)) element.remove();
      attribute.attrValue = cleanStyle(attrValue);
      attribute.keepAttr = attribute.attrValue !== '';
    } else if (attrName === 'href' || attrName === 'src') {
      const address = attrValue.trim();
      attribute.keepAttr = isSafeLink(address) || (element.nodeName === 'IMG' && isEmbeddedPicture(address));
    }
  });
  purify.addHook('afterSanitizeAttributes', (element) => {
    if (element.nodeName !== 'IMG') return;
    const address = element.getAttribute('src')?.trim();
    if (!address || address === '#') element.remove();
  });
  return purify;
}

/**
 * Sanitises untrusted HTML for insertion into the page. Text, links, lists, tables and images stay. Scripts, forms,
 * frames, unsafe URLs and images without a source are removed. Nothing runs or loads during the cleaning.
 */
export function cleanHtml(html: string): string {
  purifier ??= makePurifier();
  return purifier.sanitize(html, ALLOWED);
}

/** Removes the images inside `element` that fail to load. */
export function dropBrokenImages(element: Element) {
  for (const image of element.querySelectorAll('img')) {
    if (image.complete && image.naturalWidth === 0) image.remove();
    else image.addEventListener('error', () => image.remove(), { once: true });
  }
}

/**
 * Keeps a press on a link from replacing this page, where a form may be half filled in. A link to a heading stays as it
 * is: `cleanHtml` has removed its target, so a new tab would only show this page again.
 */
export function openLinksInNewTab(content: ParentNode) {
  for (const link of content.querySelectorAll<HTMLAnchorElement>('a[href]:not([href^="#"])')) {
    link.target = '_blank';
    link.rel = 'noopener noreferrer';
  }
}
