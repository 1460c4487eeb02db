// Keeps the first load of each page to its list of sources and its size. Reads a finished build; needs no browser.
import { measure } from './first-load/measure.ts';
import { PAGES } from './first-load/pages.ts';

const build = process.argv[2] ?? 'build/test/web';

for (const page of PAGES) {
  const { size, faults } = measure(build, page);
  console.log(`${page.name}: ${size.toFixed(1)} of ${page.budget} kB`);
  for (const fault of faults) console.error(`  ${fault}`);
  if (faults.length > 0) process.exitCode = 1;
}
if (process.exitCode) {
  console.error('\nLoad late what the first view can do without. The lists stand in tools/first-load/lists.');
}
