import { writeFile } from 'node:fs/promises';
import { join, relative } from 'node:path';
import type { Plugin } from 'vite';

/** What a build is made of. A source is a file of this project, by its path, or a package, by its name. */
export type Graph = {
  /** The chunks, by the path of their built file. `imports` leaves out what is loaded late. */
  chunks: Record<string, { imports: string[]; sources: string[] }>;
  /** What each source imports, without what it loads late. */
  imports: Record<string, string[]>;
};

/** The graph's file lies outside the hosted folder, so that no visitor can load it. */
export const GRAPH_FILE = 'graph.json';

/** Names the source of a module. Style sheets and the bundler's own helpers have none. */
function sourceOf(id: string): string[] {
  if (/\.css(\?|$)/.test(id)) return [];
  const path = relative('.', id.replace(/\?.*/, '')).replaceAll('\\', '/');
  const name = /.*node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(path)?.[1];
  if (name) return [name];
  return /^(src|hosting)\//.test(path) ? [path] : [];
}

/** A build plugin that writes the graph of the browser's script to a file. */
export const recordGraph = (): Plugin => ({
  name: 'record-graph',
  apply: 'build',
  applyToEnvironment: ({ name }) => name === 'client',
  async writeBundle({ dir = '' }, bundle) {
    const graph: Graph = { chunks: {}, imports: {} };
    for (const file of Object.values(bundle)) {
      if (file.type !== 'chunk') continue;
      const sources = new Set(file.moduleIds.flatMap(sourceOf));
      graph.chunks[file.fileName] = { imports: file.imports, sources: [...sources] };
    }
    for (const id of this.getModuleIds()) {
      const imported = this.getModuleInfo(id)?.importedIds.flatMap(sourceOf) ?? [];
      for (const source of sourceOf(id)) {
        graph.imports[source] = [...new Set([...(graph.imports[source] ?? []), ...imported])];
      }
    }
    await writeFile(join(dir, '..', GRAPH_FILE), JSON.stringify(graph));
  },
});
