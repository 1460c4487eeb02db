import { hash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { relative } from 'node:path';
import type { Plugin } from 'vite';

export const ICON_COPY = /\/src\/kit\/icons\.tsx\?for=/;

/**
 * The bundler puts a file into one chunk, so every page would load every icon that any screen uses. This plugin gives
 * each importer a copy of the icons' file, of which only the icons that it names remain. A file for each icon would
 * do the same, but would end as dozens of tiny chunks.
 */
export const copyIconsPerImporter = (): Plugin => ({
  name: 'icon-copies',
  apply: 'build',
  enforce: 'pre',
  applyToEnvironment: ({ name }) => name === 'client',
  resolveId: {
    filter: { id: /^\..*\/icons$/ },
    async handler(source, importer = '') {
      const file = await this.resolve(source, importer);
      const copy = `${file?.id}?for=${hash('sha1', relative('.', importer))}`;
      return ICON_COPY.test(copy) ? copy : file;
    },
  },
  load: {
    filter: { id: ICON_COPY },
    handler: (id) => readFile(id.replace(/\?.*/, ''), 'utf8'),
  },
});
