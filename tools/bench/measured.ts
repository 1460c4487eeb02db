/** One line of the table. */
export type Measured = {
  what: string;
  measured: string;
  budget: string;
  isWithin: boolean;
  /** Printed when it is over: where to look. */
  why?: string;
};
