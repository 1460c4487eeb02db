/*
 * Takes the briefing from closed to open to refused, with real timers, and checks that the refusal
 * reaches the offer's store.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { DailyBriefing } from './DailyBriefing';
import { inboxOfferDeclined } from './inbox-offer';

it('opens when it is replayed, and remembers a refused offer', { timeout: 60_000 }, async () => {
  const brief = {
    count: 1,
    top: ['A bill'],
    watching: false,
    enabled: false,
    gmailRead: true,
    running: false,
    checked: '',
  };
  const briefing = (replay: number) => (
    <DailyBriefing
      greeting="Good morning."
      tasks={2}
      taskTitles={[]}
      brief={brief}
      replay={replay}
      onConnectInbox={() => {}}
    />
  );
  // The first `replay` value never opens the card; only a change from it does.
  const { rerender } = render(briefing(0));
  expect(screen.queryByRole('status')).toBeNull();
  rerender(briefing(1));
  // The buttons come after the card's import and up to 3550 ms of typing, hence the long timeouts.
  // The label follows from `enabled: false` with `gmailRead: true`.
  await screen.findByRole('button', { name: 'Yes, turn it on' }, { timeout: 50_000 });
  screen.getByText('2 tasks need you, and I found 1 thing in your inbox worth adding.');
  fireEvent.click(screen.getByRole('button', { name: "Don't ask again" }));
  expect(screen.queryByRole('status')).toBeNull();
  expect(inboxOfferDeclined()).toBe(true);
});
