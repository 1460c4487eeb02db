/** The legal pages in their order. Every footer loads this list, so the documents' texts must not stand here. */
export const LEGAL_DOCUMENTS = [
  { slug: 'terms', footerLabel: 'Terms of Service' },
  { slug: 'privacy', footerLabel: 'Privacy Policy' },
  { slug: 'dpa', footerLabel: 'Data Processing Addendum' },
  { slug: 'security', footerLabel: 'Security and Trust' },
  { slug: 'accessibility', footerLabel: 'Accessibility' },
] as const;

export type LegalSlug = (typeof LEGAL_DOCUMENTS)[number]['slug'];

export const COPYRIGHT_YEAR = 2026;
