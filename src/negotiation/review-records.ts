import { type Sparse, withDefaults } from '../lib/sparse.ts';

export type ReviewComment = { id: number; author: string; body: string };
/** A version's `id` is the id of its stored file. */
export type ReviewVersion = {
  id: number;
  version_number: number;
  created_at: string;
  actor?: string | null;
  filename: string;
};

/** Whose turn it is: "us" is the organization, "them" the other party. */
type Ball = 'us' | 'them';

/** The review of a document, as the organization sees it. */
export type Negotiation = {
  id: number;
  /** "awaiting_them", "awaiting_us", "accepted", "ready_to_sign" or "closed". The server may add others. */
  status: string;
  ball: Ball;
  /** Not every answer repeats the link. */
  link?: string | null;
  counterparty_email?: string | null;
  counterparty_name?: string | null;
  message?: string | null;
  email_sent?: boolean;
  comments: ReviewComment[];
  versions: ReviewVersion[];
  uploaded_file_id?: number | null;
  current_file_id?: number | null;
};

/** The review as the other party sees it. */
export type NegotiateLinkState = {
  file_id: number;
  filename: string;
  status: string;
  ball: Ball;
  version_number: number;
  message?: string | null;
  counterparty_name?: string | null;
  editor_available: boolean;
  summary?: DocumentSummary | null;
  comments: ReviewComment[];
  versions: ReviewVersion[];
};

type SparseLists = {
  comments?: Sparse<ReviewComment, 'author' | 'body'>[] | null;
  versions?: Sparse<ReviewVersion, 'version_number' | 'created_at' | 'filename'>[] | null;
};
/** A review as the server sends it, which may leave out empty lists and texts. */
export type ReviewAnswer<Review> = Omit<Review, keyof SparseLists> & SparseLists;

const UNNAMED = 'Agreement';

export const reviewOf = <Answer extends SparseLists>(answer: Answer) => ({
  ...answer,
  comments: (answer.comments ?? []).map((comment) => withDefaults(comment, { author: '', body: '' })),
  // The newest version comes first.
  versions: (answer.versions ?? []).map((version, at, { length }) =>
    withDefaults(version, { version_number: length - at, created_at: '', filename: UNNAMED }),
  ),
});

export type NegotiateLinkAnswer = ReviewAnswer<
  Sparse<NegotiateLinkState, 'filename' | 'status' | 'ball' | 'version_number'>
>;

export function linkStateOf(answer: NegotiateLinkAnswer): NegotiateLinkState {
  const review = reviewOf(answer);
  const ball = answer.status === 'awaiting_us' ? 'us' : 'them';
  const version_number = review.versions[0]?.version_number ?? 1;
  return withDefaults(review, { filename: UNNAMED, status: '', ball, version_number });
}

export type KeyPoint =
  | 'our_party'
  | 'counterparty'
  | 'effective_date'
  | 'end_date'
  | 'term'
  | 'renewal'
  | 'termination'
  | 'payment_terms'
  | 'fees'
  | 'governing_law';

/** The key points of an agreement. A language model writes `points`, so their types can't be trusted. */
export type DocumentSummary = {
  present: boolean;
  /** A stale summary was made from an earlier version. */
  stale?: boolean;
  narrative?: string | null;
  points?: Partial<Record<KeyPoint | 'obligations', unknown>> | null;
};

export const REVIEW_FILE_TYPES =
  '.pdf,.doc,.docx,application/pdf,application/msword,application/vnd.openxmlformats-officedocument.wordprocessingml.document';

export const isApproved = ({ status }: { status: string }) => status === 'accepted' || status === 'ready_to_sign';
export const isReviewOpen = (review: { status: string }) => !isApproved(review) && review.status !== 'closed';
