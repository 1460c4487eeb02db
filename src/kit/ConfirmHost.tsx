/** Answers the asks of the page. */
export function ConfirmHost() {
  return null;
}
