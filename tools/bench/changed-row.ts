import type { BrowserContext } from '@playwright/test';
import { pageWithCompanies } from './companies.ts';
import type { Measured } from './measured.ts';
import { settled } from './settled.ts';

/** As far as it is needed here: React's record of one component or element. */
type Fiber = {
  type: unknown;
  flags: number;
  child: Fiber | null;
  sibling: Fiber | null;
  alternate: Fiber | null;
  stateNode: unknown;
};

/** One of a thousand vendors is ticked as a contractor; the server's fresh lists follow. */
export async function changedRow(context: BrowserContext): Promise<Measured[]> {
  const { page, companies } = await pageWithCompanies(context, 1000);
  await page.addInitScript(watchRows);
  await page.route(/\/api\/companies\/\d+$/, async (route) => {
    const id = Number(route.request().url().split('/').at(-1));
    const company = companies.find((one) => one.id === id);
    if (company) Object.assign(company, route.request().postDataJSON());
    await route.fulfill({ json: company });
  });
  await page.goto('/app/companies/?ctype=vendors', { waitUntil: 'networkidle' });
  await settled(page);
  await page.evaluate('drawnRows.clear()');
  const fresh = page.waitForResponse('**/api/companies');
  await page.getByRole('checkbox', { name: 'Contractor: Company 3' }).first().check();
  await fresh;
  await settled(page);
  const drawn = Number(await page.evaluate('drawnRows.size'));
  await page.close();
  return [
    {
      what: 'one changed row among 1,000: rows whose component React runs again',
      measured: `${drawn} ${drawn === 1 ? 'row' : 'rows'}`,
      budget: '1 row',
      isWithin: drawn === 1,
    },
  ];
}

/** Runs in the page. Collects the table rows whose component React has called, also where nothing came of it. */
function watchRows() {
  const PERFORMED_WORK = 1;
  const ROW = 'tbody > tr:not([aria-hidden])';
  const drawnRows = new Set<Element>();
  function visit(fiber: Fiber | null, isDrawn: boolean) {
    for (let one = fiber; one; one = one.sibling) {
      const isComponent = typeof one.type !== 'string' && one.type !== null;
      const isNow = isComponent ? (one.flags & PERFORMED_WORK) !== 0 : isDrawn;
      if (isNow && one.stateNode instanceof Element && one.stateNode.matches(ROW)) drawnRows.add(one.stateNode);
      // The same child: React has passed over all below.
      if (one.child !== one.alternate?.child) visit(one.child, isNow);
    }
  }
  const hook = {
    supportsFiber: true,
    inject: () => 1,
    onCommitFiberRoot: (_: number, root: { current: Fiber }) => visit(root.current, false),
    onCommitFiberUnmount() {},
    onPostCommitFiberRoot() {},
  };
  Object.assign(window, { drawnRows, __REACT_DEVTOOLS_GLOBAL_HOOK__: hook });
}
