import { fullDayLabel } from '../../state/day-labels';

export const formatChangelogDay = fullDayLabel;

/** The typed lines without their bullet marks, and without the empty ones. */
export const cleanLines = (text: string) =>
  text
    .split('\n')
    .map((line) => line.trim().replace(/^[-•*]\s*/, ''))
    .filter(Boolean);
