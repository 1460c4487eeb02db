let underWay = 0;
/** Stands for the last presses, as long as all of them belong to one form. */
let series = { form: {} };

/** Runs what one press sends. Another try with the same form has the same `form`. */
export async function duringPress<Answer>(form: object, send: () => Answer | Promise<Answer>) {
  if (series.form !== form) series = { form };
  underWay++;
  try {
    return await send();
  } finally {
    underWay--;
  }
}

/**
 * The presses that a write belongs to, or undefined while no press is under way. Of two forms that save side by side,
 * nobody can tell which one writes. So a form that another one has followed counts as a new one.
 */
export const seriesNow = () => (underWay > 0 ? series : undefined);
export type Series = ReturnType<typeof seriesNow>;
