type BadgeProps = {
  text: string;
  /** Classes for the badge's position and for its ring, which should match the background. */
  className: string;
  tone?: 'accent' | 'dark';
};

/** A count at the corner of an icon. Renders nothing when `text` is empty. */
export const Badge = ({ text, className, tone = 'accent' }: BadgeProps) =>
  text && (
    <span
      aria-hidden="true"
      className={`figures pointer-events-none absolute inline-flex items-center justify-center rounded-full px-1 font-semibold ring-2 ${tone === 'dark' ? 'bg-invert text-on-invert' : 'bg-accent text-white'} ${className}`}
    >
      {text}
    </span>
  );
