import { Suspense, useState } from 'react';
import { late } from '../../kit/late';
import type { Briefing } from './BriefingCard';

const BriefingCard = late(async () => (await import('./BriefingCard')).BriefingCard);

/** The assistant's summary of the day. It opens, from its first message, each time `replay` changes. */
export function DailyBriefing({ replay = 0, ...briefing }: Briefing & { replay?: number }) {
  const [seen, setSeen] = useState({ replay, isOpen: false });
  if (replay !== seen.replay) setSeen({ replay, isOpen: true });
  return (
    seen.isOpen && (
      <Suspense>
        <BriefingCard key={replay} {...briefing} onClose={() => setSeen({ replay, isOpen: false })} />
      </Suspense>
    )
  );
}
