import { readFileSync } from 'node:fs';
import { brotliCompressSync } from 'node:zlib';
import { GRAPH_FILE, type Graph } from './graph.ts';

export type Page = {
  name: string;
  /** The pre-built document, within the hosted folder. */
  html: string;
  /** The page's route module, after those of its layouts. */
  routes: string[];
  /** The source files that the page loads late, but before its first useful view. */
  awaits?: string[];
  /** The page's budget in kB of script, after Brotli. A new one leaves 5 % of room. */
  budget: number;
  /** Every source file and package that the page may load before its first useful view. */
  sources: string[];
};

/** Walks a graph from the starting nodes. Maps each node that it reaches to the node that first led there. */
function reach(starts: string[], next: (from: string) => string[] | undefined) {
  const reached = new Map<string, string | undefined>(starts.map((start) => [start, undefined]));
  for (const from of reached.keys()) {
    for (const to of next(from) ?? []) if (!reached.has(to)) reached.set(to, from);
  }
  return reached;
}

/** Reads from a build what the page loads before its first useful view, and checks it against list and budget. */
export function measure(build: string, page: Page): { size: number; faults: string[] } {
  const graph: Graph = JSON.parse(readFileSync(`${build}/${GRAPH_FILE}`, 'utf8'));
  const html = readFileSync(`${build}/client/${page.html}`, 'utf8');
  const preloaded = [...html.matchAll(/<link rel="modulepreload" href="\/([^"]+)"/g)].map(([, file = '']) => file);
  if (preloaded.length === 0) throw new Error(`${page.html} names no script`);
  const awaited = (page.awaits ?? []).map((source) => {
    const chunk = Object.entries(graph.chunks).find(([, { sources }]) => sources.includes(source));
    if (!chunk) throw new Error(`${page.name} awaits ${source}, which is not in the build`);
    return chunk[0];
  });
  const files = [...reach([...preloaded, ...awaited], (file) => graph.chunks[file]?.imports).keys()];

  const sizes = files.map((file) => brotliCompressSync(readFileSync(`${build}/client/${file}`)).length / 1000);
  const size = sizes.reduce((sum, one) => sum + one, 0);

  const loaded = new Set(files.flatMap((file) => graph.chunks[file]?.sources ?? []));
  const listed = page.sources.filter((source) => loaded.has(source));
  const importers = reach(listed, (source) => graph.imports[source]);
  const wayTo = (source: string): string => {
    const importer = importers.get(source);
    return importer ? `${source}, imported by ${wayTo(importer)}` : source;
  };
  const faults = [
    ...[...loaded].filter((source) => !listed.includes(source)).map((source) => `not on its list: ${wayTo(source)}`),
    ...page.sources.filter((source) => !loaded.has(source)).map((source) => `listed, but not loaded: ${source}`),
  ].sort();
  if (size > page.budget) faults.push(`${(size - page.budget).toFixed(1)} kB over its budget`);
  return { size, faults };
}
