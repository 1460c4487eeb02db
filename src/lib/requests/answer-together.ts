/** How long an answer waits for the others, in milliseconds. A person does not notice so short a wait. */
const PATIENCE = 60;

type Group = { underWay: number; over: Promise<void>; end: () => void; timer?: ReturnType<typeof setTimeout> };

let open: Group | undefined;

function newGroup() {
  const group = { underWay: 0 } as Group;
  group.over = new Promise((resolve) => {
    group.end = () => {
      clearTimeout(group.timer);
      if (open === group) open = undefined;
      resolve();
    };
  });
  return group;
}

/**
 * Lets reads that are under way at the same time answer at the same time, so that a page is drawn once for all of
 * them and its boxes don't push each other down one by one. A slow read holds the others up only for a moment.
 */
export function answerTogether<T>(read: Promise<T>): Promise<T> {
  open ??= newGroup();
  const group = open;
  group.underWay++;
  return read.finally(() => {
    if (--group.underWay === 0) group.end();
    else group.timer ??= setTimeout(group.end, PATIENCE);
    return group.over;
  });
}
