/*
 * Stages a review that has already gone back and forth, so that the next move is ours. It starts
 * from a stored agreement, finds the contact through the file's subject, and then records the
 * review with its comments and two entries in the file's activity. The files and contacts must
 * therefore be in the business beforehand.
 */
import { type Business, contactOf } from '../../data/business.ts';
import { addActivity } from '../../files/store.ts';
import { newReviewToken, reviewsOf } from '../../reviews/reviews.ts';
import { moment } from '../days.ts';
import type { Team } from '../team.ts';

/** Adds a review in which the client, a marina, has read its agreement and waits for an answer. */
export function addReview(business: Business, { founder }: Team, organizationId: number) {
  const { files, nextId } = business;
  const first = files.find(({ filename }) => filename === 'Berth map agreement.pdf');
  // The file's subject id serves as the company id here, so the agreement has to be filed under
  // the company and not under a work.
  const contact = contactOf(business, first?.subject_id ?? 0);
  // Without the file or the contact nothing is added and no error is raised.
  if (!first || !contact) return;
  const name = contact.name;
  const email = contact.email ?? '';
  reviewsOf(business).push({
    id: nextId(),
    token: newReviewToken(organizationId),
    status: 'awaiting_us',
    ball: 'us',
    first,
    askedBy: founder,
    counterparty_name: name,
    counterparty_email: email,
    message: 'Here is the agreement for the berth map. Tell us if anything should change before we sign.',
    comments: [
      { id: nextId(), author: name, body: 'Does the survey include the winter berths behind the slipway?' },
      { id: nextId(), author: founder.name, body: 'It does, at no extra charge.' },
      { id: nextId(), author: name, body: 'Good. Then the fees and dates are fine with us.' },
    ],
  });
  const sent = { detail: email, actor: founder.name, via: 'Email', created_at: moment(-1.8) };
  addActivity(business, first, 'Sent for review', sent);
  addActivity(business, first, 'Review submitted', { actor: name, via: 'Review link', created_at: moment(-0.4) });
}
