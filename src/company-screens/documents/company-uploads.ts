import { applyContractAddress } from '../../contracts/contract-api';
import { MOST_BYTES } from '../../files/chosen-files';
import { uploadFile } from '../../files/file-api';
import type { TokenGetter } from '../../lib/requests/api';

type Upload = { companyId: number; kind?: string; getToken: TokenGetter; onAddressSaved?: () => void };

/** Stores files one after the other, and stops at the first failure. A contract may give the company its address. */
export async function uploadCompanyFiles(files: File[], { companyId, kind, getToken, onAddressSaved }: Upload) {
  if (files.some(({ size }) => size > MOST_BYTES)) throw new Error('Files can be up to 25 MB.');
  let hasNewAddress = false;
  try {
    for (const file of files) {
      const { sensitive } = await uploadFile(
        file,
        { purpose: 'contract', subjectType: 'company', subjectId: companyId, documentKind: kind },
        getToken,
      );
      if (sensitive || (kind && kind !== 'vendor_agreement')) continue;
      if (await applyContractAddress(companyId, file, getToken)) hasNewAddress = true;
    }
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
