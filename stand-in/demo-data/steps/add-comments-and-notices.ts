/*
 * Turns the rows of COMMENTS and NOTICES into comments and notices on the demo's records. A row
 * names its record with a short tuple, which find resolves and idOf reduces to an id.
 */
import { type Business, type Company, notify, type Work } from '../../data/business.ts';
import { COMMENTS, type CommentAbout, type InvoiceAbout, NOTICES } from '../comments-and-notices.ts';
import type { CompanyKey } from '../companies.ts';
import { moment } from '../days.ts';
import type { Colleague, Team } from '../team.ts';
import type { WorkKey } from '../works.ts';

const STAFF: Colleague[] = ['founder', 'admin', 'finance'];

export function addCommentsAndNotices(
  business: Business,
  team: Team,
  companies: Record<CompanyKey, Company>,
  works: Record<WorkKey, Work>,
) {
  // Companies and works are looked up by key, bills by number. What remains is an invoice, named
  // by its work and its milestone's label.
  function find(about: CommentAbout | InvoiceAbout) {
    if (about[0] === 'company') return companies[about[1]];
    if (about[0] === 'work') return works[about[1]];
    if (about[0] === 'bill') return business.bills.find(({ number }) => number === about[1]);
    const [, work, milestone] = about;
    return business.invoices.find((row) => row.work_id === works[work].id && row.billing_event_label === milestone);
  }
  // Throwing makes a renamed milestone or bill stop the build, instead of leaving a comment that
  // points at nothing.
  function idOf(about: CommentAbout | InvoiceAbout) {
    const record = find(about);
    if (!record) throw new Error(`The demo business has no ${about.join(' ')}.`);
    return record.id;
  }

  for (const { about, at, by, body, to } of COMMENTS) {
    business.comments.push({
      id: business.nextId(),
      subject_type: about[0],
      subject_id: idOf(about),
      author: team[by].name,
      author_user_id: team[by].id,
      at: moment(at),
      body: to ? `@${team[to].name} ${body}` : body,
      mentions: to ? [team[to].name] : [],
    });
  }
  // What is left in texts goes into the notice unchanged.
  for (const { at, about, unread, to = STAFF, ...texts } of NOTICES) {
    const people = to.map((colleague) => team[colleague]);
    const content = { ...texts, subject_type: about[0], subject_id: idOf(about) };
    // A row without unread gives a notice that has been read.
    for (const notice of notify(business, people, content, moment(at))) notice.read = !unread;
  }
}
