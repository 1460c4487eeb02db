/*
 * Plays signature requests through to the point that each should have reached. A request is
 * created as a draft with its signers and documents, marked as sent, and then walked through
 * signer by signer, with links renewed, progress marked and signed fields filled in. Companies,
 * contacts and the PDF files must be stored first, because they are looked up by name. The signers
 * and fields are changed in place on the request that the business already holds.
 */
import type { Business } from '../../data/business.ts';
import { latestFiles } from '../../files/store.ts';
import { findBlanks } from '../../signatures/find-blanks.ts';
import {
  type KeptRequest,
  markSent,
  markSigner,
  newSigner,
  renewLink,
  signersToInvite,
} from '../../signatures/requests.ts';
import { COMPANIES, type CompanyKey } from '../companies.ts';
import { day, moment } from '../days.ts';
import { owned, type Team } from '../team.ts';
import { WORKS, type WorkKey } from '../works.ts';

type Send = {
  /** The document's name without ".pdf". */
  name: string;
  company: CompanyKey;
  daysAgo: number;
  /** What the company's contact has done. After the contact, the founder signs. */
  reached?: 'opened' | 'signed' | 'declined';
};

/**
 * A master agreement is always signed by both sides.
 */
const master = (company: CompanyKey, daysAgo: number): Send => {
  const name = `${COMPANIES[company].name} master agreement`;
  return { name, company, daysAgo, reached: 'signed' };
};
/**
 * Without `reached`, the request stays sent and the contact has done nothing yet.
 */
const statement = (work: WorkKey, daysAgo: number, reached?: Send['reached']): Send => {
  const name = `${WORKS[work].name} SOW`;
  return { name, company: WORKS[work].client, daysAgo, reached };
};

const SENDS = [
  master('marrowick', 159),
  master('tavrin', 119),
  statement('letterhead', 4, 'declined'),
  statement('catalogue', 16),
  statement('labels', 2, 'opened'),
];

export function addSignatures(business: Business, team: Team, organizationId: number, ourName: string) {
  const { nextId } = business;
  for (const { name, company, daysAgo, reached } of SENDS) {
    const companyId = business.companies.find((one) => one.name === COMPANIES[company].name)?.id;
    const contact = business.contacts.find(({ company_id }) => company_id === companyId);
    // The order matters: the contact is signer 1 and the founder signer 2, which is what
    // `signer_position` below refers to.
    const people = [{ name: contact?.name ?? '', email: contact?.email ?? '' }, team.founder];
    // The file name must be exactly the name in `SENDS` plus ".pdf"; otherwise the request has no
    // documents.
    const files = latestFiles(business).filter(({ filename }) => filename === `${name}.pdf`);
    const request: KeptRequest = {
      ...owned(business, team, 'founder'),
      status: 'draft',
      subject: `Signature requested: ${name}`,
      message: '',
      batch_name: name,
      cc: '',
      routing: 'sequential',
      signers: people.map((person) => newSigner(business, person)),
      documents: files.map((file) => {
        // The document's id is taken first because the search for blanks needs it.
        const id = nextId();
        const blanks = findBlanks(file.bytes, id, nextId);
        // A blank whose section mentions our own name is for the founder. The rest, including
        // blanks without a section, go to the contact.
        const fields = blanks.map((field) => ({ ...field, signer_position: field.section?.includes(ourName) ? 2 : 1 }));
        return { id, file, fields, page_count: Math.max(...fields.map(({ page }) => page)) + 1 };
      }),
    };
    business.signatureRequests.push(request);
    // The loop below stops at once unless the status is 'sent', so this has to come first.
    markSent(business, request, moment(-daysAgo));

    for (const [index, signer] of request.signers.entries()) {
      // Signing is sequential, so the loop ends at the first signer whose turn has not come. Who
      // may be invited is asked again on each round, because marking the signer before can change
      // the answer.
      if (request.status !== 'sent' || !signersToInvite(request).includes(signer)) break;
      renewLink(organizationId, signer, daysAgo);
      // Signers act 0.2 days apart: for a request sent 159 days ago, the contact signs at -158.8
      // and the founder at -158.6.
      if (reached) markSigner(business, request, signer, reached, moment(-daysAgo + 0.2 * (index + 1)));
      if (reached !== 'signed') continue;
      for (const field of request.documents.flatMap(({ fields }) => fields)) {
        // Only this signer's own fields are filled: dates with the day of sending, all others with
        // the signer's name.
        if (field.signer_id === signer.id) field.value = field.field_type === 'date' ? day(-daysAgo) : signer.name;
      }
    }
  }
}
