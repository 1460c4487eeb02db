/*
 * Checks that a change answered with an empty 204 still yields the employee, by way of another
 * read.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { patchEmployee } from './employee-api';

afterEach(() => vi.unstubAllGlobals());

it('reads an employee whose change was stored without an answer', async () => {
  const noor = { id: 3, first_name: 'Noor', job_title: '' };
  vi.stubGlobal('fetch', async (_: string, ask?: RequestInit) => {
    if (ask?.method !== 'PATCH') return Response.json(noor);
    // Changes the same object that the GET branch serves, so a later read answers with 'Baker'.
    Object.assign(noor, JSON.parse(String(ask.body)));
    // A 204 response must have a null body, or the constructor throws.
    return new Response(null, { status: 204 });
  });
  expect(await patchEmployee(3, { job_title: 'Baker' }, async () => 'token')).toMatchObject({
    first_name: 'Noor',
    job_title: 'Baker',
  });
});
