/** An answer of the server in which some fields may be null or missing. */
export type Sparse<Answer, Field extends keyof Answer> = Omit<Answer, Field> & {
  [Empty in Field]?: Answer[Empty] | null;
};
