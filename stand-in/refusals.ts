type Fetch = (request: Request) => Promise<Response>;

/** A test listens here, to name the requests that were answered with an error when it fails. */
export const refusals = { tell: (_refusal: string) => {} };

/** Wraps `fetch`, so that each answer with an error is told, such as "POST /api/works 422 …". */
export const tellingRefusals =
  (fetch: Fetch): Fetch =>
  async (request) => {
    const answer = await fetch(request);
    if (answer.status >= 400) {
      const reason = await answer.clone().text();
      refusals.tell(`${request.method} ${new URL(request.url).pathname} ${answer.status} ${reason}`);
    }
    return answer;
  };
