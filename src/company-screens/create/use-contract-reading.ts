import { useState } from 'react';
import { extractContractFile, extractContractText } from '../../contracts/contract-api';
import type { ContractDraft } from '../../contracts/contract-draft';
import { contractFileTypeError } from '../../contracts/contract-files';
import { useLoad } from '../../kit/use-load';
import { textIn } from '../../lib/formats/text-file';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import type { FormContract } from './company-form';

const NEEDS_SERVER = 'Reading a contract needs a signed-in session with the API.';

type Source = File | { pasted: string };

type Reader = {
  getToken: TokenGetter | null | undefined;
  language: string;
  /** Gets the contract before it is read, so that it stays with the form when the reading fails. */
  onContract: (contract: FormContract, isPasted: boolean) => void;
  onRead: (draft: ContractDraft) => void;
};

async function contractOf(source: Source): Promise<FormContract> {
  if ('pasted' in source) return { fileName: 'Pasted text', text: source.pasted };
  const fileName = source.name;
  return /\.txt$/i.test(fileName) ? { fileName, text: await textIn(source) } : { fileName, text: '', file: source };
}

async function read(source: Source, { getToken, language, onContract }: Reader) {
  const contract = await contractOf(source);
  onContract(contract, 'pasted' in source);
  if (!getToken) throw new Error(NEEDS_SERVER);
  return contract.file
    ? extractContractFile(contract.file, getToken, language || undefined)
    : extractContractText(contract.text, getToken, language || undefined);
}

/** Reads the contracts that a person picks or pastes, and `seed` at once. An answer after unmounting is dropped. */
export function useContractReading(seed: File | undefined, reader: Reader) {
  // Each pick is a new object, so that the same file can be read again.
  const [picked, setPicked] = useState<{ source: Source } | undefined>(seed && { source: seed });
  const typeError = picked && !('pasted' in picked.source) ? contractFileTypeError(picked.source) : null;
  const { loading, error } = useLoad(picked && !typeError ? () => read(picked.source, reader) : null, [picked], {
    describe: reader.getToken ? describeApiError : () => NEEDS_SERVER,
    onLoaded: reader.onRead,
  });
  return { isReading: loading, error: typeError ?? error, start: (source: Source) => setPicked({ source }) };
}
export type ContractReading = ReturnType<typeof useContractReading>;
