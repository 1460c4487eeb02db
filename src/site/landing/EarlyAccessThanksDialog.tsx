import { useEffect, useEffectEvent } from 'react';
import { PrimaryButton } from '../../kit/Button';
import { CheckIcon } from '../../kit/icons';
import { Greeting } from './Greeting';

const TITLE = 'Your early access request was received';
const STAYS_MS = 10_000;

export function EarlyAccessThanksDialog({ onClose }: { onClose: () => void }) {
  const close = useEffectEvent(onClose);
  useEffect(() => {
    const timer = setTimeout(() => close(), STAYS_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <Greeting label={TITLE} onClose={onClose}>
      <div className="flex flex-col items-center p-8 text-center">
        <span className="grid size-12 place-items-center rounded-full bg-success-soft text-success">
          <CheckIcon size={24} />
        </span>
        <h2 className="mt-4 text-balance font-semibold text-xl">{TITLE}</h2>
        <p className="mt-2 text-base text-ink-2">
          Thank you for signing up. Our team will get back to you within 1–2 business days.
        </p>
        <PrimaryButton size="lg" className="mt-6" onClick={onClose}>
          Continue
        </PrimaryButton>
      </div>
    </Greeting>
  );
}
