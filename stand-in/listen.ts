import type { EventEmitter } from 'node:events';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { styleText } from 'node:util';
import { getRequestListener } from '@hono/node-server';
import { STATES } from './data/people.ts';
import { createStandIn, isForStandIn, PASSWORD } from './stand-in.ts';

/** Attaches a stand-in to a Node HTTP server. It handles its own requests and sockets, and passes on the others. */
export function standInHandler(server: EventEmitter | null, print?: (line: string) => void) {
  const { fetch, realtime } = createStandIn(print);
  server?.on('upgrade', realtime.upgrade);
  const answer = getRequestListener(fetch);
  return (request: IncomingMessage, response: ServerResponse, next: () => void) => {
    if (isForStandIn(request.url ?? '')) void answer(request, response);
    else next();
  };
}

/** The start-up message, with the site's address and the demo sign-ins. */
export function welcome(origin: string) {
  const strong = (text: string) => styleText('bold', text);
  const row = (address: string, what: string) => `            ${address.padEnd(24)}${styleText('dim', what)}`;
  return `
  Open      ${strong(styleText('cyan', `${origin}/app`))}
  Sign in   ${strong('ana@x.co')}, password ${strong(PASSWORD)}. Any other address has an organization of its own.

  Others    ${row('finance+ana@x.co', 'works for Ana; so do admin+, business+ and vendor+').trimStart()}
${Object.entries(STATES)
  .map(([word, what]) => row(`${word}+ana@x.co`, what))
  .join('\n')}

  E-mails and codes that the site sends appear below.
`;
}
