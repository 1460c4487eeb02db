const QUIET_FOR = 2000;

/** Props that mark the assistant's own elements, so that pressing them doesn't cancel `whenIdle`. */
export const floatMark = { 'data-plov-ai-float': '' };

/** Calls `act` after a quiet period, unless a press or key comes first. Returns a function that cancels the wait. */
export function whenIdle(act: () => void): () => void {
  const onActivity = ({ target }: Event) => {
    if (!(target instanceof Element && target.closest('[data-plov-ai-float]'))) stop();
  };
  const timer = setTimeout(() => {
    stop();
    act();
  }, QUIET_FOR);
  const how = { capture: true, passive: true };
  const stop = () => {
    clearTimeout(timer);
    window.removeEventListener('pointerdown', onActivity, how);
    window.removeEventListener('keydown', onActivity, how);
  };
  window.addEventListener('pointerdown', onActivity, how);
  window.addEventListener('keydown', onActivity, how);
  return stop;
}
