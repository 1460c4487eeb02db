import { isolate } from '../lib/formats/names';

/** A greeting such as "Good morning, Ana." */
export function greetingText(hour: number, firstName: string): string {
  const greeting = hour < 12 ? 'Good morning' : hour < 17 ? 'Good afternoon' : 'Good evening';
  const name = firstName.trim();
  return name ? `${greeting}, ${isolate(name)}.` : `${greeting}.`;
}
