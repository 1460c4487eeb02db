import { type Context, Hono } from 'hono';
import { html } from 'hono/html';

/** A page's choices, by button label. Each changes the state and gives the address to return to. */
type Choices = Record<string, () => string>;

const visits = new Map<string, { title: string; choices: Choices }>();

/** Makes a page that stands for an outside service's own, such as a consent page, and gives its address. */
export function visit(c: Context, title: string, choices: Choices) {
  const key = crypto.randomUUID();
  visits.set(key, { title, choices });
  return new URL(`/stand-in/visit/${key}`, c.req.url).href;
}

export const visiting = new Hono().all('/stand-in/visit/:key', async (c) => {
  const { title = 'Expired', choices = {} } = visits.get(c.req.param('key')) ?? {};
  const { choice } = await c.req.parseBody();
  const chosen = Object.entries(choices).find(([label]) => label === choice)?.[1];
  if (chosen) return c.redirect(chosen(), 303);
  const buttons = Object.keys(choices).map(
    (label) => html`<p><button name="choice" value="${label}">${label}</button>`,
  );
  return c.html(html`<!doctype html><html lang="en"><meta name="viewport" content="width=device-width"><title>${title}</title>
<style>
  body { max-width: 22rem; margin: 15vh auto; padding: 0 1rem; background: #f2f1ee; color: #1d2027; font: 14px/1.6 system-ui, sans-serif }
  h1 { font-size: 20px; font-weight: 600 }
  button { width: 100%; padding: 8px; border: 1px solid #dcdad5; border-radius: 6px; background: #fff; font: inherit; cursor: pointer }
</style>
<main><h1>Stand-in: ${title}</h1><form method="post">${buttons}</form></main></html>`);
});
