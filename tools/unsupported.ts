import { globSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';

/** Takes the place of a page that would otherwise load for ever. */
const notice = (text: string) =>
  `<style>body>:not(.unsupported){display:none!important}</style><p class="unsupported" style="margin:20vh auto 0;max-width:26rem;padding:24px;text-align:center;font:16px/1.5 system-ui,sans-serif">${text}</p>`;

const NO_SCRIPTS = notice('Plovrin needs JavaScript. Turn it on in your browser, then reload the page.');
const TOO_OLD = notice('This browser is too old for Plovrin. Update it, or open this page in another one.');

// The page's scripts can't tell it, because without import maps none of them runs.
const NOTICES = `<noscript class="unsupported">${NO_SCRIPTS}</noscript><script>HTMLScriptElement.supports&&HTMLScriptElement.supports('importmap')||document.write(${JSON.stringify(TOO_OLD)})</script>`;

/**
 * Lets the pages tell browsers in which they can't run. `complete` pages hold their whole text and work without scripts.
 * So do the newsletter's documents, which are also copied into e-mails: there, the notice would hide all the rest.
 */
export async function tellUnsupportedBrowsers(folder: string, complete: string[]) {
  const exceptions = new Set([...complete.map((path) => `${path}index.html`.slice(1)), '404.html']);
  for (const page of globSync('**/*.html', { cwd: folder })) {
    const path = page.replaceAll('\\', '/');
    if (exceptions.has(path) || path.startsWith('newsletters/')) continue;
    const html = await readFile(`${folder}/${page}`, 'utf8');
    await writeFile(
      `${folder}/${page}`,
      html.replace(/<body[^>]*>/, (body) => body + NOTICES),
    );
  }
}
