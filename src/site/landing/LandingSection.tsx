/*
 * Frames a part of the landing page with a label, a heading and a lead above its content.
 */
import type { ReactNode } from 'react';

type LandingSectionProps = {
  id?: string;
  label: string;
  title: string;
  lead: string;
  isTinted?: boolean;
  children: ReactNode;
};

/**
 * Links jump to `id`; `scroll-mt-14` then leaves 3.5rem free above the section. Without an `id`
 * React omits the attribute.
 */
export const LandingSection = ({ id, label, title, lead, isTinted = false, children }: LandingSectionProps) => (
  <section id={id} className={`scroll-mt-14 border-line border-t ${isTinted ? 'bg-canvas' : ''}`}>
    <div className="mx-auto max-w-6xl px-4 py-16 sm:px-6 lg:py-24">
      <p className="font-medium text-base text-ink-3">{label}</p>
      <h2 className="mt-2 max-w-2xl text-balance font-semibold text-2xl text-ink sm:text-3xl">{title}</h2>
      <p className="mt-4 mb-10 max-w-xl text-ink-2 text-lg">{lead}</p>
      {children}
    </div>
  </section>
);
