type BadgeProps = {
  text: string;
  /** Where on its control it sits, and on what: the ring is cut out of that. */
  className: string;
  tone?: 'accent' | 'dark';
};

/** A number at the corner of an icon; nothing for nothing. */
export const Badge = ({ text, className, tone = 'accent' }: BadgeProps) =>
  text && (
    <span
      aria-hidden="true"
      className={`figures pointer-events-none absolute inline-flex items-center justify-center rounded-full px-1 font-semibold ring-2 ${tone === 'dark' ? 'bg-invert text-on-invert' : 'bg-accent text-white'} ${className}`}
    >
      {text}
    </span>
  );
