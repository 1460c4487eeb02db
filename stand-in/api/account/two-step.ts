/*
 * Sets up, checks and removes two-step verification, and hands out the proofs that other routes
 * expect in a header. Enrolling takes two calls: the first stores a new secret as `offered`, and
 * the second checks a code against it before it becomes the active secret. An app code, a
 * remembered device, a recovery code or a mailed code each lead to newProof. The state lives in
 * the record that verificationOf gives for the person, which the handlers change in place.
 */
import { Hono } from 'hono';
import { type Env, read, refuse } from '../../routing/answers.ts';
import { newSecret } from '../../sign-in/totp.ts';
import {
  demandAppCode,
  demandVerified,
  forgetVerification,
  newDevice,
  newMailedCode,
  newProof,
  newRecoveryCodes,
  verificationOf,
} from '../../sign-in/verification.ts';

const PROOF = 'X-MFA-Proof';

/** Routes for two-step verification and its settings. They are reachable before the sign-in is verified. */
export const twoStep = new Hono<Env>()
  .post('/me/mfa/enroll', (c) => {
    const { person } = c.var;
    const verification = verificationOf(person);
    // A stolen password alone must not be enough to replace the authenticator app.
    if (verification.secret) demandVerified(person, c.req.header(PROOF));
    const secret = newSecret();
    // The offer is kept apart from the active secret, so an enrolment that is never confirmed
    // leaves the present app in use. Enrolling again replaces the offer.
    verification.offered = secret;
    const account = encodeURIComponent(`Plovrin:${person.email}`);
    return c.json({ secret, otpauth_uri: `otpauth://totp/${account}?secret=${secret}&issuer=Plovrin` });
  })
  .post('/me/mfa/enroll/confirm', async (c) => {
    const { person } = c.var;
    const { code, remember_device } = await read(c, { code: 'string' }, { remember_device: 'boolean' });
    const verification = verificationOf(person);
    const { offered } = verification;
    demandAppCode(offered, code);
    // The code check has to come first, because from here on the person's present set-up is
    // replaced.
    forgetVerification(person);
    const recoveryCodes = newRecoveryCodes();
    Object.assign(verification, { secret: offered, offered: undefined, recoveryCodes });
    return c.json({
      proof: newProof(person),
      device_token: remember_device ? newDevice(person) : null,
      recovery_codes: [...recoveryCodes],
    });
  })
  .post('/me/mfa/verify', async (c) => {
    const { person } = c.var;
    const { secret, devices, unusual } = verificationOf(person);
    const ask = await read(c, {}, { code: 'string', remember_device: 'boolean', device_token: 'string' });
    // Sending a device token selects this branch, and a code in the same request is then ignored.
    // An unusual sign-in is refused before the token is looked up, so even a known device needs a
    // code.
    if (ask.device_token !== undefined) {
      if (unusual) refuse(403, 'This sign-in needs a code, even on a device you trust.', 'mfa_code_needed');
      if (!devices.has(ask.device_token)) refuse(403, 'This device is not trusted any more.', 'mfa_device_unknown');
      return c.json({ proof: newProof(person), device_token: null });
    }
    demandAppCode(secret, ask.code ?? '');
    return c.json({ proof: newProof(person), device_token: ask.remember_device ? newDevice(person) : null });
  })
  .post('/me/mfa/recover', async (c) => {
    const { recovery_code } = await read(c, { recovery_code: 'string' });
    // `delete` reports whether the code was there, so one call both checks the code and uses it
    // up. A second try with the same code gets the 400.
    if (!verificationOf(c.var.person).recoveryCodes.delete(recovery_code.trim().toLowerCase())) {
      refuse(400, 'This recovery code is wrong or has been used.', 'mfa_code_invalid');
    }
    return c.json({ proof: newProof(c.var.person) });
  })
  .post('/me/mfa/disable', async (c) => {
    const { code } = await read(c, { code: 'string' });
    demandAppCode(verificationOf(c.var.person).secret, code);
    forgetVerification(c.var.person);
    return c.body(null, 204);
  })
  .post('/me/mfa/forget-devices', (c) => {
    const { person } = c.var;
    demandVerified(person, c.req.header(PROOF));
    const { devices, proofs } = verificationOf(person);
    devices.clear();
    // This also drops the proof that let the request in. The answer therefore carries a new one,
    // made after the clearing so that it is not dropped too.
    proofs.clear();
    return c.json({ proof: newProof(person) });
  })
  .post('/me/mfa/recovery-codes', async (c) => {
    const { code } = await read(c, { code: 'string' });
    const verification = verificationOf(c.var.person);
    demandAppCode(verification.secret, code);
    // Assigning a new set also ends the old codes that were never used.
    verification.recoveryCodes = newRecoveryCodes();
    return c.json({ recovery_codes: [...verification.recoveryCodes] });
  })
  .post('/me/sign-in-check/send', (c) => {
    c.var.messages.send(c.var.person.email, 'Code to confirm your sign-in', newMailedCode(c.var.person));
    return c.body(null, 204);
  })
  .post('/me/sign-in-check/verify', async (c) => {
    const { code } = await read(c, { code: 'string' });
    const verification = verificationOf(c.var.person);
    const { mailed } = verification;
    // With no mailed code waiting, the first comparison already refuses, so `until` is read only
    // from an existing entry.
    if (mailed?.code !== code || mailed.until < Date.now()) {
      refuse(400, "That code isn't right, or it is older than 15 minutes.", 'sign_in_code_invalid');
    }
    // Clearing the entry makes the mailed code work once.
    verification.mailed = undefined;
    return c.json({ proof: newProof(c.var.person) });
  });
