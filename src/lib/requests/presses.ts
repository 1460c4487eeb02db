/** One press of a form's button. */
type Press = { form: object };

let underWay = 0;
/** Stands for the last presses, as long as all of them belong to one form. */
let series = { form: {} };
/** The press whose own code runs right now. After an `await`, it is no longer known. */
let current: Press | undefined;

function within<Answer>(press: Press | undefined, run: () => Answer): Answer {
  const outer = current;
  current = press;
  try {
    return run();
  } finally {
    current = outer;
  }
}

/** Runs what one press sends. Another try with the same form has the same `form`. */
export async function duringPress<Answer>(form: object, send: () => Answer | Promise<Answer>) {
  if (series.form !== form) series = { form };
  underWay++;
  try {
    return await within({ form }, send);
  } finally {
    underWay--;
  }
}

/**
 * For a press that adds several records of a kind: without this, a record whose answer was lost would hold up the ones
 * after it. Call it before the first `await` of the press, and run each write with the function that it returns.
 */
export function samePress() {
  const press = current;
  return <Answer>(write: () => Answer) => within(press, write);
}

/** Where a write comes from. `series` is undefined when nobody has pressed a form's button. */
export const originNow = () => ({ press: current, series: underWay > 0 ? series : undefined });
export type Origin = ReturnType<typeof originNow>;

/** A press of another form may be the one that writes, so a form that another one has followed counts as a new one. */
export const isSameForm = (a: Origin, b: Origin) => a.series !== undefined && a.series === b.series;
export const isSamePress = (a: Origin, b: Origin) => a.press !== undefined && a.press === b.press;
