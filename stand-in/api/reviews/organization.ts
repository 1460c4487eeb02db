import { Hono } from 'hono';
import { parseEmailList } from '../../../src/lib/formats/email-list.ts';
import type { Negotiation, ReviewAnswer } from '../../../src/negotiation/review-records.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { findFile } from '../../files/access.ts';
import { addActivity, latestOf } from '../../files/store.ts';
import {
  approve,
  giveTurn,
  type KeptReview,
  newReviewToken,
  reviewOf,
  reviewsOf,
  showVersions,
} from '../../reviews/reviews.ts';
import { firstSummary, makeSummary, summaryOf } from '../../reviews/summaries.ts';
import { type Env, invalid, orNull, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { readUpload } from '../files/uploads.ts';
import { addComment, addVersion, demandOpen, reviewUrl } from './steps.ts';

const PATH = '/files/:id{\\d+}/negotiate';

function findReview(c: Call) {
  const business = businessOf(c.var.organization);
  const review = reviewOf(business, findFile(c)) ?? refuse(404, 'This document is not under review.');
  return { business, review, actor: c.var.person.name };
}

function showReview(c: Call, review: KeptReview): ReviewAnswer<Negotiation> {
  const business = businessOf(c.var.organization);
  const { token, first, approved, askedBy, comments, ...shown } = review;
  const versions = showVersions(business, review);
  return {
    ...shown,
    comments: orNull(comments),
    versions,
    link: reviewUrl(c, review),
    current_file_id: versions[0]?.id,
  };
}

/** Mails the link to the other party, and tells whether it went out. No mail reaches an address in ".invalid". */
function mailLink(c: Call, review: KeptReview, subject: string) {
  const addresses = parseEmailList(review.counterparty_email).filter((address) => !address.endsWith('.invalid'));
  for (const address of addresses) c.var.messages.send(address, subject, reviewUrl(c, review));
  return addresses.length > 0;
}

export const reviews = new Hono<Env>()
  .get(PATH, (c) => {
    const review = reviewOf(businessOf(c.var.organization), findFile(c));
    return c.json(review ? showReview(c, review) : {});
  })
  .post(PATH, async (c) => {
    const { organization, person } = c.var;
    const business = businessOf(organization);
    const first = latestOf(business, findFile(c));
    const { email, name, message, subject, notify } = await read(
      c,
      { email: 'string', name: 'string', message: 'string', subject: 'string' },
      { notify: 'boolean' },
    );
    const addresses = email.split(/[\s,;]+/).filter(Boolean);
    if (addresses.length === 0 || !addresses.every((address) => /^[^@]+@[^@]+\.[^@]+$/.test(address))) {
      invalid('email', 'Value error, this is not a valid email address');
    }
    if (first.sensitive) refuse(409, 'A sensitive document can’t be sent for review.');
    if (first.signature_status === 'voided') refuse(409, 'A void document can’t be sent for review.');

    const running = reviewOf(business, first);
    const review: KeptReview = Object.assign(
      running ?? { id: business.nextId(), status: 'awaiting_them', ball: 'them' as const, first, comments: [] },
      { token: newReviewToken(organization.id), askedBy: person, message },
      { counterparty_email: addresses.join(', '), counterparty_name: name },
    );
    if (!running) reviewsOf(business).push(review);
    const label = running ? 'Review link resent' : 'Sent for review';
    addActivity(business, first, label, { detail: review.counterparty_email, actor: person.name, via: 'Email' });
    return c.json({ ...showReview(c, review), email_sent: notify !== false && mailLink(c, review, subject) });
  })
  .post(`${PATH}/comments`, async (c) => {
    const { business, review, actor } = findReview(c);
    addComment(business, review, actor, (await read(c, { body: 'string' })).body);
    mailLink(c, review, `${actor} commented on ${review.first.filename}`);
    return c.json(showReview(c, review));
  })
  .post(`${PATH}/files`, async (c) => {
    const { business, review, actor } = findReview(c);
    const { id, filename } = addVersion(business, review, actor, (await readUpload(c, 'upload')).content);
    giveTurn(review, 'them');
    mailLink(c, review, `A new version of ${filename} is ready for review`);
    return c.json({ ...showReview(c, review), uploaded_file_id: id });
  })
  .post(`${PATH}/accept`, (c) => {
    const { business, review, actor } = findReview(c);
    demandOpen(review);
    approve(business, review, 'accepted');
    addActivity(business, review.first, 'Agreement accepted', { actor });
    mailLink(c, review, `${actor} accepted ${review.first.filename}`);
    return c.json(showReview(c, review));
  })
  .post(`${PATH}/close`, (c) => {
    const { business, review, actor } = findReview(c);
    review.status = 'closed';
    addActivity(business, review.first, 'Review ended', { actor });
    return c.json(showReview(c, review));
  })
  .get('/files/:id{\\d+}/summary', async (c) => {
    const business = businessOf(c.var.organization);
    const file = findFile(c);
    if (file.sensitive) return c.json({ present: false });
    const isUnderReview = reviewOf(business, file) !== undefined;
    return c.json(
      isUnderReview ? await firstSummary(business, file, c.var.organization.name) : summaryOf(business, file),
    );
  })
  .post('/files/:id{\\d+}/summary', async (c) => {
    const file = findFile(c);
    if (file.sensitive) refuse(409, 'A sensitive document is not summarised.');
    return c.json(await makeSummary(businessOf(c.var.organization), file, c.var.organization.name));
  });
