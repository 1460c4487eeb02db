import { applyContractAddress } from '../../contracts/contract-api';
import { uploadFile } from '../../files/file-api';
import { uploadInTurn } from '../../files/upload-in-turn';
import type { TokenGetter } from '../../lib/requests/api';

type Upload = { companyId: number; kind?: string; getToken: TokenGetter; onAddressSaved?: () => void };

/** Stores the files of a company. A contract may complete the company's address. */
export async function uploadCompanyFiles(files: File[], { companyId, kind, getToken, onAddressSaved }: Upload) {
  const target = { purpose: 'contract', subjectType: 'company', subjectId: companyId, documentKind: kind } as const;
  let hasNewAddress = false;
  try {
    await uploadInTurn(files, async (file) => {
      const { sensitive } = await uploadFile(file, target, getToken);
      if (sensitive || (kind && kind !== 'vendor_agreement')) return;
      if (await applyContractAddress(companyId, file, getToken)) hasNewAddress = true;
    });
  } finally {
    if (hasNewAddress) onAddressSaved?.();
  }
}

/** Stores the site's blank form as the company's W-9. */
export async function startW9FromTemplate(upload: Upload) {
  const answer = await fetch('/templates/fw9.pdf').catch(() => undefined);
  // A host may answer a missing file with a page of the site, which must not be filed as a W-9.
  if (!answer?.ok || answer.headers.get('Content-Type')?.includes('html')) {
    throw new Error('The W-9 template could not be loaded');
  }
  const form = new File([await answer.arrayBuffer()], 'W-9.pdf', { type: 'application/pdf' });
  await uploadCompanyFiles([form], { ...upload, kind: 'w9' });
}
