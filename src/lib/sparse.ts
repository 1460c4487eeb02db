/** An answer of the server in which some fields may be null or missing. */
export type Sparse<Answer, Field extends keyof Answer> = Omit<Answer, Field> & {
  [Empty in Field]?: Answer[Empty] | null;
};

/** Gives an answer with `defaults` in place of the fields that are null or missing. */
export function withDefaults<Answer extends object, Field extends keyof Answer>(
  answer: Answer,
  defaults: { [Empty in Field]-?: NonNullable<Answer[Empty]> },
) {
  const fields = Object.keys(defaults) as Field[];
  const filled = Object.fromEntries(fields.map((field) => [field, answer[field] ?? defaults[field]]));
  return { ...answer, ...filled } as Omit<Answer, Field> & typeof defaults;
}
