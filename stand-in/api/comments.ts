import { Hono } from 'hono';
import { commentsOn, notify } from '../data/business.ts';
import { may } from '../data/rights.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { findFile } from '../files/access.ts';
import { latestOf } from '../files/store.ts';
import { type Env, invalid, refuse } from '../routing/answers.ts';
import { readChanges } from '../routing/changes.ts';
import type { Call } from '../routing/records.ts';
import { findBill } from './bills/bills.ts';
import { findCompany } from './companies/companies.ts';
import { findExpense } from './expense-reports.ts';
import { findWork, listedWorks } from './works/works.ts';

const SUBJECTS = {
  works: { type: 'work', find: findWork },
  bills: { type: 'bill', find: findBill },
  companies: { type: 'company', find: findCompany },
  'expense-reports': { type: 'expense_report', find: findExpense },
  files: { type: 'file', find: (c: Call) => latestOf(businessOf(c.var.organization), findFile(c)) },
} as const;

const PATH = '/:records{works|bills|expense-reports|companies|files}/:id{\\d+}/comments';

/** The record that the comments belong to. Answers 404 if the person may not open it. */
function subject(c: Call) {
  const { type, find } = SUBJECTS[c.req.param('records') as keyof typeof SUBJECTS];
  return { subject_type: type, subject_id: find(c).id };
}

async function readComment(c: Call) {
  const { body = '', mentions = [] } = await readChanges<{ body: string; mentions: string[] }>(c, {
    body: 'string',
    mentions: 'list',
  });
  if (!body.trim()) invalid('body', 'Value error, a comment needs a text');
  return { body, mentions };
}

function findOwn(c: Call) {
  const comment = businessOf(c.var.organization).comments.find(({ id }) => id === Number(c.req.param('id')));
  if (!comment) return refuse(404, 'This comment does not exist any more.');
  if (comment.author_user_id !== c.var.person.id) refuse(403, 'Only its author can change a comment.');
  return comment;
}

export const comments = new Hono<Env>()
  .get(PATH, (c) => {
    const { subject_type, subject_id } = subject(c);
    const business = businessOf(c.var.organization);
    // A company's comments include those on its works, for whoever may see these.
    const works = subject_type === 'company' && may(c, 'view_works') ? listedWorks(c) : [];
    const ofWorks = works
      .filter(({ company_ids }) => company_ids.includes(subject_id))
      .flatMap(({ id, name }) => commentsOn(business, 'work', id).map((row) => ({ ...row, subject_name: name })));
    const all = [...commentsOn(business, subject_type, subject_id), ...ofWorks];
    return c.json(all.sort((a, b) => a.at.localeCompare(b.at)));
  })
  .post(PATH, async (c) => {
    const about = subject(c);
    const { body, mentions } = await readComment(c);
    const { person, organization } = c.var;
    const business = businessOf(organization);
    const at = new Date().toISOString();
    const comment = {
      ...about,
      id: business.nextId(),
      author: person.name,
      author_user_id: person.id,
      at,
      body,
      mentions,
    };
    business.comments.push(comment);
    const named = [...organization.members.keys()].filter(({ name }) => mentions.includes(name));
    notify(business, named, { ...about, kind: 'mentioned', title: `${person.name} mentioned you`, body });
    return c.json(comment, 201);
  })
  .patch('/comments/:id{\\d+}', async (c) => c.json(Object.assign(findOwn(c), await readComment(c))))
  .delete('/comments/:id{\\d+}', (c) => {
    const { comments } = businessOf(c.var.organization);
    comments.splice(comments.indexOf(findOwn(c)), 1);
    return c.body(null, 204);
  });
