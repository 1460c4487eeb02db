import { globSync } from 'node:fs';
import { readFile, rm, writeFile } from 'node:fs/promises';

/**
 * Chunks import each other by names that stay the same from build to build, so that a change renews only its own chunk.
 * The import map leads from those names to the files. A browser must have read it before it meets the first script.
 */
export async function putImportMapIntoPages(folder: string) {
  const file = `${folder}/importmap.json`;
  const script = `<script type="importmap">${JSON.stringify(JSON.parse(await readFile(file, 'utf8')))}</script>`;
  for (const page of globSync('**/*.html', { cwd: folder })) {
    const html = await readFile(`${folder}/${page}`, 'utf8');
    await writeFile(
      `${folder}/${page}`,
      html.replace('<link', (link) => script + link),
    );
  }
  await rm(file);
}
