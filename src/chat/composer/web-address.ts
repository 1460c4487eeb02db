const ANY_SCHEME = /^[a-z][a-z\d+.-]*:/i;
const WITH_HOST = /^https?:\/\/(?:[^\s/]+\.\S+|localhost(?::\d+)?(?:\/\S*)?)$/i;

/** Completes what was typed into the link form. Chat markup holds web addresses only, so anything else gives null. */
export function webAddress(typed: string): string | null {
  const text = typed.trim();
  const address = ANY_SCHEME.test(text) ? text : `https://${text}`;
  return WITH_HOST.test(address) ? address : null;
}
