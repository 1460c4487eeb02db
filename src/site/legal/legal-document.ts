import type { ContentBlock } from '../blog/blog-post';

type LegalBlock = Extract<ContentBlock, { type: 'paragraph' | 'list' }>;

export type LegalDocument = {
  slug: string;
  title: string;
  footerLabel: string;
  /** Both dates are shown as they are written. */
  effectiveDate: string;
  lastUpdated: string;
  /** A heading carries its own number. */
  sections: { heading?: string; blocks: LegalBlock[] }[];
};
