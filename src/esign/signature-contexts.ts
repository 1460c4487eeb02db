import { createContext } from 'react';
import type { AccessGrant, Visibility } from '../state/sharing';

/** What a screen wants to send for e-signature. */
export type SignatureRequestIntent = {
  fileIds?: number[];
  invoiceIds?: number[];
  batchName?: string;
  visibility?: Visibility;
  /** The people with whom a private batch is shared. */
  access?: AccessGrant[];
  /** Whether the person has picked this version among others. */
  isVersionChosen?: boolean;
};

/** Opens the preparation of a request. It does nothing outside the workspace. */
export const RequestSignatureContext = createContext<(intent: SignatureRequestIntent) => void>(() => {});

/** Goes up whenever the preparation closes. Lists that show signature states then load again. */
export const SignatureRevisionContext = createContext(0);
