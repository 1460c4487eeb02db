/*
 * Plays out the connecting of payment accounts: an organization's accounts, a person's own
 * recipient bank, and a bank to debit. A start route answers with the url of a visit whose choices
 * are the possible outcomes at Stripe. An outcome that has something to store waits under a token,
 * and takes effect only when the client posts that token to the matching return route. Codes and
 * tokens are kept per person, the accounts and the debit bank per organization. The account and
 * debit routes that change something ask for the manage_settings right, the recipient routes
 * don't.
 */
import { randomInt } from 'node:crypto';
import { Hono } from 'hono';
import type { StripeAccount, StripeStatus } from '../../../src/connections/stripe-api.ts';
import { kept } from '../../data/kept.ts';
import type { Person } from '../../data/people.ts';
import { demand } from '../../data/rights.ts';
import {
  COMPANY_BANK,
  NO_DEBIT,
  NO_RECIPIENT,
  recipientOf,
  setAccounts,
  setRecipient,
  stripeOf,
} from '../../data/stripe.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, invalid, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { visit } from '../../visits.ts';

const BACK = '/app/settings/payments';
const UNPAID = ['issued', 'sent', 'partially_paid'];

/** A person's one-time code, and what each of their ways back will store once the client posts its token. */
const pendingOf = kept((_: Person) => ({ code: '', returns: new Map<string, () => unknown>() }));

function sendCode(c: Call) {
  // The upper bound is exclusive, so codes run from 100000 to 999999 and have six digits with no
  // leading zero.
  const code = String(randomInt(100_000, 1_000_000));
  // A new code replaces the one before it, so only the latest message works.
  pendingOf(c.var.person).code = code;
  c.var.messages.send(c.var.person.email, 'Your code for opening Stripe', code);
  return c.json({ sent: true });
}

/**
 * A falsy input is refused before it can match anything. A right code is overwritten at once and
 * works a single time, while a wrong one leaves the pending code in place for another try.
 */
function spendCode(c: Call, code: string) {
  const pending = pendingOf(c.var.person);
  if (!code || code !== pending.code) refuse(400, 'That code is not right. Check it, or ask for a new one.');
  pending.code = '';
}

/**
 * The store function doesn't run here. It waits in the map until spendToken finds it, and a person
 * can have several tokens waiting, each with its own outcome.
 */
function returnToken(c: Call, store: () => unknown) {
  const token = crypto.randomUUID();
  pendingOf(c.var.person).returns.set(token, store);
  return token;
}

function spendToken(c: Call, token: string) {
  const { returns } = pendingOf(c.var.person);
  const store = returns.get(token) ?? refuse(400, 'This return from Stripe has expired.');
  // The token goes before its store runs, so a second post of the same token gets the 400 even if
  // the store throws.
  returns.delete(token);
  store();
}

/**
 * Checks the right, then hands out the organization's record itself. Routes assign to its debit
 * and methods fields directly, so callers must not work on a copy.
 */
function managed(c: Call) {
  demand(c, 'manage_settings', 'manage payment methods');
  return stripeOf(c.var.organization);
}

function statusOf(c: Call): StripeStatus & { configured: boolean } {
  const { accounts, methods } = stripeOf(c.var.organization);
  // One ready account is enough, and an empty list gives false. The method flags are spread last
  // and end up beside accounts, not nested.
  return { configured: true, ready: accounts.some(({ ready }) => ready), accounts, ...methods };
}

/**
 * Callers with an id from the body pass it, the others rely on the route parameter. Where neither
 * exists, Number(undefined) is NaN, which equals no id, so the answer is the 404.
 */
const findAccount = (c: Call, id = Number(c.req.param('id'))) =>
  managed(c).accounts.find((account) => account.id === id) ?? refuse(404, 'This account does not exist any more.');

function accountPage(c: Call, account: StripeAccount) {
  const { organization } = c.var;
  // Works in three steps: back fixes the changes, the function it returns makes a token when
  // called, and the store inside changes the account once the token is spent. The list is looked
  // up again at that last moment, so accounts added in the meantime aren't lost.
  const back = (changes: Partial<StripeAccount>) => () =>
    `${BACK}/return?state=${returnToken(c, () => {
      Object.assign(account, changes);
      setAccounts(organization, stripeOf(organization).accounts);
    })}`;
  const url = visit(c, 'Stripe', {
    'Finish the setup': back({ ready: true, notices: [], payout_failed: false }),
    'Finish, but wait for a review': back({ ready: false, notices: ['review'] }),
    'Leave without finishing': back({}),
    'Let the link expire': () => `${BACK}/refresh?account=${account.id}`,
  });
  return c.json({ url });
}

function recipientPage(c: Call) {
  const { organization, person } = c.var;
  // Same steps as in accountPage, but the outcome belongs to one person within the organization.
  const back = (changes: Parameters<typeof setRecipient>[2]) => () =>
    `${BACK}/individual/return?state=${returnToken(c, () => setRecipient(organization, person, changes))}`;
  const url = visit(c, 'Stripe', {
    'Finish the setup': back({ ready: true, notices: [] }),
    'Finish without a bank': back({ ready: false, notices: ['bank'] }),
    'Leave without finishing': back({}),
    'Let the link expire': () => `${BACK}/individual/refresh`,
  });
  return c.json({ url });
}

