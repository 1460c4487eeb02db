import createPurifier, { type DOMPurify } from 'dompurify';
import { isSafeLink } from './safe-link';

const words = (text: string) => text.split(' ');

const ALLOWED = {
  ALLOWED_TAGS: words(
    'a abbr b big blockquote br caption center cite code col colgroup dd del div dl dt em font h1 h2 h3 h4 h5 h6 hr i img ins kbd li mark ol p pre q s small span strike strong sub sup table tbody td tfoot th thead tr tt u ul',
  ),
  // No class and no id: with this site's own classes a message could lie over the whole page and pose as part of it.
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
/** No slash, no escape and nothing below zero: a style can then neither load from another site nor leave its place. */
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

const isEmbeddedPicture = (address: string) => /^data:image\//i.test(address);

let purifier: DOMPurify | undefined;

function makePurifier() {
  // One of its own: rules added to the shared one would hold for every library that uses it too.
  const purify = createPurifier(window);
  // It hands back what it was given where it can't work.
  if (!purify.isSupported) throw new Error('HTML cannot be cleaned here');
  purify.addHook('uponSanitizeAttribute', (element, attribute) => {
    const { attrName, attrValue } = attribute;
    if (attrName === 'style') {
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
 * HTML from outside or from storage, fit to be put into the page: text, links, lists, tables and pictures stay; scripts,
 * forms, frames, unsafe addresses and pictures without one go. Nothing in it runs or loads meanwhile.
 */
export function cleanHtml(html: string): string {
  purifier ??= makePurifier();
  return purifier.sanitize(html, ALLOWED);
}

/** Takes the pictures out of an element that turn out not to load. */
export function dropBrokenImages(element: Element) {
  for (const image of element.querySelectorAll('img')) {
    if (image.complete && image.naturalWidth === 0) image.remove();
    else image.addEventListener('error', () => image.remove(), { once: true });
  }
}
