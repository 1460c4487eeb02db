const PAUSE = 300;

/** What follows from news, once for a whole burst: when none has come for a moment. */
export function afterBurst(run: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const cancel = () => clearTimeout(timer);
  const soon = () => {
    cancel();
    timer = setTimeout(run, PAUSE);
  };
  return { soon, cancel };
}
