/*
 * Wraps the drawn shapes of three social networks with `icon`, which makes them components that
 * take a `size`.
 */
import { icon } from '../kit/icon-frame';

export const LinkedInGlyph = icon(
  <path d="M5 10v10M5 4.75v.5M11 10v10M11 14.5a4.25 4.25 0 0 1 8.5 0V20" strokeWidth={2.75} />,
);
export const InstagramGlyph = icon(
  <>
    <rect x="3" y="3" width="18" height="18" rx="5" />
    <circle cx="12" cy="12" r="4" />
    <path d="M17.25 6.75h.01" />
  </>,
);
export const XGlyph = icon(<path d="M4 4h4.5L20 20h-4.5ZM19.25 4l-5.7 6.4M4.75 20l5.7-6.4" />);
