import type { Page } from '@playwright/test';
import type { List } from './lists.ts';
import type { Figure, Measure } from './measure.ts';
import { settled } from './waiting.ts';

/** The numbers that the realtime protocol gives these two kinds of frame. */
const ATTACHED = 11;
const MESSAGE = 15;

/** The fields that the bench reads of React's record of one component or element. */
type Fiber = {
  type: unknown;
  flags: number;
  child: Fiber | null;
  sibling: Fiber | null;
  alternate: Fiber | null;
  stateNode: unknown;
};

/** Counts the rows that React draws again when one of a thousand changes and the server's fresh list follows. */
export function changedRow({ name: listName, path, row, serve, changeByHand, subject }: List): Measure {
  const name = `rows drawn again for one changed among 1,000 ${listName}`;
  return {
    name,
    async run({ member }) {
      const page = await member.newPage();
      const changeOnServer = await serve(page, 1000);
      const sendNotice = await tapLiveLine(page);
      await page.addInitScript(watchRows, row);
      await page.goto(path, { waitUntil: 'networkidle' });
      await page.locator(row).first().waitFor();

      async function count(how: string, change: () => Promise<void>): Promise<Figure> {
        await settled(page);
        await page.evaluate('drawnRows.clear()');
        await change();
        await settled(page);
        const drawn = Number(await page.evaluate('drawnRows.size'));
        // No row at all would mean that the bench no longer sees what React draws.
        return { what: `${name}: ${how}`, measured: String(drawn), budget: '1', isWithin: drawn === 1 };
      }
      return [
        await count('by hand', () => changeByHand(page)),
        await count('by a live event', async () => {
          changeOnServer('renamed');
          await sendNotice(subject);
          await page.locator(row).filter({ hasText: 'renamed' }).waitFor();
        }),
      ];
    },
  };
}

/** Intercepts the realtime connection. Returns a function that sends the page a notice about a kind of record. */
async function tapLiveLine(page: Page) {
  let deliver: ((notice: object) => void) | undefined;
  let organizationId: number | undefined;
  page.on('request', (request) => {
    organizationId ||= Number(request.headers()['x-organization-id']);
  });
  await page.routeWebSocket(/./, (line) => {
    line.connectToServer().onMessage((frame) => {
      line.send(frame);
      const { action, channel } = JSON.parse(String(frame));
      if (action !== ATTACHED) return;
      deliver = (data) =>
        line.send(JSON.stringify({ action: MESSAGE, channel, messages: [{ name: 'notification', data }] }));
    });
  });
  return async (subject: string) => {
    for (let waits = 0; !deliver; waits++) {
      if (waits > 100) throw new Error('The page never opened its live line');
      await settled(page);
    }
    deliver({
      id: 1_000_000,
      title: 'Changed',
      body: '',
      popup: false,
      subject_type: subject,
      organization_id: organizationId,
      created_at: new Date().toISOString(),
    });
  };
}

/** Runs in the page and collects the rows whose component React has called, even if their output did not change. */
export function watchRows(row: string) {
  const PERFORMED_WORK = 1;
  const drawnRows = new Set<Element>();
  function visit(fiber: Fiber | null, isDrawn: boolean) {
    for (let one = fiber; one; one = one.sibling) {
      const isComponent = typeof one.type !== 'string' && one.type !== null;
      const isNow = isComponent ? (one.flags & PERFORMED_WORK) !== 0 : isDrawn;
      if (isNow && one.stateNode instanceof Element && one.stateNode.matches(row)) drawnRows.add(one.stateNode);
      // A fiber that kept its child was passed over by React, with all below it.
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
