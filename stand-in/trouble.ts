/**
 * A fault to inject into a response. The server handles the request at once, but with `after` the response arrives
 * late, and with `lost` it never does.
 */
export type Trouble =
  { status: 401 | 403 | 409 | 422 | 500; code?: string; detail?: string } | { after: Promise<unknown> } | 'lost';

type Fetch = (request: Request) => Promise<Response>;

/** Produces a response with the given fault injected. */
async function troubled(trouble: Trouble, answer: () => Promise<Response>): Promise<Response> {
  if (trouble === 'lost') {
    await answer();
    throw new TypeError('Failed to fetch');
  }
  if ('after' in trouble) {
    const response = await answer();
    await trouble.after;
    return response;
  }
  const { status, code, detail = `Trouble: ${status}` } = trouble;
  return Response.json({ detail, code }, { status });
}

/**
 * Wraps `fetch`, so that a test can inject a fault into the next request to a path. With a method before the path,
 * as in "POST /api/companies", requests with other methods pass, such as the read that precedes a creation.
 */
export function trouble(fetch: Fetch) {
  const waiting = new Map<string, Trouble>();
  return {
    next: (path: string, trouble: Trouble) => void waiting.set(path, trouble),
    fetch(request: Request): Promise<Response> {
      const { pathname } = new URL(request.url);
      const withMethod = `${request.method} ${pathname}`;
      const key = waiting.has(withMethod) ? withMethod : pathname;
      const trouble = waiting.get(key);
      waiting.delete(key);
      return trouble ? troubled(trouble, () => fetch(request)) : fetch(request);
    },
  };
}
