import { useState } from 'react';
import type { TokenGetter } from '../../lib/requests/api';
import { createDocument, type Stored } from './create-document';
import { startDestination } from './destination';

/** Holds the destination and creates the document. A retry continues where a failed attempt stopped. */
export function useCreation(files: File[], getToken: TokenGetter | null) {
  const [destination, setDestination] = useState(() => startDestination());
  const [stored] = useState<Stored>(() => new Map());
  const create = async () => {
    if (!getToken) throw new Error('Sign in again to create the document.');
    return createDocument({ files, destination, onDestination: setDestination, stored, getToken });
  };
  return { destination, setDestination, create };
}
