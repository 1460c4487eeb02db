import { apiDelete, apiGet, apiPatch, apiPost, type TokenGetter } from '../lib/requests/api';
import { apiGetBytes } from '../lib/requests/bytes';
import { ifThere } from '../lib/requests/writes';
import { type Sparse, withDefaults } from '../lib/sparse';
import { objectAddress } from '../lib/untrusted/object-address';
import { type AccessGrant, type ApiSharing, circleOf, toApiGrants, type Visibility } from '../state/sharing';
import {
  type AssigneeSuggestion,
  type FileSignature,
  type Routing,
  type SignatureField,
  type SignatureRequest,
  type SignatureResendResult,
  type SignatureSendResult,
  type Signer,
  type WithSparseDocuments,
  withDocuments,
} from './signature-records';

// The API has no read for an unsent request or a mail, so these writes can't be checked after a lost answer.
const PATH = '/signature-requests';

type NewRequest = {
  file_ids: number[];
  invoice_ids: number[];
  batch_name: string;
  visibility: Visibility;
  access?: AccessGrant[];
};

export type SignatureRequestChanges = {
  subject: string;
  message: string;
  to_name: string;
  to_email: string;
  cc: string;
  batch_name: string;
  routing?: Routing;
  signers: Signer[];
  /** The request's complete list of fields. */
  fields: SignatureField[];
};

export type AssigneeQuestion = {
  signers: Signer[];
  fields: Pick<SignatureField, 'field_type' | 'label' | 'section' | 'page' | 'x' | 'y'>[];
};

export async function createSignatureRequest(input: NewRequest, getToken: TokenGetter): Promise<SignatureRequest> {
  const body = { ...input, access: input.access && toApiGrants(input.access) };
  return withDocuments(await apiPost<WithSparseDocuments<SignatureRequest>>(PATH, body, getToken));
}

export const updateSignatureRequest = (id: number, changes: SignatureRequestChanges, getToken: TokenGetter) =>
  apiPatch(`${PATH}/${id}`, changes, getToken);

export const sendSignatureRequest = (id: number, getToken: TokenGetter) =>
  apiPost<SignatureSendResult>(`${PATH}/${id}/send`, undefined, getToken);

/** Replaces a signer's link with a new one; without `signerId`, the links of all who are waited for. */
export const resendSignatureRequest = (id: number, signerId: number | undefined, getToken: TokenGetter) =>
  apiPost<SignatureResendResult>(`${PATH}/${id}/resend`, { signer_id: signerId }, getToken);

export const discardSignatureRequest = (id: number, getToken: TokenGetter) => apiDelete(`${PATH}/${id}`, getToken);

export const suggestSignatureAssignees = (id: number, question: AssigneeQuestion, getToken: TokenGetter) =>
  apiPost<AssigneeSuggestion>(`${PATH}/${id}/suggest-assignees`, question, getToken);

type SignatureRequestSharing = Omit<ApiSharing, 'access'> & { access: AccessGrant[] };

/** `access` names the sender too, who would lose the documents when a colleague sends them again. */
export async function getSignatureRequestSharing(id: number, getToken: TokenGetter): Promise<SignatureRequestSharing> {
  const sharing = await apiGet<ApiSharing>(`${PATH}/${id}/sharing`, getToken);
  return { ...sharing, access: circleOf(sharing) };
}

/** Gives null for a file that was never sent. */
export async function fileSignature(fileId: number, getToken: TokenGetter): Promise<FileSignature | null> {
  type Answer = Sparse<FileSignature, 'page_count'>;
  const signature = await ifThere(apiGet<Answer | null | undefined>(`/files/${fileId}/signature`, getToken));
  return signature?.status ? withDefaults(signature, { page_count: 1 }) : null;
}

type RequestPage = {
  requestId: number;
  /** The document's id within the request. */
  documentId: number;
  page: number;
  /** Whether the page shows what the signers entered. */
  filled?: boolean;
};

/** Gives an object address, which the caller revokes. */
export async function signaturePageImage(
  { requestId, documentId, page, filled = false }: RequestPage,
  getToken: TokenGetter,
) {
  const path = `${PATH}/${requestId}/pages/${documentId}/${page}${filled ? '?filled=true' : ''}`;
  return objectAddress(await apiGetBytes(path, getToken, { failureText: 'Could not load the page' }));
}

/** Taxpayer and bank account numbers are masked in the copy unless `reveal` is set. */
export const signedCopy = (fileId: number, getToken: TokenGetter, { reveal = false } = {}) =>
  apiGetBytes(`/files/${fileId}/signed-pdf${reveal ? '?reveal=1' : ''}`, getToken);
