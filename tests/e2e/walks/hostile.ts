import type { Page } from '@playwright/test';

const SCRIPT = 'javascript:window.hasRun=true';
/** Markup that leaves an attribute, a link in markup and in Markdown, and 300 characters with no place to break. */
const TEXT = `"><img data-hostile src=x onerror="window.hasRun=true"><a href="${SCRIPT}">a</a> [a](${SCRIPT}) ${'W'.repeat(300)}`;

const TEXT_FIELD =
  /(^|_)(name|filename|title|notes?|description|body|text|memo|message|reason|subject|summary|merchant|purpose|topic|preview|line1|city)$/;
const LINK_FIELD = /(^|_)(website|link|href)$/;

function poison(field: string, value: unknown) {
  if (typeof value !== 'string' || value === '') return value;
  if (LINK_FIELD.test(field)) return SCRIPT;
  // The true text stands last, so that a file keeps its extension.
  return TEXT_FIELD.test(field) ? `${TEXT} ${value}` : value;
}

/** Puts hostile text into every name, note and file name that the API answers with. */
export const poisonAnswers = (page: Page, spared: string) =>
  page.route('**/api/**', async (route) => {
    const response = await route.fetch();
    if (!response.headers()['content-type']?.includes('json')) return route.fulfill({ response });
    const json = JSON.parse(await response.text(), (field, value) => (value === spared ? value : poison(field, value)));
    await route.fulfill({ response, json });
  });

/** Lists the hostile text that has run, has become markup, or sticks out of its box. */
export const findHarm = (page: Page) =>
  page.evaluate(() => {
    const describe = ({ localName, className, textContent }: Element) =>
      `<${localName} class="${className}"> …${textContent.slice(-30)}`;
    const markup = [...document.querySelectorAll('[data-hostile], [href^="javascript:" i], [src^="javascript:" i]')];
    // Negative margins and enlarged touch targets stick out by a few pixels on purpose.
    const SLACK = 24;
    // A sheet of paper keeps its least width on a phone, and scrolls sideways in its frame.
    const roomIn = ({ clientWidth, firstElementChild: child }: Element) =>
      Math.max(clientWidth, (child && Number.parseFloat(getComputedStyle(child).minWidth)) || 0);
    const tooWide = [...document.querySelectorAll('html, body *')].filter(
      (element) =>
        element.clientWidth > 1 &&
        element.scrollWidth > roomIn(element) + (element.matches('html') ? 0 : SLACK) &&
        element.textContent.includes('WWWW') &&
        getComputedStyle(element).textOverflow !== 'ellipsis',
    );
    const innermost = tooWide.filter((outer) => !tooWide.some((inner) => inner !== outer && outer.contains(inner)));
    return [
      ...('hasRun' in window ? ['a script has run'] : []),
      ...markup.map((element) => `markup: ${describe(element)}`),
      ...new Set(innermost.map((element) => `too wide: ${describe(element)}`)),
    ];
  });
