const FIRST_PAUSE = 2_000;
const LONGEST_PAUSE = 60_000;

/** Calls `act` some time after each failure, later from one to the next. */
export function retryLater(act: () => void) {
  let pause = FIRST_PAUSE;
  let timer: ReturnType<typeof setTimeout> | undefined;
  return {
    afterFailure() {
      clearTimeout(timer);
      timer = setTimeout(act, pause);
      pause = Math.min(2 * pause, LONGEST_PAUSE);
    },
    /** Ends the retries, after a success or for good. */
    end() {
      clearTimeout(timer);
      pause = FIRST_PAUSE;
    },
  };
}

/** Runs a task one at a time, and again while it rejects. Calls during a run lead to one more run after it. */
export function oneAtATime(task: () => Promise<unknown>) {
  let isRunning = false;
  let isWanted = false;
  let isStopped = false;
  const retry = retryLater(() => void run());
  async function run() {
    isStopped = false;
    isWanted = true;
    if (isRunning) return;
    isRunning = true;
    while (isWanted) {
      isWanted = false;
      await task().then(retry.end, () => {
        if (!isStopped) retry.afterFailure();
      });
    }
    isRunning = false;
  }
  return {
    run: () => void run(),
    isRunning: () => isRunning,
    /** Ends the retries until the next call. */
    stop() {
      isStopped = true;
      retry.end();
    },
  };
}
