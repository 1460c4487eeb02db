/** One press of a form's button. Another try with the same form has the same `form`. */
export type Press = { form: object };

/** The presses whose writes are under way. A write that fails remembers them, and so tells a retry from a new form. */
export const pressesUnderWay = new Set<Press>();

/** Runs what one press sends. */
export async function duringPress<Answer>(form: object, send: () => Answer | Promise<Answer>) {
  const press = { form };
  pressesUnderWay.add(press);
  try {
    return await send();
  } finally {
    pressesUnderWay.delete(press);
  }
}
