const QUIET_FOR = 2000;

/** Marks what belongs to the assistant: pressing it is no sign that the person is busy elsewhere. */
export const floatMark = { 'data-plov-ai-float': '' };

/** Acts once nobody has touched the page for a while; a press or a key calls it off. Gives back the way to do so too. */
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
