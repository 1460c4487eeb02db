import type { Sparse } from '../lib/sparse.ts';
import type { FieldType } from './signature-fields.ts';

export type Routing = 'sequential' | 'parallel';
export type Signer = { name: string; email: string };

/** A box on a page, in percent of the page and from its top left corner. */
type FieldGeometry = { x: number; y: number; width: number; height: number };

export type SignatureField = FieldGeometry & {
  /** Missing until the field is stored. */
  id?: number;
  request_file_id: number;
  /** Counted from 0. */
  page: number;
  field_type: FieldType;
  /** Read it through `isRequired`: when it is missing, the type decides. */
  required?: boolean | null;
  /** The text beside the field, and the heading above it. */
  label?: string | null;
  section?: string | null;
  /** The signer's place in the request, counted from 1. */
  signer_position?: number | null;
  signer_id?: number | null;
  value?: string | null;
  added_by_signer?: boolean;
  /** The field holds a taxpayer or bank account number. */
  sensitive?: boolean;
};

/** A document within a request. Its `id` is not that of the stored file. */
export type RequestDocument = { id: number; filename: string; page_count: number; fields: SignatureField[] };

type DocumentAnswer<Document extends RequestDocument> = Sparse<Document, 'filename' | 'page_count' | 'fields'>;
/** A request or a signing record as the server sends it, which may leave out names and empty lists. */
export type WithSparseDocuments<Answer extends { documents: RequestDocument[] }> = Omit<Answer, 'documents'> & {
  documents?: DocumentAnswer<Answer['documents'][number]>[] | null;
};

export const withDocuments = <Document extends DocumentAnswer<RequestDocument>, Answer>(
  answer: Answer & { documents?: Document[] | null },
) => ({
  ...answer,
  documents: (answer.documents ?? []).map((one) => ({
    ...one,
    filename: one.filename ?? 'Document',
    // Without its page, a required field could not be filled in.
    page_count: one.page_count ?? Math.max(1, ...(one.fields ?? []).map(({ page }) => page + 1)),
    fields: one.fields ?? [],
  })),
});

/** A request as its sender prepares it. */
export type SignatureRequest = {
  id: number;
  subject?: string | null;
  /** Plain text or HTML. */
  message?: string | null;
  batch_name?: string | null;
  /** The first signer, for a request whose `signers` name nobody. */
  to_name?: string | null;
  to_email?: string | null;
  cc?: string | null;
  routing?: Routing | null;
  signers?: { name?: string | null; email?: string | null }[] | null;
  documents: RequestDocument[];
};

export type DocumentSignatureStatus = 'pending' | 'opened' | 'signed' | 'declined' | 'voided';
export type SignerStatus = 'pending' | 'awaiting' | 'opened' | 'signed' | 'declined';

export type FileSigner = { name?: string | null; email?: string | null } & {
  id?: number;
  status?: SignerStatus;
  position?: number;
  link_expires_at?: string | null;
};

/** Where the signing of one stored file stands. */
export type FileSignature = {
  request_id: number;
  request_file_id: number;
  status: DocumentSignatureStatus;
  page_count: number;
  sensitive: boolean;
  signer_name?: string | null;
  routing?: Routing | null;
  signers?: FileSigner[] | null;
};

/** The names of the signers who are at one step. */
export const signersAt = (step: SignerStatus, signature: FileSignature | null) =>
  (signature?.signers ?? []).flatMap(({ name, email, status }) =>
    status === step ? [name || email || 'A signer'] : [],
  );
export const signedBy = (signature: FileSignature | null) => signersAt('signed', signature);

/** A document's `status` is "signed" once its signed copy exists. */
export type SigningDocument = RequestDocument & { status?: string };

/** What a signer's link shows. */
export type SigningRecord = {
  status: 'sent' | 'completed' | 'declined' | 'voided';
  active_signer?: { id: number; status: SignerStatus } | null;
  subject?: string | null;
  message?: string | null;
  documents: SigningDocument[];
};

/** `signing_url` is the first signer's link, which the sender passes on when the e-mail did not go out. */
export type SignatureSendResult = { email_sent: boolean; signing_url: string };
export type SignatureResendResult = { signers?: (SignatureSendResult & { email: string })[] | null };

/** `index` is the field's place in the list that was asked about. */
type Assignment = { index: number; signer_position?: number | null; field_type?: FieldType | null };
export type AssigneeSuggestion = { source: string; kept?: Assignment[] | null; assignments?: Assignment[] | null };
