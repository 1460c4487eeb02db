/*
 * Runs measure on a tiny build that it writes to a temporary folder: a graph, one HTML page and
 * four chunks. Each case changes a few fields of a page that passes, and compares the whole list
 * of faults.
 */
import { randomBytes } from 'node:crypto';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { afterAll, expect, it } from 'vitest';
import { GRAPH_FILE, type Graph } from './graph.ts';
import { measure, type Page } from './measure.ts';

/**
 * The page preloads page.js and awaits body.js, which brings shared.js along. Nothing leads to
 * dialog.js, so its source must not count as loaded.
 */
const graph: Graph = {
  chunks: {
    'page.js': { imports: [], sources: ['src/page.ts'] },
    'body.js': { imports: ['shared.js'], sources: ['src/body.ts'] },
    'shared.js': { imports: [], sources: ['src/editor.ts', 'heavy'] },
    'dialog.js': { imports: ['shared.js'], sources: ['src/dialog.ts'] },
  },
  imports: { 'src/dialog.ts': ['src/editor.ts'], 'src/body.ts': ['src/editor.ts'], 'src/editor.ts': ['heavy'] },
};

const build = mkdtempSync(`${tmpdir()}/first-load-`);
mkdirSync(`${build}/client`);
writeFileSync(`${build}/${GRAPH_FILE}`, JSON.stringify(graph));
writeFileSync(`${build}/client/page.html`, '<link rel="modulepreload" href="/page.js"/>');
// Random bytes can't be compressed, so each chunk counts 1 kB.
for (const file of Object.keys(graph.chunks)) writeFileSync(`${build}/client/${file}`, randomBytes(1000));
afterAll(() => rmSync(build, { recursive: true }));

/**
 * Three chunks of about 1 kB load, which fits 3.5 kB. With the 2.5 kB of the second case, 0.5 kB
 * is too much.
 */
const page: Page = {
  routes: [],
  name: 'page',
  html: 'page.html',
  awaits: ['src/body.ts'],
  budget: 3.5,
  sources: ['src/page.ts', 'src/body.ts', 'src/editor.ts', 'heavy'],
};

it.each<[string, Partial<Page>, string[]]>([
  ['passes a page that keeps to its list and size', {}, []],
  ['counts what the page awaits, with its imports', { budget: 2.5 }, ['0.5 kB over its budget']],
  [
    'names the way by which an intruder came',
    { sources: ['src/page.ts', 'src/body.ts'] },
    [
      'not on its list: heavy, imported by src/editor.ts, imported by src/body.ts',
      'not on its list: src/editor.ts, imported by src/body.ts',
    ],
  ],
  [
    'keeps the list from holding a door open',
    { sources: [...page.sources, 'src/dialog.ts'] },
    ['listed, but not loaded: src/dialog.ts'],
  ],
])('%s', (_, changes, faults) => {
  // The order counts too: measure sorts the faults, so 'heavy' comes before 'src/editor.ts'.
  expect(measure(build, { ...page, ...changes }).faults).toEqual(faults);
});
