/*
 * Runs the current organization and the profile requests against a faked device, window and
 * `fetch`. The first group follows an id from storage or the URL to the value that requests use.
 * The second queues server answers, calls the API functions and compares both their results and
 * the requests made. The shown organization lives in the imported module and is shared by all
 * tests here, so a test that sets it puts it back to null.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { setDevice } from '../device/test-device';
import {
  clearCurrentOrganizationId,
  getCurrentOrganizationId,
  organizationIdFromSearch,
  setCurrentOrganizationId,
  setShownOrganization,
  stripOrganizationFromUrl,
} from './current-organization';
import {
  deleteOrganization,
  extractOrganization,
  getOrganization,
  removeOrganizationLogo,
  toApiPatch,
} from './organization-api';

// This takes back the stubbed `window` and `fetch`, but not the shown organization, which is no
// global.
afterEach(() => vi.unstubAllGlobals());

describe('the current organization', () => {
  // An id must be a positive safe integer. The empty text is refused because `Number('')` is 0,
  // and "abc" because it becomes NaN.
  it.each([
    ['12', 12],
    ['0', undefined],
    ['-4', undefined],
    ['1.5', undefined],
    ['abc', undefined],
    ['', undefined],
  ])('written as "%s"', (text, id) => {
    setDevice({ 'plovrin.organizationId': text });
    expect(getCurrentOrganizationId()).toBe(id);
    expect(organizationIdFromSearch(`?tab=a&org=${text}`)).toBe(id);
    expect(organizationIdFromSearch(`org=${text}`)).toBe(id);
  });

  it('is kept, forgotten, and none where the device keeps nothing', () => {
    const store = setDevice();
    setCurrentOrganizationId(7);
    expect(store.get('plovrin.organizationId')).toBe('7');
    clearCurrentOrganizationId();
    expect(store.size).toBe(0);
    // With no storage the write of 7 is lost, and since no organization is shown either, there is
    // nothing to fall back on.
    setDevice(null);
    setCurrentOrganizationId(7);
    clearCurrentOrganizationId();
    expect(getCurrentOrganizationId()).toBeUndefined();
  });

  it('is the one that the page shows, also where the device keeps nothing', () => {
    setDevice(null);
    setShownOrganization({ id: 7 });
    expect(getCurrentOrganizationId()).toBe(7);
    // An object without an id is an answer in itself, "none", and storage is not asked. Only null
    // falls back to what is stored.
    setShownOrganization({ id: undefined });
    expect(getCurrentOrganizationId()).toBeUndefined();
    setShownOrganization(null);
  });

  // Deleting `org` removes every repeat of it, and the question mark goes when no parameter is
  // left. An address without `org` must cause no history call at all, which `undefined` stands
  // for.
  it.each([
    ['/app/work?org=12&tab=files#top', '/app/work?tab=files#top'],
    ['/app?org=12&org=13', '/app'],
    ['/app?tab=files', undefined],
  ])('leaves the address %s', (address, left) => {
    const replaceState = vi.fn();
    const location = new URL(address, 'https://x.co');
    vi.stubGlobal(
      'window',
      Object.assign(new EventTarget(), { location, history: { state: { idx: 3 }, replaceState } }),
    );
    stripOrganizationFromUrl();
    // The state `{ idx: 3 }` has to come back unchanged, so that replacing the address doesn't
    // wipe what the history entry holds.
    expect(replaceState.mock.calls).toEqual(left ? [[{ idx: 3 }, '', left]] : []);
  });
});

describe('the organization profile', () => {
  const getToken = async () => 't';
  // Answers are handed out in the order of the requests, whatever their address, so each test must
  // list them in that order. The returned function reads the calls when it is run, so run it after
  // the action.
  const server = (...answers: Response[]) => {
    setDevice();
    const fetch = vi.fn<(address: string, ask: RequestInit) => Promise<Response>>();
    for (const answer of answers) fetch.mockResolvedValueOnce(answer);
    vi.stubGlobal('fetch', fetch);
    return () => fetch.mock.calls.map(([address, { method }]) => `${method} ${address}`);
  };

  it('comes from the record', async () => {
    server(
      Response.json({
        name: 'Lark',
        address: '1 Elm St, Austin',
        address_line1: '',
        logo_url: null,
        phone: null,
        id: 4,
      }),
    );
    // The record has no city, state or country to repeat, so the old one-line address is taken
    // whole as the street. Fields that are undefined don't matter to `toEqual`.
    expect(await getOrganization(getToken)).toEqual({ name: 'Lark', addressLine1: '1 Elm St, Austin', logoUrl: '' });
  });

  it('goes back as a record', () => {
    const address = { addressLine1: '1 Elm St', city: 'Austin', state: 'TX', postalCode: '78701', country: 'US' };
    const none = {
      phone: '',
      email: '',
      address_line1: '',
      address_line2: '',
      city: '',
      state: '',
      postal_code: '',
      country: '',
    };
    expect(toApiPatch({ name: 'Lark', logoUrl: '/l.png', onboardingCompleted: true, ...address })).toEqual({
      ...none,
      name: 'Lark',
      address: '1 Elm St, Austin TX 78701, US',
      logo_url: '/l.png',
      address_line1: '1 Elm St',
      city: 'Austin',
      state: 'TX',
      postal_code: '78701',
      country: 'US',
      onboarding_completed: true,
    });
    // Going through JSON shows the body as it is sent: an undefined name drops out, while empty
    // texts and null stay and so can clear a field.
    expect(JSON.parse(JSON.stringify(toApiPatch({ logoUrl: '' })))).toEqual({
      ...none,
      address: '',
      logo_url: null,
      onboarding_completed: false,
    });
  });

  it.each([
    [
      { address_line1: 'Storgata 1', city: 'Oslo', postal_code: '0155' },
      {
        addressLine1: 'Storgata 1',
        addressLine2: undefined,
        city: 'Oslo',
        state: undefined,
        postalCode: '0155',
        country: undefined,
      },
    ],
    [{ country: 'US', state: null }, { country: 'US' }],
  ])('takes a whole address from a website, or adds to its own: %j', async (told, found) => {
    // The first answer is for the extraction, the second for the read of the stored profile that
    // follows it.
    server(Response.json(told), Response.json({ address_line2: 'Suite 5', state: 'ME' }));
    // Only the strict comparison tells a key holding undefined from a missing key. With a street,
    // `state: undefined` must be there to replace the stored "ME". Without one, the null state
    // must be left out, so that "ME" survives.
    expect((await extractOrganization('lark.example', getToken)).found).toStrictEqual(found);
  });

  it('is read anew once the logo is gone', async () => {
    let asked = server(new Response(null, { status: 204 }), Response.json({ name: 'Lark' }));
    expect(await removeOrganizationLogo(getToken)).toEqual({ name: 'Lark', logoUrl: '' });
    expect(asked()).toEqual(['DELETE /organization/logo', 'GET /organization']);
    // A refusal is a clear answer, so neither a check nor a new read may follow it.
    asked = server(Response.json({}, { status: 403 }));
    await expect(removeOrganizationLogo(getToken)).rejects.toMatchObject({ status: 403 });
    expect(asked()).toHaveLength(1);
  });

  it('is known to be deleted when only the answer was lost, although the server then shows the next one', async () => {
    const asked = server(Response.json({}, { status: 504 }), Response.json({ organizations: [{ id: 9 }] }));
    // Without an id, `isThere` returns true and never asks for the list. With 7, it finds only 9
    // in the list and so knows that the deletion went through.
    setShownOrganization({ id: 7 });
    await deleteOrganization(getToken);
    expect(asked()).toEqual(['DELETE /organization', 'GET /me']);
    setShownOrganization(null);
  });
});
