import type { BrowserContext } from '@playwright/test';

/** The built site, with one browser in which somebody is signed in and one in which nobody is. */
export type Site = { folder: string; member: BrowserContext; visitor: BrowserContext };

/** One line of the printed table. */
export type Figure = {
  what: string;
  measured: string;
  budget: string;
  isWithin: boolean;
  /** A hint at the cause, printed when the figure is over its budget. */
  why?: string;
};

export type Measure = {
  name: string;
  /** Whether the figures are ratios of processor time, which vary a little from run to run. */
  isTimed?: boolean;
  /** The bench closes the pages that `run` has opened. */
  run: (site: Site) => Promise<Figure[]>;
};

/** A figure that may reach its budget but not exceed it. A value that is not a number counts as over. */
export function atMost(what: string, value: number, budget: number, unit: string, why?: string): Figure {
  const measured = `${Number(value.toFixed(value < 10 ? 2 : 1))} ${unit}`;
  return { what, measured, budget: `${budget} ${unit}`, isWithin: value <= budget, why };
}
