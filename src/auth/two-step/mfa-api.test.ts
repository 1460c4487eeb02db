import { beforeEach, expect, it, vi } from 'vitest';
import { setDevice } from '../../lib/device/test-device';
import { getDeviceToken, proofHeaders, setDeviceToken, setProof } from '../../lib/requests/two-step';
import * as mfa from './mfa-api';

const getToken = async () => 'token';
const fetched = vi.fn<typeof fetch>();
const answers = (status: number, body: object) => fetched.mockResolvedValue(Response.json(body, { status }));
const asked = () => fetched.mock.calls.map(([path, ask]) => [path, JSON.parse(String(ask?.body))]);
const stored = () => ({ proof: proofHeaders()['X-MFA-Proof'], device: getDeviceToken('ana') });

beforeEach(() => {
  setDevice();
  vi.stubGlobal('fetch', fetched.mockReset());
  setProof('old proof');
  setDeviceToken('ana', 'old device');
});

const old = { proof: 'old proof', device: 'old device' };
const fresh = { proof: 'new proof', device: 'new device' };

type Case = {
  call: () => Promise<unknown>;
  path: string;
  body: object;
  /** The `device_token` in the server's response. */
  device?: string | null;
  after: { proof?: string; device?: string };
};
const cases: Record<string, Case> = {
  'start of set-up': { call: () => mfa.startEnrollment(getToken), path: '/me/mfa/enroll', body: {}, after: old },
  'set-up, device trusted': {
    call: () => mfa.confirmEnrollment('ana', '123 456', true, getToken),
    path: '/me/mfa/enroll/confirm',
    body: { code: '123 456', remember_device: true },
    device: 'new device',
    after: fresh,
  },
  'set-up, device not trusted': {
    call: () => mfa.confirmEnrollment('ana', '123456', false, getToken),
    path: '/me/mfa/enroll/confirm',
    body: { code: '123456', remember_device: false },
    device: null,
    after: { proof: 'new proof' },
  },
  'app code, device trusted': {
    call: () => mfa.verifyCode('ana', '123 456', true, getToken),
    path: '/me/mfa/verify',
    body: { code: '123 456', remember_device: true },
    device: 'new device',
    after: fresh,
  },
  'app code, device not trusted': {
    call: () => mfa.verifyCode('ana', '123456', false, getToken),
    path: '/me/mfa/verify',
    body: { code: '123456', remember_device: false },
    device: null,
    after: { proof: 'new proof', device: 'old device' },
  },
  'recovery code': {
    call: () => mfa.redeemRecoveryCode('ab12-cd34', getToken),
    path: '/me/mfa/recover',
    body: { recovery_code: 'ab12-cd34' },
    after: { proof: 'new proof', device: 'old device' },
  },
  'switched off': {
    call: () => mfa.disableMfa('ana', '123456', getToken),
    path: '/me/mfa/disable',
    body: { code: '123456' },
    after: {},
  },
  'devices forgotten': {
    call: () => mfa.forgetDevices('ana', getToken),
    path: '/me/mfa/forget-devices',
    body: {},
    after: { proof: 'new proof' },
  },
  'new recovery codes': {
    call: () => mfa.newRecoveryCodes('123456', getToken),
    path: '/me/mfa/recovery-codes',
    body: { code: '123456' },
    after: old,
  },
  'member reset': {
    call: () => mfa.resetMemberMfa(7, getToken),
    path: '/members/7/mfa/reset',
    body: {},
    after: old,
  },
  'sign-in code sent': {
    call: () => mfa.sendSignInCode(getToken),
    path: '/me/sign-in-check/send',
    body: {},
    after: old,
  },
  'sign-in code': {
    call: () => mfa.verifySignInCode(' 123 456 ', getToken),
    path: '/me/sign-in-check/verify',
    body: { code: '123456' },
    after: { proof: 'new proof', device: 'old device' },
  },
};

it.each(Object.entries(cases))('%s: what is sent and kept', async (_, { call, path, body, device, after }) => {
  answers(200, { proof: 'new proof', device_token: device });
  await call();
  expect(asked()).toEqual([[path, body]]);
  expect(stored()).toEqual({ proof: undefined, device: undefined, ...after });
});

it.each(Object.entries(cases))('%s: a refusal changes nothing here', async (_, { call }) => {
  answers(400, { detail: 'That code is wrong.' });
  await expect(call()).rejects.toThrow('That code is wrong.');
  expect(stored()).toEqual(old);
});

it('passes with the token of a trusted device', async () => {
  answers(200, { proof: 'new proof' });
  expect(await mfa.verifyTrustedDevice('ana', getToken)).toBe(true);
  expect(asked()).toEqual([['/me/mfa/verify', { device_token: 'old device' }]]);
  expect(stored()).toEqual({ proof: 'new proof', device: 'old device' });
});

it('asks nobody about a device that is not trusted', async () => {
  expect(await mfa.verifyTrustedDevice('ben', getToken)).toBe(false);
  expect(fetched).not.toHaveBeenCalled();
});

it.each([
  ['a code is needed all the same', () => answers(403, { detail: 'Enter a code.', code: 'mfa_code_needed' }), true],
  ['refused', () => answers(403, { detail: 'Unknown device.' }), false],
  ['lost connection', () => fetched.mockRejectedValue(new TypeError()), false],
])('trusted device, %s', async (_, prepare, kept) => {
  prepare();
  expect(await mfa.verifyTrustedDevice('ana', getToken)).toBe(false);
  expect(stored()).toEqual({ proof: 'old proof', device: kept ? 'old device' : undefined });
});

it('sends the proof although the device keeps nothing', async () => {
  setDevice(null);
  answers(200, { proof: 'new proof' });
  await mfa.redeemRecoveryCode('ab12-cd34', getToken);
  expect(proofHeaders()).toEqual({ 'X-MFA-Proof': 'new proof' });
  setProof(null);
  expect(proofHeaders()).toEqual({});
});
