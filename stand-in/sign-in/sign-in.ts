/*
 * Answers the sign-in library's HTTP calls from accounts held in memory. A request is dispatched
 * by name to a handler in `calls`, which resolves the account through `find` or `holder` and
 * usually replies with new tokens. Tokens carry their own claims, so no list of issued ones is
 * kept; the account's `session` number decides whether one can still be refreshed. The pages under
 * `/emulator/auth` feed the same accounts through the pop-up and the password reset, and
 * `accountOf` resolves the bearer token of other requests.
 */
import { Hono } from 'hono';
import { html } from 'hono/html';
import { HTTPException } from 'hono/http-exception';

type Profile = { email: string; name?: string; picture?: string; session?: number };
export type Account = Profile & { password?: string; disabled?: boolean };
type Claims = Partial<Profile> & { sub?: string; exp?: number };

const part = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');
const token = (claims: Claims) => `${part({ alg: 'none' })}.${part(claims)}.`;
/**
 * Reads a dotted token, or bare JSON such as the chooser page puts in `id_token`. Missing or
 * unreadable text gives no claims instead of an error, so callers must handle each claim being
 * absent.
 */
function claimsOf(text = ''): Claims {
  try {
    return JSON.parse(text.startsWith('{') ? text : Buffer.from(text.split('.')[1] ?? '', 'base64url').toString());
  } catch {
    return {};
  }
}
const seconds = () => Math.floor(Date.now() / 1000);
/**
 * Hono answers with the attached response when this is thrown. The `never` type lets callers use
 * it after `??` or in a conditional.
 */
function refuse(message: string): never {
  throw new HTTPException(400, { res: Response.json({ error: { message } }, { status: 400 }) });
}

type Options = {
  /** Creates the account for an unknown address, or returns undefined. This lets a sign-in outlive a restart. */
  newcomer?: (email: string) => Account | undefined;
  sendReset?: (email: string, link: string) => void;
};

const HOUR = 3600;

/**
 * An in-memory version of the hosted sign-in service. To end an account, set `disabled`: a deleted account is created
 * again by `newcomer`.
 */
export function signInService({ newcomer = () => undefined, sendReset = () => {} }: Options = {}) {
  const accounts = new Map<string, Account>();
  // Reset codes point to the account object itself, so a change made through a link shows in
  // `accounts` too.
  const resets = new Map<string, Account>();
  function add(account: Account) {
    accounts.set(account.email, account);
    return account;
  }
  // A lookup can also create: an address not yet stored goes to `newcomer`, and the result is
  // kept. Text without an @ never gets that far.
  function find(email = '') {
    const account = accounts.get(email) ?? (email.includes('@') ? newcomer(email) : undefined);
    return account && add(account);
  }
  /** Sets the password and ends the account's sessions, whose tokens can no longer be refreshed. */
  function setPassword(account: Account, password = '') {
    // Checked before anything is assigned, so a refused password leaves the old one and its
    // sessions in place.
    if (password.length < 6) refuse('WEAK_PASSWORD : Password should be at least 6 characters');
    return Object.assign(account, { password, session: (account.session ?? 0) + 1 });
  }
  function tokens({ email, name, picture, session, disabled }: Account) {
    if (disabled) refuse('USER_DISABLED');
    // `jti` makes each token unique: the library does not report a refresh that returns the same token.
    const times = { iat: seconds(), auth_time: seconds(), exp: seconds() + HOUR, jti: crypto.randomUUID() };
    const idToken = token({ sub: email, email, name, picture, session, ...times });
    // The refresh token has no `exp`, so `holder` treats it as unlimited and only the session
    // number or `disabled` ends it.
    return { idToken, refreshToken: token({ sub: email, session }), expiresIn: `${HOUR}` };
  }
  // Accepts ID tokens and refresh tokens alike. If a new password moves the account from session 1
  // to 2, a token with session 1 is refused.
  function holder(text?: string) {
    const { sub, session = 0, exp = Infinity } = claimsOf(text);
    const account = find(sub) ?? refuse('USER_NOT_FOUND');
    if (account.disabled) refuse('USER_DISABLED');
    // After a restart the account is back at session 0, so earlier sign-ins stay valid.
    return exp > seconds() && session >= (account.session ?? 0) ? account : refuse('TOKEN_EXPIRED');
  }
  /** The account that an Authorization header belongs to. Without one, the API answers 401. */
  function accountOf(authorization = '') {
    // A token without `exp` counts as expired here, unlike in `holder`, so a refresh token doesn't
    // work as a bearer token.
    const { sub, exp = 0 } = claimsOf(authorization.replace('Bearer ', ''));
    const account = exp > seconds() ? find(sub) : undefined;
    return account?.disabled ? undefined : account;
  }

  const calls: Record<string, ((ask: { email: string } & Record<string, string | undefined>) => object) | undefined> = {
    signUp({ email, password }) {
      if (!email.includes('@')) refuse('INVALID_EMAIL');
      // `setPassword` runs before `add`, so a weak password leaves no account behind.
      return accounts.has(email) ? refuse('EMAIL_EXISTS') : tokens(add(setPassword({ email }, password)));
    },
    signInWithPassword({ email, password }) {
      const account = find(email);
      // Accounts made by `signInWithIdp` have no password. Without the check that one was sent,
      // leaving it out would match them.
      return account && password && account.password === password
        ? tokens(account)
        : refuse('INVALID_LOGIN_CREDENTIALS');
    },
    signInWithIdp({ postBody }) {
      const { email, name, picture } = claimsOf(new URLSearchParams(postBody).get('id_token') ?? '');
      // The name and picture from the provider are used only for a new account; a known one keeps
      // its own.
      return email ? tokens(find(email) ?? add({ email, name, picture })) : refuse('INVALID_IDP_RESPONSE');
    },
    lookup({ idToken }) {
      const { email, name, picture } = holder(idToken);
      return { users: [{ localId: email, email, displayName: name, photoUrl: picture }] };
    },
    update({ idToken, displayName, password }) {
      const account = holder(idToken);
      account.name = displayName ?? account.name;
      // A new password raises the session number, which ends the caller's own refresh token too,
      // so the reply has to carry new tokens.
      return { displayName: account.name, ...(password && tokens(setPassword(account, password))) };
    },
    delete: ({ idToken }) => ({ done: accounts.delete(holder(idToken).email) }),
    sendOobCode({ email, url }) {
      const account = find(email) ?? refuse(email.includes('@') ? 'EMAIL_NOT_FOUND' : 'INVALID_EMAIL');
      const code = crypto.randomUUID();
      resets.set(code, account);
      // The path is absolute, so only the origin of the request's `url` is kept.
      sendReset(account.email, new URL(`/emulator/auth/new-password?code=${code}`, url).href);
      return { email };
    },
  };

  const app = new Hono()
    .post('/identitytoolkit.googleapis.com/v1/:call', async (c) => {
      const call = calls[c.req.param('call').replace('accounts:', '')];
      const { email = '', ...ask }: Record<string, string> = await c.req.json();
      // Lower case makes differently typed addresses reach the same account. `url` comes last, so
      // a field of that name in the body can't replace it.
      return call ? c.json(call({ ...ask, email: email.toLowerCase(), url: c.req.url })) : c.notFound();
    })
    .post('/securetoken.googleapis.com/v1/token', async (c) => {
      const { idToken, refreshToken, expiresIn } = tokens(holder(String((await c.req.parseBody()).refresh_token)));
      return c.json({ access_token: idToken, refresh_token: refreshToken, expires_in: expiresIn });
    })
    .get('/emulator/auth/handler', (c) => c.html(chooser([...accounts.keys()])))
    .get('/emulator/auth/iframe', (c) => c.html('<!doctype html><title>Google</title>'))
    .get('/emulator/auth/pop-up.js', (c) => c.body(POP_UP, 200, { 'content-type': 'text/javascript' }))
    .get('/emulator/auth/new-password', (c) => c.html(NEW_PASSWORD))
    .post('/emulator/auth/new-password', async (c) => {
      const code = c.req.query('code') ?? '';
      const account = resets.get(code);
      if (!account) return c.text('This link has been used, or the stand-in was restarted.', 400);
      // Throws on a short password, before the code is deleted, so the link can be tried again.
      setPassword(account, String((await c.req.parseBody()).password));
      resets.delete(code);
      return c.redirect('/login/');
    });
  return { app, accounts, add, setPassword, accountOf };
}

