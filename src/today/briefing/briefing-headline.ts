/*
 * Words the briefing: a headline on the day's tasks and inbox finds, and a status on inbox
 * watching with a flag for showing the offer. The headline rests on the counts alone. A running
 * watch is checked before the suppression, so a refused offer still leaves its status visible.
 */
import type { InboxBrief } from '../../intake/suggestions/suggestions';
import { pluralize } from '../../lib/formats/plural';

function statusOf(brief: InboxBrief | null, suppressOffer: boolean) {
  if (brief?.watching) {
    const checked = brief.checked.replace(/^./, (first) => first.toLowerCase());
    return {
      status: brief.running ? 'Reading your inbox now…' : `I'll keep an eye on your inbox · ${checked}`,
      offer: false,
    };
  }
  if (!brief || suppressOffer) return { status: null, offer: false };
  const status = brief.enabled
    ? "I can't read your email right now. Reconnect Google and I'll pick up where I left off."
    : 'Want me to watch your email for bills, payments and new clients? Nothing is added until you approve it.';
  return { status, offer: true };
}

/** The day in one sentence, and what the assistant says about watching the person's e-mail. */
export function briefingHeadline(tasks: number, brief: InboxBrief | null, suppressOffer = false) {
  // A zero count or a missing brief yields a falsy part, which the filter drops before joining.
  const parts = [
    tasks > 0 && `${pluralize(tasks, 'task needs', 'tasks need')} you`,
    brief?.count && `I found ${pluralize(brief.count, 'thing')} in your inbox worth adding`,
  ].filter(Boolean);
  return { headline: `${parts.join(', and ') || "You're all caught up"}.`, ...statusOf(brief, suppressOffer) };
}
