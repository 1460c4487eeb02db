import { createCompany, createContact, patchContact } from '../../companies/company-api';
import { type ClientTerms, isClient } from '../../companies/company-rules';
import { fileKey } from '../../files/chosen-files';
import { type StoredFile, type UploadTarget, uploadFile } from '../../files/file-api';
import type { TokenGetter } from '../../lib/requests/api';
import type { Destination } from './destination';

/** What earlier attempts have stored, so that a retry makes nothing twice. */
export type Stored = { files: Map<string, StoredFile>; contact?: { id: number; companyId: number } };

type Attempt = {
  files: File[];
  destination: Destination;
  /** Called with the updated destination after the company is created. */
  onDestination: (destination: Destination) => void;
  stored: Stored;
  newClientTerms?: ClientTerms;
  getToken: TokenGetter;
};

/** Creates the destination's missing records, then uploads the files one by one. */
export async function createDocument(attempt: Attempt) {
  const { files, destination, onDestination, stored, newClientTerms, getToken } = attempt;
  let now = destination;
  if (now.work.by === 'skip') {
    if (now.company.by === 'create') {
      const company = { name: now.company.newName.trim(), type: now.company.newType };
      const chosen = await createCompany({ ...company, ...(isClient(company) && newClientTerms) }, getToken);
      now = { ...now, isCompanyTouched: true, company: { ...now.company, by: 'pick', chosen } };
      onDestination(now);
    }
    const companyId = now.company.chosen?.id;
    if (companyId !== undefined && now.contact.by === 'create') {
      const contact = { name: now.contact.newName.trim(), email: now.contact.newEmail.trim() };
      const { id } =
        stored.contact?.companyId === companyId
          ? await patchContact(stored.contact.id, contact, getToken)
          : await createContact(companyId, contact, getToken);
      stored.contact = { id, companyId };
    }
  }
  const target = targetOf(now);
  const result: StoredFile[] = [];
  for (const file of files) {
    const key = `${fileKey(file)}|${JSON.stringify(target)}`;
    const record = stored.files.get(key) ?? (await uploadFile(file, target, getToken));
    stored.files.set(key, record);
    result.push(record);
  }
  return result;
}

function targetOf({ work, company }: Destination): UploadTarget {
  if (work.by !== 'skip' && work.chosen) {
    return { purpose: 'work_attachment', subjectType: 'work', subjectId: work.chosen.id };
  }
  if (company.chosen) return { purpose: 'contract', subjectType: 'company', subjectId: company.chosen.id };
  return { purpose: 'library' };
}
