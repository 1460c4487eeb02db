type BadgeProps = {
  text: string;
  /** Classes for the badge's position and for its ring, which should match the background. */
  className: string;
  tone?: 'accent' | 'dark';
};

/** A count at the corner of an icon, if there is one. It is drawn, so that it is no part of its control's text. */
export const Badge = ({ text, className, tone = 'accent' }: BadgeProps) =>
  text && (
    <span
      aria-hidden="true"
      data-badge={text}
      className={`figures pointer-events-none absolute inline-flex items-center justify-center rounded-full px-1 font-semibold ring-2 before:content-[attr(data-badge)] ${tone === 'dark' ? 'bg-invert text-on-invert' : 'bg-accent text-white'} ${className}`}
    />
  );
