import { joinParts } from '../lib/formats/names';
import type { PlatformInvoice } from '../state/invoice';

/** An invoice's title: its milestone and its note, without repetition. */
export function invoiceDisplayTitle(
  { milestoneName = '', notes = '' }: Pick<PlatformInvoice, 'milestoneName' | 'notes'> = {},
  fallback = '',
): string {
  const milestone = milestoneName.trim();
  const note = notes.trim().replace(/^Scheduled from milestone:\s*(?=\S)/i, '');
  const repeats = milestone !== '' && (milestone.includes(note) || note.includes(milestone));
  const title = joinParts([milestone, repeats ? '' : note]);
  if (title) return title;
  return ['', 'Draft', 'Draft invoice'].includes(fallback) ? 'Invoice' : fallback;
}
