import { globSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';

/** The routes that people reach from another page while they wait to start work. */
const PRELOADED = ['root', 'pages/session', 'pages/login', 'pages/app'];

/**
 * Every page loads the list of all routes, and each route names its chunks so that a link can fetch them together. Only
 * the routes above keep those names. The others have them in their own pages, and cost a link one more round trip.
 */
export async function shortenRouteList(folder: string) {
  const [file] = globSync(`${folder}/assets/manifest-*.js`);
  if (!file) throw new Error('The build holds no list of routes');
  const script = await readFile(file, 'utf8');
  const json = script.slice(script.indexOf('{'), script.lastIndexOf('}') + 1);
  const list: { routes: Record<string, { imports: string[] }> } = JSON.parse(json);
  for (const [id, route] of Object.entries(list.routes)) if (!PRELOADED.includes(id)) route.imports = [];
  await writeFile(
    file,
    script.replace(json, () => JSON.stringify(list)),
  );
}
