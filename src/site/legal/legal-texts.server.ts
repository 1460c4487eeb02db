import { POSTAL_ADDRESS, SUPPORT_EMAIL } from '../../lib/build-settings';
import { LEGAL_DOCUMENTS } from '../../site-frame/legal-documents';
import type { LegalDocument } from './legal-document';

const FILES = import.meta.glob<string>('./texts/*.json', { eager: true, query: '?raw', import: 'default' });

/** The texts write {address} and {email} for the settings that the footer shows too. */
const withContacts = (_key: string, value: unknown) =>
  typeof value === 'string'
    ? value
        .replaceAll('{address}', `${POSTAL_ADDRESS.street}, ${POSTAL_ADDRESS.city}`)
        .replaceAll('{email}', SUPPORT_EMAIL)
    : value;

/** The legal documents with their texts, in the footer's order. Only loaders may import them. */
export const LEGAL_TEXTS: readonly LegalDocument[] = LEGAL_DOCUMENTS.map((entry) => ({
  ...entry,
  ...JSON.parse(FILES[`./texts/${entry.slug}.json`] ?? '', withContacts),
}));
