import { globSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';

const PRELOAD = /<link rel="modulepreload"[^>]*>/g;
const ENTRY = /<script type="module"[^>]*>.*?<\/script>/s;

/** Starts the page's scripts after its first paint and `load`. A background tab never paints, so a timer starts them too. */
const START_LATER = `{
const later = document.getElementById('later');
const start = () => later.isConnected && later.replaceWith(document.importNode(later.content, true));
const painted = new Promise((done) => new PerformanceObserver(done).observe({ type: 'paint', buffered: true }));
addEventListener('load', () => painted.then(start));
addEventListener('DOMContentLoaded', () => setTimeout(start, 3000));
}`;

/**
 * A content page holds its whole text, so nothing should compete with its first paint. This preloads the font and parks
 * the page's scripts in a template until the page is drawn.
 */
export async function drawBeforeScripts(folder: string, paths: string[]) {
  const [font] = globSync('hanken-grotesk-latin-wght-normal-*.woff2', { cwd: `${folder}/assets` });
  if (!font) throw new Error('The build holds no Latin font to preload');
  const preloadFont = `<link rel="preload" href="/assets/${font}" as="font" type="font/woff2" crossorigin>`;
  for (const path of paths) {
    const file = `${folder}${path}index.html`;
    const html = await readFile(file, 'utf8');
    const entry = ENTRY.exec(html)?.[0];
    if (!entry) throw new Error(`${file} has no module script`);
    const later = `<template id="later">${html.match(PRELOAD)?.join('') ?? ''}${entry}</template>`;
    const page = html
      .replace(PRELOAD, '')
      // Hydration expects a module script in this place.
      .replace(ENTRY, '<script type="module" async=""></script>')
      .replace('</head>', (end) => `${preloadFont}${later}<script>${START_LATER}</script>${end}`);
    await writeFile(file, page);
  }
}
