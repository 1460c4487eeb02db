/*
 * Generates the demo's papers and one picture, and stores them with the company or project they
 * belong to, or in the library. The wording comes from the text functions, which return lines, and
 * add turns these into a Word or PDF file. Small helpers return the uploader, date and subject as
 * fields to spread, so one call can combine them. Companies and works must have been added, since
 * their ids go into the files.
 */
import type { Business, Company, Work } from '../../data/business.ts';
import { DOCX, docx } from '../../files/make-docx.ts';
import { makePdf } from '../../files/make-pdf.ts';
import { makePng } from '../../files/make-png.ts';
import { type KeptFile, storeFile, storeVersion } from '../../files/store.ts';
import { COMPANIES, type CompanyKey } from '../companies.ts';
import { day, moment } from '../days.ts';
import { agreementText, certificateText, type Fee, feeTable, nondisclosureText, w9Text } from '../document-texts.ts';
import { type Colleague, entries, owned, type Team } from '../team.ts';
import { WORKS, type WorkKey } from '../works.ts';

const CERTIFICATES: Record<string, string> = {
  insurance_certificate: 'Certificate of insurance',
  business_license: 'Business license',
};

const VENDOR_FEES: [CompanyKey, services: string, fees: Fee[]][] = [
  [
    'printWorks',
    'Printing, finishing and delivery of signs and brochures.',
    [
      ['Press set-up', 450, 'On order'],
      ['Print run', 2400, 'On delivery'],
    ],
  ],
  ['hosting', 'Hosting, backups and certificates for client websites.', [['Hosting', 180, 'Monthly']]],
];

/**
 * Kept for the life of the module, so the picture is drawn once and its bytes are handed to each
 * business. Nothing may change them in place.
 */
let palette: Uint8Array | undefined;
/** A picture of five colour samples. */
function palettePicture() {
  const width = 900;
  const height = 540;
  const colours = ['1f3a5fff', '3d7a8cff', 'e9dcc3ff', 'd98e48ff', '7a3b2eff'];
  // One row of pixels, at four bytes each: 900 / 5 gives 180 pixels or 720 bytes per colour, and
  // 3600 bytes per row. The width must divide evenly by the number of colours. Filling the whole
  // buffer with this row then repeats it 540 times.
  const row = Buffer.concat(colours.map((colour) => Buffer.alloc((width / colours.length) * 4, colour, 'hex')));
  return makePng(width, height, Buffer.alloc(width * height * 4, row));
}

