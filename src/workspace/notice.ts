import { NOTICE_MS, type NoticeTone } from '../kit/pop-ups/Notice';
import { registerTell } from '../kit/pop-ups/tell';
import type { Workspace } from './state';

const timers = new WeakMap<Workspace, ReturnType<typeof setTimeout>>();

/** Shows a notice. It replaces the previous one and restarts the timer. */
export function showNotice(w: Workspace, message: string, tone: NoticeTone = 'info') {
  clearTimeout(timers.get(w));
  w.setState(({ notice }) => ({ notice: { id: (notice?.id ?? 0) + 1, message, tone } }));
  timers.set(
    w,
    setTimeout(() => closeNotice(w), NOTICE_MS[tone]),
  );
}

/** Shows what was refused after its screen was left, unless the action itself has just told the reason. */
export function showLateRefusals(w: Workspace) {
  registerTell((message, why) => {
    if (!w.getState().notice?.message.includes(why)) showNotice(w, message, 'error');
  });
  return () => registerTell(null);
}

export function closeNotice(w: Workspace) {
  clearTimeout(timers.get(w));
  w.setState({ notice: null });
}
