import type { GoogleService } from '../../src/connections/google-api.ts';
import type { QuickBooksPreferences } from '../../src/connections/quickbooks-api.ts';
import { kept } from './kept.ts';
import type { Organization, Person } from './people.ts';

type Connections = {
  /** Google is each person's own connection: the permissions that they have granted. */
  google: (person: Person) => Set<GoogleService>;
  quickBooks: { connected: boolean; preferences: QuickBooksPreferences };
  slack: { connected: boolean; auto_create_channels: boolean };
};

/** An organization's outside services. The demo business starts with all connected, a new one with none. */
export const connectionsOf = kept(
  ({ established = false }: Organization): Connections => ({
    google: kept((_: Person) => new Set<GoogleService>(established ? ['gmail', 'drive', 'gmail_read'] : [])),
    quickBooks: {
      connected: established,
      preferences: established ? { invoices: true, bills: true, payments: true } : {},
    },
    slack: { connected: established, auto_create_channels: true },
  }),
);