export function addDocuments(
  business: Business,
  team: Team,
  companies: Record<CompanyKey, Company>,
  works: Record<WorkKey, Work>,
  ourName: string,
) {
  const by = (who: Colleague, days: number) => ({ uploaded_by: team[who].name, created_at: moment(days) });
  // The ending of the filename picks the format. more is spread last, so that its purpose replaces
  // 'library'.
  const add = (filename: string, lines: string[], more: ReturnType<typeof by> & Partial<KeptFile>) => {
    const [content_type, make] = filename.endsWith('.docx') ? [DOCX, docx] : ['application/pdf', makePdf];
    return storeFile(business, { filename, content_type, bytes: make(lines), purpose: 'library', ...more });
  };
  const at = (key: CompanyKey) =>
    ({ purpose: 'contract', subject_type: 'company', subject_id: companies[key].id }) as const;
  const on = (key: WorkKey) =>
    ({ purpose: 'work_attachment', subject_type: 'work', subject_id: works[key].id }) as const;
  // The first person in the company's row is named as its contact.
  const agreement = (key: CompanyKey, title: string, days: number, services: string, fees?: Fee[]) => {
    const contact = COMPANIES[key].people[0]?.[0] ?? '';
    return agreementText({ title, ourName, company: companies[key], contact, from: day(days), services, fees });
  };

  for (const [key, days] of entries({ marrowick: -160, tavrin: -120, kelluna: -95 })) {
    const text = agreement(key, 'Master services agreement', days, 'Design work, as ordered in statements of work.');
    add(`${companies[key].name} master agreement.pdf`, text, { ...at(key), ...by(COMPANIES[key].owner, days) });
  }

  for (const key of ['rooms', 'care', 'windows', 'site', 'catalogue', 'labels', 'letterhead'] as const) {
    const { name, client, owner, summary, milestones } = WORKS[key];
    // Dates the contract 40 days before the first milestone is due, but at least five days ago. A
    // due day of 20 gives -20, one of 60 would give 20 and becomes -5, and a work without
    // milestones gets -15.
    const days = Math.min((milestones[0]?.[3] ?? 25) - 40, -5);
    // The due day less the client's payment term is the day the invoice goes out, as in
    // invoiceFor: due on 20 at net 30 gives -10.
    const fees = milestones.map(([label, amount, , due]): Fee => [label, amount, day(due - COMPANIES[client].net)]);
    const text = (agreed: Fee[]) => agreement(client, `Statement of work: ${name}`, days, summary, agreed);
    // These two contracts get a second version. The first lacks the last milestone, and the full
    // one follows three days later, which is still in the past because days is at most -5.
    const isRevised = key === 'rooms' || key === 'site';
    // The purpose has to come after on(key), which sets 'work_attachment'.
    const first = add(`${name} SOW.pdf`, text(isRevised ? fees.slice(0, -1) : fees), {
      ...on(key),
      ...by(owner, days),
      purpose: 'work_contract',
    });
    if (isRevised) storeVersion(business, first, { bytes: makePdf(text(fees)), ...by(owner, days + 3) });
  }

  for (const [key, services, fees] of VENDOR_FEES) {
    const text = agreement(key, 'Vendor agreement', -140, services, fees);
    add(`${companies[key].name} vendor agreement.pdf`, text, {
      ...at(key),
      ...by('finance', -140),
      document_kind: 'vendor_agreement',
    });
  }
  for (const [key, { name, contractor = [] }] of entries(COMPANIES)) {
    for (const kind of contractor) {
      // A kind that isn't in CERTIFICATES has no title, and so becomes a W-9 in both text and
      // filename.
      const title = CERTIFICATES[kind];
      const text = title ? certificateText(title, companies[key], day(250)) : w9Text(companies[key]);
      add(`${name} ${title?.toLowerCase() ?? 'W-9'}.pdf`, text, {
        ...at(key),
        ...by('finance', -75),
        document_kind: kind,
      });
    }
  }

  palette ??= palettePicture();
  storeFile(business, {
    filename: 'Sign colours.png',
    content_type: 'image/png',
    bytes: palette,
    ...on('rooms'),
    ...by('business', -38),
  });
  // Blank lines are filtered out for this Word file, whereas the PDF agreements keep them.
  const proposal = agreement('brindlecot', 'Proposal: shop sign and bags', 7, WORKS.bakery.summary);
  add(
    'Brindlecot proposal.docx',
    proposal.filter((line) => line.trim()),
    { ...on('bakery'), ...by('business', -3) },
  );
  // With no subject given, this and the rate card stay in the library.
  add('Mutual NDA.docx', nondisclosureText(ourName), by('founder', -12));
  const rates: Fee[] = [
    ['Design, one day', 600, 'Monthly'],
    ['Site visit', 350, 'On completion'],
  ];
  add('Rate card.pdf', ['# Rate card', '', ...feeTable(rates)], by('founder', -21));

  // The batch is made first because both marina papers carry its id.
  const batch = { ...owned(business, team, 'founder', ['business']), name: 'Sorrelby Marina papers' };
  business.documentBatches.push(batch);
  const inBatch = { ...at('marina'), ...by('founder', -2), document_batch_id: batch.id };
  const survey: Fee[] = [
    ['Harbour survey', 900, day(20)],
    ['Berth map', 2100, day(45)],
  ];
  add('Berth map agreement.pdf', agreement('marina', 'Services agreement', 5, WORKS.berths.summary, survey), inBatch);
  add('Sorrelby Marina NDA.pdf', nondisclosureText(ourName), inBatch);
}
