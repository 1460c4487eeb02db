import { relative, resolve } from 'node:path';
import type { Rolldown } from 'vite';
import { PAGES } from './pages.ts';

const EVERY_PAGE = ['src/entry.client.tsx', 'src/root.tsx'];

/** The pages themselves keep their own chunks, and so does what the sign-in page loads only when it is needed. */
const STAYS_APART = /^src\/([^/]+$|pages\/(?!page-error)|auth\/hosted-sign-in)|\?/;

/** Chunks are split by tier, so that a page that needs one file of the kit does not load workspace code with it. */
function tierOf(path: string) {
  if (/^src\/(workspace|today)\//.test(path)) return 'workspace';
  return /^src\/(lib|kit|auth|pages|site-frame)\//.test(path) ? 'kit' : 'areas';
}

function importedFrom(starts: string[], graph: Rolldown.ChunkingContext) {
  const ids = new Set(starts.map((start) => resolve(start).replaceAll('\\', '/')));
  for (const id of ids) for (const imported of graph.getModuleInfo(id)?.importedIds ?? []) ids.add(imported);
  return ids;
}

/**
 * Left alone, the bundler cuts a first load into dozens of chunks, which compress a tenth worse than a few large ones.
 * Here the files that exactly the same watched pages load share a chunk, so no page loads a file that it doesn't need.
 */
export function firstLoadChunks(): Rolldown.CodeSplittingGroup[] {
  let loads: Set<string>[] | undefined;
  const loadersOf = (id: string, graph: Rolldown.ChunkingContext) => {
    loads ??= PAGES.map(({ routes, awaits = [] }) => importedFrom([...EVERY_PAGE, ...routes, ...awaits], graph));
    return loads.flatMap((ids, page) => (ids.has(id) ? page.toString(36) : []));
  };
  const pageCounts = PAGES.map((_, index) => index + 1);
  // A group also takes what its files import, so the groups of lower tiers and of more pages must choose first.
  const groups = ['kit', 'areas', 'workspace'].flatMap((tier) =>
    pageCounts.toReversed().map((pageCount) => (id: string, graph: Rolldown.ChunkingContext) => {
      const path = relative('.', id).replaceAll('\\', '/');
      if (!path.startsWith('src/') || STAYS_APART.test(path) || tierOf(path) !== tier) return null;
      const loaders = loadersOf(id, graph);
      if (loaders.length !== pageCount) return null;
      return pageCount === PAGES.length ? `${tier}-all` : `${tier}-${loaders.join('')}`;
    }),
  );
  return [
    { name: 'framework', test: /node_modules.(react|react-dom|scheduler|react-router)[\\/]/ },
    // The workspace reads what vendors write on their page. Without a chunk of its own, this file would bring that page along.
    { name: 'payment-note', test: /bill-link.payment-note/ },
    ...groups.map((name) => ({ name })),
  ].map((group, at, all) => ({ ...group, priority: all.length - at }));
}