export type SignInService = ReturnType<typeof signInService>;

// Replaces Google's loader, which the sign-in library and the Drive pick would fetch from the internet.
// Like the original, its frame has to load before the pop-up can open.
const POP_UP = `{ const frameOf = (url) => ({ send() {}, register: (_, take) =>
  addEventListener('message', (e) => e.data?.authEvent && url.startsWith(e.origin) && take(e.data)) });
const open = ({ url, where }) => new Promise((resolve) => {
  const frame = Object.assign(document.createElement('iframe'), { src: url, hidden: true });
  frame.onload = () => resolve(frameOf(url));
  where.append(frame);
});
const load = (name, how) => {
  const { callback, onerror } = typeof how === 'function' ? { callback: how } : how;
  name === 'picker' ? import('/stand-in/outside.js').then(callback, onerror) : callback();
};
window.gapi = { load, iframes: { getContext: () => ({ open }) } }; }`;

/**
 * A button for a known account carries its address and skips validation, since the required input
 * may be empty. Continue has no value, so the typed address is used. The posted `authEvent` is
 * what the listener in `POP_UP` waits for, and its `postBody` ends up in `signInWithIdp`.
 */
const chooser = (emails: string[]) => html`<!doctype html><html lang="en"><title>Choose a Google account</title>
<form>${emails.map((email) => html`<p><button value="${email}" formnovalidate>${email}</button></p>`)}
<label>Other address <input type="email" required></label> <button>Continue</button></form>
<script>onsubmit = (event) => {
  event.preventDefault();
  const { authType: type, eventId, redirectUrl } = Object.fromEntries(new URLSearchParams(location.search));
  const id_token = JSON.stringify({ email: event.submitter.value || document.querySelector('input').value });
  const authEvent = { type, eventId, postBody: String(new URLSearchParams({ id_token })) };
  opener.postMessage({ authEvent }, new URL(redirectUrl).origin);
};</script></html>`;

/**
 * The form has no action, so it posts to its own address and keeps `code` in the query.
 */
const NEW_PASSWORD = html`<!doctype html><html lang="en"><title>Choose a new password</title>
<form method="post"><label>New password <input type="password" name="password" minlength="6" required></label>
<button>Save</button></form></html>`;
