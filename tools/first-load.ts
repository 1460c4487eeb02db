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
  console.error(`
Look first at what is new on these pages. What the first view can do without is loaded with late(), and what it needs
joins the page's list in tools/first-load/lists. If a feature or an update of a library makes a page heavier, raise its
budget in tools/first-load/pages.ts.`);
}
