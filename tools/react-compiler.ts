import { hash, randomUUID } from 'node:crypto';
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { relative } from 'node:path';
import babel from '@rolldown/plugin-babel';
import { reactCompilerPreset } from '@vitejs/plugin-react';
import { ICON_COPY } from './icon-copies.ts';

const FOLDER = 'node_modules/.cache/react-compiler';

/** By default the compiler skips a component that it can't compile, and says nothing. One marked 'use no memo' may be skipped. */
const OPTIONS = { panicThreshold: 'all_errors' } as const;

/** The React compiler takes most of a build's time, so what it makes of each file is kept for the next build. */
export async function cachedReactCompiler() {
  const plugin = await babel({ presets: [reactCompilerPreset(OPTIONS)] });
  const { transform } = plugin;
  if (typeof transform !== 'object') throw new Error('The Babel plugin has no transform hook to cache.');
  const compile = transform.handler;
  const versions = hash('sha1', await readFile('package-lock.json'));
  await mkdir(FOLDER, { recursive: true });

  transform.handler = async function (code, id, options) {
    // Icons gain nothing from the compiler, and their file comes by once for each importer.
    if (ICON_COPY.test(id)) return null;
    const file = `${FOLDER}/${hash('sha1', [versions, JSON.stringify(OPTIONS), process.env.NODE_ENV, relative('.', id), code].join('\n'))}`;
    const known = await readFile(file, 'utf8').catch(() => null);
    if (known) return JSON.parse(known);
    const compiled = await compile.call(this, code, id, options);
    // Builds run side by side: none may read a file that another has only half written.
    const draft = `${file}.${randomUUID()}`;
    await writeFile(draft, JSON.stringify(compiled ?? null));
    await rename(draft, file);
    return compiled;
  };
  return plugin;
}
