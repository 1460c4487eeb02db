import { Hono } from 'hono';
import type { NegotiateLinkState, ReviewAnswer } from '../../../src/negotiation/review-records.ts';
import { notify } from '../../data/business.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { addActivity } from '../../files/store.ts';
import { approve, filesInPlay, giveTurn, reviewsOf, showVersions } from '../../reviews/reviews.ts';
import { firstSummary, makeSummary } from '../../reviews/summaries.ts';
import { type Env, orNull, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { downloadAddress } from '../files/downloads.ts';
import { editorConfig, saveTyped } from '../files/editing.ts';
import { readUpload } from '../files/uploads.ts';
import { addComment, addVersion, demandOpen } from './steps.ts';

const PATH = '/negotiate-links/:token';
const VIA = 'Review link';

/** What the token in the path stands for. A document that is deleted, void or sensitive has no valid link any more. */
function findLink(c: Call) {
  const token = c.req.param('token') ?? '';
  const organization = c.var.people.organizations.get(Number.parseInt(token, 10));
  const business = organization && businessOf(organization);
  const review = business && reviewsOf(business).find((one) => one.token === token);
  const file = review && filesInPlay(business, review)[0];
  if (!file || file.sensitive || file.signature_status === 'voided') return refuse(404, 'This link is not valid');
  if (review.status === 'closed') refuse(410, 'This review has ended.');
  return { organization, business, review, file };
}
type Link = ReturnType<typeof findLink>;

async function showLink(c: Call) {
  const { organization, business, review, file } = findLink(c);
  const { status, ball, message, counterparty_name, comments } = review;
  return c.json<ReviewAnswer<NegotiateLinkState>>({
    file_id: file.id,
    filename: file.filename,
    version_number: file.version_number,
    status,
    ball,
    message,
    counterparty_name,
    comments: orNull(comments),
    editor_available: true,
    summary: await firstSummary(business, file, organization.name),
    versions: showVersions(business, review),
  });
}

const authorOf = ({ review }: Link, typed = '') =>
  typed.trim() || review.counterparty_name || review.counterparty_email;
const readAuthor = async (c: Call, link: Link) =>
  authorOf(link, (await read(c, {}, { author_name: 'string' })).author_name);

/** Tells the person who asked for the review, by a notice and by mail. */
function tell(c: Call, { business, review, file }: Link, title: string, body = '') {
  const { id, subject_type, subject_id } = file;
  notify(business, [review.askedBy], { kind: 'document_review', title, body, subject_type, subject_id });
  c.var.messages.send(review.askedBy.email, title, new URL(`/app/documents?doc=${id}`, c.req.url).href);
}

/** The routes behind a review's link. The token is their only credential. */
export const reviewLinks = new Hono<Env>()
  .get(PATH, showLink)
  .get(`${PATH}/download`, (c) => c.redirect(downloadAddress(c, findLink(c).file)))
  .post(`${PATH}/comments`, async (c) => {
    const link = findLink(c);
    const { body, author_name } = await read(c, { body: 'string' }, { author_name: 'string' });
    const author = authorOf(link, author_name);
    addComment(link.business, link.review, author, body);
    tell(c, link, `${author} commented on ${link.file.filename}`, body);
    return showLink(c);
  })
  .post(`${PATH}/files`, async (c) => {
    const link = findLink(c);
    const { content, text } = await readUpload(c, 'upload');
    addVersion(link.business, link.review, authorOf(link, text('author_name')), content);
    return showLink(c);
  })
  .post(`${PATH}/submit`, async (c) => {
    const link = findLink(c);
    const actor = await readAuthor(c, link);
    demandOpen(link.review);
    giveTurn(link.review, 'us');
    addActivity(link.business, link.file, 'Review submitted', { actor, via: VIA });
    tell(c, link, `${actor} replied on ${link.file.filename}`);
    return showLink(c);
  })
  .post(`${PATH}/accept`, async (c) => {
    const link = findLink(c);
    const actor = await readAuthor(c, link);
    demandOpen(link.review);
    approve(link.business, link.review, 'ready_to_sign');
    link.review.ball = 'us';
    addActivity(link.business, link.file, 'Agreement approved', { actor, via: VIA });
    tell(c, link, `${actor} approved ${link.file.filename}`);
    return showLink(c);
  })
  .post(`${PATH}/summary`, async (c) => {
    const { business, file, organization } = findLink(c);
    await makeSummary(business, file, organization.name);
    return showLink(c);
  })
  .get(`${PATH}/editor-config`, async (c) => {
    const { business, review, file: current } = findLink(c);
    const id = Number(c.req.query('file_id') ?? current.id);
    const file =
      filesInPlay(business, review).find((one) => one.id === id) ?? refuse(404, 'This version is not under review.');
    const mode = file === current && c.req.query('mode') !== 'view' ? 'edit' : 'view';
    if (mode === 'edit') demandOpen(review);
    return c.json(await editorConfig(c, file, mode));
  })
  .post(`${PATH}/editor-forcesave`, (c) => {
    const link = findLink(c);
    demandOpen(link.review);
    // The editor may still hold a version that another one has followed since.
    for (const file of filesInPlay(link.business, link.review)) saveTyped(link.business, file, authorOf(link));
    return c.json({});
  });
