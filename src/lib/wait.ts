export const wait = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

/** Settles as `work` does, or resolves to `fallback` if `work` takes longer than `milliseconds`. */
export function withinTime<T>(milliseconds: number, work: Promise<T>, fallback: T): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<T>((resolve) => {
    timer = setTimeout(() => resolve(fallback), milliseconds);
  });
  return Promise.race([work, late]).finally(() => clearTimeout(timer));
}
