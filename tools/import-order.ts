// Run by npm run check: a folder of src/ imports only from those that stand before it here. Tests may import anything.
import { globSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';

/**
 * The position is the rank, and line breaks mean nothing. Moving a name changes what its folder
 * may import and who may import it.
 */
const ORDER = `
  lib kit auth state records
  site-frame assistant team files connections esign negotiation bill-link
  companies purchasing work contracts intake templates sample-ledger invoices bills expenses
  people chat documents company-screens today money
  newsletter site admin settings
  workspace pages`
  .trim()
  .split(/\s+/);

/**
 * Gives -1 for a folder that isn't listed and for a path outside the folders of src/.
 */
const rank = (path: string) => ORDER.indexOf(/^src\/([^/]+)\//.exec(path)?.[1] ?? '');

const faults: string[] = [];
for (const found of globSync('src/*/**/*.{ts,tsx}', { exclude: ['**/*.test.*'] })) {
  const file = found.replaceAll('\\', '/');
  if (rank(file) < 0) {
    faults.push(`${file}: give its folder a place in tools/import-order.ts`);
    continue;
  }
  // Sees only relative paths in single quotes, after `from`, `import` or `import(`.
  for (const [, path = ''] of readFileSync(file, 'utf8').matchAll(/\b(?:from|import)\s*\(?\s*'(\.[^']*)'/g)) {
    const target = posix.join(posix.dirname(file), path);
    if (target.startsWith('stand-in/') || rank(target) > rank(file)) {
      faults.push(`${file} must not import ${target}: move the piece down, or have it passed in`);
    }
  }
}
for (const fault of faults) console.error(fault);
process.exitCode = faults.length > 0 ? 1 : 0;
