import { createCompany, createContact } from '../../companies/company-api';
import { fileKey } from '../../files/chosen-files';
import { type StoredFile, type UploadTarget, uploadFile } from '../../files/file-api';
import type { TokenGetter } from '../../lib/requests/api';
import type { Destination } from './destination';

/** The files that earlier attempts uploaded, so that a retry uploads none twice. */
export type Stored = Map<string, StoredFile>;

type Attempt = {
  files: File[];
  destination: Destination;
  /** Called with the updated destination after each record is created. */
  onDestination: (destination: Destination) => void;
  stored: Stored;
  getToken: TokenGetter;
};

/** Creates the destination's missing records, then uploads the files one by one. */
export async function createDocument({ files, destination, onDestination, stored, getToken }: Attempt) {
  let now = destination;
  const goOnFrom = (next: Destination) => {
    now = next;
    onDestination(next);
  };
  if (now.work.by === 'skip') {
    if (now.company.by === 'create') {
      const { newName, newType } = now.company;
      const chosen = await createCompany({ name: newName.trim(), type: newType }, getToken);
      goOnFrom({ ...now, isCompanyTouched: true, company: { ...now.company, by: 'pick', chosen } });
    }
    const company = now.company.chosen;
    if (company && now.contact.by === 'create') {
      const { newName, newEmail } = now.contact;
      const chosen = await createContact(company.id, { name: newName.trim(), email: newEmail.trim() }, getToken);
      goOnFrom({ ...now, contact: { ...now.contact, by: 'match', chosen } });
    }
  }
  const target = targetOf(now);
  const result: StoredFile[] = [];
  for (const file of files) {
    const key = `${fileKey(file)}|${JSON.stringify(target)}`;
    const record = stored.get(key) ?? (await uploadFile(file, target, getToken));
    stored.set(key, record);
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
