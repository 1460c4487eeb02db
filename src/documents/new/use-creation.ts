import { useRef, useState } from 'react';
import type { TokenGetter } from '../../lib/api';
import type { StoredFile } from '../file-api';
import { createDocument, type Stored } from './create-document';
import { startDestination } from './destination';

/** Where the document goes, and the way there. It remembers what a failed attempt has achieved. */
export function useCreation(files: File[], getToken: TokenGetter | null) {
  const [destination, setDestination] = useState(() => startDestination());
  const [stored] = useState<Stored>(() => new Map());
  const isRunning = useRef(false);

  /** Nothing when it is running already. */
  async function create(): Promise<StoredFile[] | undefined> {
    if (!getToken) throw new Error('Sign in again to create the document.');
    if (isRunning.current) return;
    isRunning.current = true;
    try {
      return await createDocument({ files, destination, onDestination: setDestination, stored, getToken });
    } finally {
      isRunning.current = false;
    }
  }
  return { destination, setDestination, create };
}
