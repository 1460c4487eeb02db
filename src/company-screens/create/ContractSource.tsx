import { ReadFromEmailButton } from '../../connections/ReadFromEmailButton';
import { CONTRACT_FILE_ACCEPT } from '../../contracts/contract-files';
import { ExtractPanel } from '../../contracts/ExtractPanel';
import { FileButton } from '../../files/FileButton';
import { FormError } from '../../kit/fields/Field';
import { UploadCloudIcon } from '../../kit/icons';
import type { TokenGetter } from '../../lib/requests/api';
import type { ExtractOptions, FormProps } from './company-form';
import { FormSection } from './FormSection';
import type { ContractReading } from './use-contract-reading';

type ContractSourceProps = FormProps & { reading: ContractReading; getToken: TokenGetter | null | undefined };

/** The ways to give a contract: upload, e-mail and paste. */
export function ContractSource({
  form: { type, contract, extract },
  onChange,
  reading,
  getToken,
}: ContractSourceProps) {
  const change = (changes: Partial<ExtractOptions>) => onChange({ extract: { ...extract, ...changes } });
  const pickContractFile = ([file]: File[]) => {
    if (file) reading.start(file);
  };
  const promise =
    type === 'supplier'
      ? 'We’ll fill the vendor fields below.'
      : 'We’ll fill the client fields below and propose invoice drafts.';
  return (
    <FormSection
      title="Extract with AI"
      detail={`Upload a contract or SOW. A PDF, Word (.docx), text file, or Excel sheet works. ${promise}`}
    >
      <div className="flex flex-wrap items-center gap-2">
        <FileButton label="Upload contract" accept={CONTRACT_FILE_ACCEPT} onFiles={pickContractFile}>
          <UploadCloudIcon size={14} />
          Upload contract
        </FileButton>
        <ReadFromEmailButton readsOne getToken={getToken} onFiles={pickContractFile} />
        {contract && <span className="min-w-0 truncate text-ink-2 text-xs">{contract.fileName}</span>}
      </div>
      <ExtractPanel
        {...extract}
        onLanguageChange={(language) => change({ language })}
        onPasteOpenChange={(pasteOpen) => change({ pasteOpen })}
        onPasteTextChange={(pasteText) => change({ pasteText })}
        onExtractPaste={() => reading.start({ pasted: extract.pasteText.trim() })}
        pasteHint="Paste a contract, SOW, or email."
      />
      <FormError>{reading.error}</FormError>
    </FormSection>
  );
}
