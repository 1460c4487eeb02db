/*
 * Shows the briefing as a chat: messages appear one by one behind typing dots, followed by the
 * buttons and a bar that runs out before the card closes itself. The count in `shown` drives this,
 * and the countdown starts only when it has reached the number of messages. Hovering stops the
 * countdown, and leaving starts it again in full. A refused inbox offer is kept in a store outside
 * the card, so it outlasts the card.
 */
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { AssistantAvatar } from '../../assistant/AssistantAvatar';
import type { InboxBrief } from '../../intake/suggestions/suggestions';
import { GhostButton, ModalCloseButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { Overlay } from '../../kit/pop-ups/Overlay';
import { BreathingDots } from '../../kit/states';
import { briefingHeadline } from './briefing-headline';
import { declineInboxOffer, inboxOfferDeclined, subscribeInboxOffer } from './inbox-offer';

export type Briefing = {
  greeting: string;
  tasks: number;
  taskTitles: string[];
  brief: InboxBrief | null;
  onConnectInbox?: () => void;
};

/**
 * Four messages take 700 + 3 × 950 = 3550 ms to appear, and only then do the ten seconds begin.
 */
const FIRST_MESSAGE_MS = 700;
const NEXT_MESSAGE_MS = 950;
const COUNTDOWN_MS = 10_000;

// The scroll waits for the card to close: the focus then returns to its opener, which may scroll too.
const scrollTo = (id: string) =>
  requestAnimationFrame(() => document.getElementById(id)?.scrollIntoView({ behavior: 'smooth' }));

/**
 * `enabled` is tested first, so `gmailRead` matters only while the feature is off: off with Gmail
 * readable gives "Yes, turn it on".
 */
function offerLabel({ enabled, gmailRead }: InboxBrief) {
  if (enabled) return 'Reconnect Google';
  return gmailRead ? 'Yes, turn it on' : 'Connect email';
}

export function BriefingCard({
  greeting,
  tasks,
  taskTitles,
  brief,
  onConnectInbox,
  onClose,
}: Briefing & { onClose: () => void }) {
  const isDeclined = useSyncExternalStore(subscribeInboxOffer, inboxOfferDeclined);
  // The offer is also suppressed without a callback, as its button would then do nothing but close
  // the card.
  const { headline, status, offer } = briefingHeadline(tasks, brief, isDeclined || !onConnectInbox);
  const found = brief?.top ?? [];
  // String keys keep the order in which they are written, so this object sets the order of the
  // bubbles, and its names serve as their React keys. The filter removes what is empty, such as
  // `lists` without titles or a `status` of null, so that no typing pause is spent on a blank
  // bubble.
  const messages = Object.entries({
    greeting,
    headline: <strong className="font-semibold">{headline}</strong>,
    lists: found.length + taskTitles.length > 0 && (
      <>
        <Titles heading="From your inbox" titles={found} />
        <Titles heading="Needs you" titles={taskTitles} />
      </>
    ),
    status,
  }).filter(([, message]) => message);

  const [shown, setShown] = useState(0);
  const [isHovered, setIsHovered] = useState(false);
  // Derived rather than stored: if the messages grow in number while the card is open, typing
  // resumes and the countdown is cancelled.
  const isTyping = shown < messages.length;
  // `DailyBriefing` passes a new `onClose` on each render. As a dependency of the countdown it
  // would restart the ten seconds each time; this way the timer calls the latest one without
  // depending on it.
  const close = useEffectEvent(onClose);
  // Each run reveals one message, and the changed `shown` starts the next run. The cleanup cancels
  // a pending step when the card closes early.
  useEffect(() => {
    if (!isTyping) return;
    const timer = setTimeout(() => setShown(shown + 1), shown === 0 ? FIRST_MESSAGE_MS : NEXT_MESSAGE_MS);
    return () => clearTimeout(timer);
  }, [isTyping, shown]);
  useEffect(() => {
    if (isTyping || isHovered) return;
    const timer = setTimeout(() => close(), COUNTDOWN_MS);
    return () => clearTimeout(timer);
  }, [isTyping, isHovered]);

  // Closes first and acts second, which the scroll buttons depend on. Without an action it merely
  // closes.
  const closing = (act?: () => void) => () => {
    onClose();
    act?.();
  };

  // The focus goes to the status region and not to a button, as there are no action buttons while
  // messages still arrive; `tabIndex={-1}` makes that possible. With `aria-atomic` off, a screen
  // reader reads just the new bubble. The bar shares `COUNTDOWN_MS` with the timer, so it is empty
  // when the card closes, and on hover it jumps back to full.
  return (
    <Overlay
      onClose={onClose}
      closeLabel="Close the briefing"
      firstFocus={(root) => root.querySelector('[role="status"]')}
      className="z-dialog flex items-center justify-center p-4"
    >
      <div
        role="status"
        aria-label="Today's briefing"
        aria-atomic="false"
        tabIndex={-1}
        onPointerEnter={() => setIsHovered(true)}
        onPointerLeave={() => setIsHovered(false)}
        className="relative flex max-h-full w-full max-w-md animate-pop flex-col overflow-clip rounded-xl border border-line bg-raised shadow-dialog outline-none"
      >
        <div className="flex items-center gap-3 border-line border-b py-3 pr-3 pl-4">
          <AssistantAvatar mood="hello" />
          <div className="flex-1">
            <h2 className="font-semibold text-base">Plov AI</h2>
            <p className="flex items-center gap-1.5 text-ink-3 text-xs">
              <span className="size-1.5 rounded-full bg-success" />
              Your daily briefing
            </p>
          </div>
          <ModalCloseButton onClose={onClose} />
        </div>
        <div className="min-h-0 space-y-2 overflow-y-auto p-4">
          {messages.slice(0, shown).map(([name, message]) => (
            <div key={name} className={`${BUBBLE} space-y-2`}>
              {message}
            </div>
          ))}
          {isTyping && <TypingDots />}
        </div>
        {!isTyping && (
          <>
            <div className="flex flex-wrap gap-2 px-4 pb-4">
              {offer && brief && <PrimaryButton onClick={closing(onConnectInbox)}>{offerLabel(brief)}</PrimaryButton>}
              {Boolean(brief?.count) && (
                <SecondaryButton onClick={closing(() => scrollTo('inbox-suggestions'))}>
                  See suggestions
                </SecondaryButton>
              )}
              {tasks > 0 && (
                <SecondaryButton onClick={closing(() => scrollTo('priority-tasks'))}>See tasks</SecondaryButton>
              )}
              <GhostButton onClick={onClose}>{offer ? 'Not now' : 'Got it'}</GhostButton>
              {offer && <GhostButton onClick={closing(declineInboxOffer)}>Don't ask again</GhostButton>}
            </div>
            <div
              style={{ transitionDuration: `${isHovered ? 0 : COUNTDOWN_MS}ms` }}
              className={`h-0.5 shrink-0 bg-accent transition-[width] ease-linear ${isHovered ? 'w-full' : 'starting:w-full w-0'}`}
            />
          </>
        )}
      </div>
    </Overlay>
  );
}

/**
 * Standing below the component is fine, since it is read only on rendering, after the module has
 * loaded.
 */
const BUBBLE = 'w-fit max-w-full animate-fade rounded-lg bg-press px-3 py-2 [overflow-wrap:anywhere]';

/**
 * An empty list draws no heading either. The keys are positions, because two titles may be the
 * same.
 */
const Titles = ({ heading, titles }: { heading: string; titles: string[] }) =>
  titles.length > 0 && (
    <div>
      <h3 className="font-medium text-ink-2 text-xs">{heading}</h3>
      <ul className="mt-1 max-h-28 list-inside list-disc overflow-y-auto">
        {titles.map((title, at) => (
          <li key={at}>{title}</li>
        ))}
      </ul>
    </div>
  );

const TypingDots = () => (
  <div role="img" aria-label="Plov is typing" className={`${BUBBLE} flex h-9 items-center gap-1`}>
    <BreathingDots />
  </div>
);
