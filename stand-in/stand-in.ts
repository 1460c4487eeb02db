import { readFileSync } from 'node:fs';
import { styleText } from 'node:util';
import { Hono } from 'hono';
import { HTTPException } from 'hono/http-exception';
import { awaitsConfirmation } from './api/account/signup.ts';
import { drive } from './api/connections/google.ts';
import { api } from './api/index.ts';
import { invitationPage } from './api/team/invitations.ts';
import { directory } from './data/people.ts';
import { w9Text } from './demo-data/document-texts.ts';
import { pdf } from './files/make-pdf.ts';
import { realtimeService } from './realtime.ts';
import { tellingRefusals } from './refusals.ts';
import type { Env } from './routing/answers.ts';
import { messages } from './sign-in/messages.ts';
import { signInService } from './sign-in/sign-in.ts';
import { trouble } from './trouble.ts';
import { visiting } from './visits.ts';

export const PASSWORD = 'secret1';

/** The paths that the stand-in answers. All others belong to the site. */
const PATHS =
  /^\/(api|invite(?=\/\w)|stand-in|push|identitytoolkit\.googleapis\.com|securetoken\.googleapis\.com|emulator)\/|^\/templates\/fw9\.pdf/;
export const isForStandIn = (path: string) => PATHS.test(path);

/** Everything that the client talks to, in memory: the API and the sign-in service, under the site's own address. */
export function createStandIn(print: (line: string) => void = () => {}) {
  const people = directory();
  const post = messages(print);
  const realtime = realtimeService();
  const signIn = signInService({
    // An unknown address gets an account, so that a sign-in outlives a restart.
    newcomer: (email) =>
      awaitsConfirmation(people, email) ? undefined : { email, password: PASSWORD, name: people.find(email).name },
    sendReset: (email, link) => post.send(email, 'Choose a new password', link),
  });

  const app = new Hono<Env>()
    .use(async (c, next) => {
      c.set('people', people);
      c.set('signIn', signIn);
      c.set('messages', post);
      c.set('realtime', realtime);
      await next();
    })
    .get('/stand-in/outside.js', (c) =>
      c.body(readFileSync('stand-in/outside.js', 'utf8'), 200, { 'content-type': 'text/javascript' }),
    )
    .route('/', visiting)
    .route('/', drive)
    .route('/', invitationPage)
    .route('/', signIn.app)
    .route('/', realtime.push)
    .route('/api', api())
    .get('/templates/fw9.pdf', (c) => pdf(c, w9Text()))
    /** For browser tests: the messages sent to an address, oldest first. */
    .get('/stand-in/messages/:to', (c) => c.json(post.all.filter(({ to }) => to === c.req.param('to'))));

  app.notFound((c) => {
    const what = `${c.req.method} ${c.req.path}`;
    console.error(styleText(['bgRed', 'white', 'bold'], ` The stand-in has no answer to ${what} `));
    return c.json({ detail: `The stand-in has no answer to ${what}.` }, 501);
  });
  app.onError((error) => {
    if (error instanceof HTTPException) return error.getResponse();
    console.error(error);
    return Response.json({ detail: String(error) }, { status: 500 });
  });

  const { next, fetch } = trouble(async (request) => app.fetch(request));
  return { next, fetch: tellingRefusals(fetch), people, signIn, messages: post.all, realtime };
}

export type StandIn = ReturnType<typeof createStandIn>;
