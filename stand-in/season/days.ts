const DAY = 86_400_000;

/** The calendar day that many days from today. */
export function day(offset: number): string {
  const date = new Date();
  date.setDate(date.getDate() + offset);
  const two = (part: number) => String(part).padStart(2, '0');
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
}

/** The time that many days from now; a fraction gives hours. */
export const moment = (offset: number) => new Date(Date.now() + offset * DAY).toISOString();

/** The time now, later than any that it gave before: a changed record must not keep its old version. */
export const now = (() => {
  let last = 0;
  return () => {
    last = Math.max(Date.now(), last + 1);
    return new Date(last).toISOString();
  };
})();
