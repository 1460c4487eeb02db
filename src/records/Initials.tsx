import { initialsOf } from '../lib/formats/names';

const LOOKS = {
  accent: 'bg-accent-soft text-accent-ink',
  solid: 'bg-accent text-on-accent',
  plain: 'bg-press text-ink-2',
};
const SIZES = { sm: 'size-5 text-[0.5625rem]', md: 'size-7 text-[0.625rem]' };

type InitialsProps = { name: string; look?: keyof typeof LOOKS; size?: keyof typeof SIZES; ofOneWord?: 1 | 2 };

/** An avatar of initials. Screen readers skip it, so the person's name must be shown beside it. */
export const Initials = ({ name, look = 'plain', size = 'md', ofOneWord }: InitialsProps) => (
  <span
    aria-hidden="true"
    className={`inline-flex shrink-0 items-center justify-center rounded-full font-semibold ${SIZES[size]} ${LOOKS[look]}`}
  >
    {initialsOf(name, ofOneWord)}
  </span>
);
