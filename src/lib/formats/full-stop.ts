/** Ends a reason with one full stop: most of the server's reasons bring their own. */
export const withStop = (why: string) => `${why.replace(/\.$/, '')}.`;
