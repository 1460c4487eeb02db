const PAUSE = 300;

/** Debounces `run`: a burst of live events causes one call, shortly after the last event. */
export function afterBurst(run: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const cancel = () => clearTimeout(timer);
  const soon = () => {
    cancel();
    timer = setTimeout(run, PAUSE);
  };
  return { soon, cancel };
}