function debitPage(c: Call) {
  const stripe = managed(c);
  const connect = () => Object.assign(stripe, { debit: COMPANY_BANK });
  /** Each check without the deposits confirmed leaves the bank waiting, under a new session. */
  function awaitDeposits() {
    // Shared by every check of this attempt. The visit sets it, and the next posted session reads
    // it.
    let isVerified = false;
    const verification_url = visit(c, 'Stripe', {
      'Confirm the deposits': () => {
        isVerified = true;
        return visit(c, 'Verified. You can close this tab.', {});
      },
    });
    // Passes itself on as the store of the next session. Posting the first session_id before the
    // deposits are confirmed gives a second one, with the same verification_url, and posting that
    // after the confirmation connects the bank.
    const check = () => {
      if (isVerified) connect();
      else
        stripe.debit = { ...NO_DEBIT, pending_verification: true, verification_url, session_id: returnToken(c, check) };
    };
    // Nothing can be confirmed yet, so this first run puts the bank in its waiting state.
    check();
  }
  const back = (store: () => unknown) => () => `${BACK}/debit/return?session_id=${returnToken(c, store)}`;
  // Leaving goes straight back without a token, so there is nothing to post and the debit bank
  // stays as it was.
  const url = visit(c, 'Stripe', {
    'Authorize the bank': back(connect),
    'Verify by small deposits': back(awaitDeposits),
    'Leave without finishing': () => BACK,
  });
  return c.json({ url });
}

export const stripe = new Hono<Env>()
  .basePath('/integrations/stripe')
  .get('/', (c) => c.json(statusOf(c)))
  .post('/code', (c) => {
    // Called for its check alone: without the right, no code is sent.
    managed(c);
    return sendCode(c);
  })
  .post('/start', async (c) => {
    const { accounts } = managed(c);
    const { code, nickname, account_id } = await read(
      c,
      { code: 'string' },
      { nickname: 'string', account_id: 'number' },
    );
    spendCode(c, code);
    // An account_id resumes the setup of a listed account and the nickname is ignored. Without
    // one, a new account needs a nickname.
    if (account_id) return accountPage(c, findAccount(c, account_id));
    if (!nickname) return invalid('nickname', 'Field required');
    const id = businessOf(c.var.organization).nextId();
    const account = { id, nickname, primary: false, ready: false, payout_failed: false };
    // The account is listed before the visit ends, still not ready, so a person who leaves halfway
    // can take it up again by its id.
    setAccounts(c.var.organization, [...accounts, account]);
    return accountPage(c, account);
  })
  .post('/refresh', async (c) => {
    // Without an id the last account in the list is meant. An empty list leaves the id undefined,
    // and findAccount answers 404.
    const { account_id = managed(c).accounts.at(-1)?.id } = await read(c, {}, { account_id: 'number' });
    return accountPage(c, findAccount(c, account_id));
  })
  .post('/return', async (c) => {
    managed(c);
    spendToken(c, (await read(c, { state: 'string' })).state);
    return c.json(statusOf(c));
  })
  .delete('/accounts/:id{\\d+}', (c) => {
    const account = findAccount(c);
    const { invoices } = businessOf(c.var.organization);
    if (
      invoices.some(
        ({ status, stripe_account_row_id }) => stripe_account_row_id === account.id && UNPAID.includes(status),
      )
    ) {
      refuse(409, 'Unpaid invoices were sent through this account. Remove it once they are paid or void.');
    }
    setAccounts(
      c.var.organization,
      managed(c).accounts.filter((other) => other !== account),
    );
    return c.json(statusOf(c));
  })
  .post('/accounts/:id{\\d+}/primary', (c) => {
    const chosen = findAccount(c);
    const { accounts } = managed(c);
    // Leaves exactly one primary account. The comparison is by identity, so both lookups must give
    // the same objects.
    for (const account of accounts) account.primary = account === chosen;
    setAccounts(c.var.organization, accounts);
    return c.json(statusOf(c));
  })
  .patch('/payment-methods', async (c) => {
    managed(c).methods = await read(c, { card: 'boolean', bank_debit: 'boolean' });
    return c.json(statusOf(c));
  })
  .get('/recipient', (c) => c.json(recipientOf(c.var.organization, c.var.person)))
  .post('/recipient/code', sendCode)
  .post('/recipient/start', async (c) => {
    const { code, nickname } = await read(c, { code: 'string', nickname: 'string' });
    spendCode(c, code);
    // Marks the recipient as connected before the visit, which is what lets the refresh route past
    // its 409 when the link expires.
    setRecipient(c.var.organization, c.var.person, { connected: true, name: nickname });
    return recipientPage(c);
  })
  .post('/recipient/refresh', (c) => {
    if (!recipientOf(c.var.organization, c.var.person).connected) refuse(409, 'Connect a bank account first.');
    return recipientPage(c);
  })
  .post('/recipient/return', async (c) => {
    const { state } = await read(c, { state: 'string' });
    // An empty state is no error here: nothing is stored and the answer is the recipient as it
    // stands.
    if (state) spendToken(c, state);
    return c.json(recipientOf(c.var.organization, c.var.person));
  })
  .post('/recipient/nickname', async (c) => {
    const { nickname } = await read(c, { nickname: 'string' });
    return c.json(setRecipient(c.var.organization, c.var.person, { name: nickname }));
  })
  .delete('/recipient', (c) => c.json(setRecipient(c.var.organization, c.var.person, NO_RECIPIENT)))
  .get('/debit', (c) => c.json(managed(c).debit))
  .post('/debit/start', debitPage)
  .post('/debit/return', async (c) => {
    // The store behind the session writes to this same record, so reading debit afterwards gives
    // the new state.
    const known = managed(c);
    spendToken(c, (await read(c, { session_id: 'string' })).session_id);
    return c.json(known.debit);
  })
  .delete('/debit', (c) => {
    managed(c).debit = NO_DEBIT;
    return c.json(NO_DEBIT);
  });
