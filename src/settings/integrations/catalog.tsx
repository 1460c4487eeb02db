/*
 * Holds the fixed name, category, description and drawn mark of the catalogued services. The live
 * cards and the plain ones spread the same entries, so a service looks alike before and after its
 * status has loaded.
 */
import type { ReactNode } from 'react';
import type { Integration } from './IntegrationCard';

/**
 * Shapes are drawn in a 24 by 24 box with no fill unless they set their own. The drawing is hidden
 * from screen readers because the card prints the name beside it.
 */
const mark = (drawing: ReactNode) => (
  <svg width={24} height={24} viewBox="0 0 24 24" fill="none" aria-hidden="true">
    {drawing}
  </svg>
);

/**
 * Using satisfies checks each entry yet keeps the exact keys for lookups. The settings page counts
 * these keys for its total, so a new entry raises that number.
 */
export const INTEGRATION_CATALOG = {
  google: {
    name: 'Google',
    category: 'Email & Files',
    description:
      'Send invoices and follow-ups from Gmail, and attach quotes, artwork, and contracts from Google Drive.',
    mark: mark(
      <g strokeWidth={3.6}>
        <path stroke="#ea4335" d="M17.4 6.1A8 8 0 0 0 4.9 8.4" />
        <path stroke="#fbbc05" d="M4.9 8.4a8 8 0 0 0 0 7.2" />
        <path stroke="#34a853" d="M4.9 15.6a8 8 0 0 0 12.4 2.4" />
        <path stroke="#4285f4" d="M17.3 18a8 8 0 0 0 2.7-5.8h-8" />
      </g>,
    ),
  },
  outlook: {
    name: 'Microsoft Outlook',
    category: 'Email',
    description: 'Sync mail and calendar for follow-ups and meetings.',
    mark: mark(
      <>
        <rect x={8} y={4} width={15} height={16} rx={2} fill="#50b4f0" />
        <path d="m9 9 6.5 4.5L23 9" stroke="#fff" strokeWidth={1.2} />
        <rect x={1} y={6} width={12} height={12} rx={2} fill="#0f6cbd" />
        <circle cx={7} cy={12} r={2.7} stroke="#fff" strokeWidth={1.6} />
      </>,
    ),
  },
  quickbooks: {
    name: 'QuickBooks',
    category: 'Accounting',
    description: 'Customers can pay an issued invoice on a QuickBooks page, as well as with Stripe.',
    mark: mark(
      <>
        <circle cx={12} cy={12} r={11} fill="#2ca01c" />
        <path d="M10.5 19V9H8a3 3 0 0 0 0 6h1M13.5 5v10H16a3 3 0 0 0 0-6h-1" stroke="#fff" strokeWidth={1.5} />
      </>,
    ),
  },
} satisfies Record<string, Integration>;
