import { readFileSync } from 'node:fs';
import type { Page } from './measure.ts';

/** Joins lists from the folder beside this file. Each names one source file or package a line. */
const lists = (...names: string[]) =>
  names.flatMap((name) => readFileSync(`${import.meta.dirname}/lists/${name}.txt`, 'utf8').match(/\S+/g) ?? []);

/** The pages whose first load is watched. A page opened from a link takes "every-page" and a list of its own. */
export const PAGES: Page[] = [
  {
    name: 'sign-in',
    html: 'login/index.html',
    routes: ['src/pages/session.tsx', 'src/pages/login.tsx'],
    budget: 128,
    sources: lists('every-page', 'session', 'sign-in'),
  },
  {
    name: 'home',
    html: 'app/index.html',
    routes: ['src/pages/session.tsx', 'src/pages/app.tsx'],
    awaits: ['src/workspace/workspace.client.tsx'],
    budget: 227,
    sources: lists('every-page', 'session', 'home'),
  },
  {
    name: 'signing, its frame',
    html: 'sign/_/index.html',
    routes: ['src/pages/sign.tsx'],
    budget: 118,
    sources: lists('every-page', 'link-page', 'signing-frame'),
  },
  {
    name: 'signing, with its body',
    html: 'sign/_/index.html',
    routes: ['src/pages/sign.tsx'],
    awaits: ['src/esign/signing/SigningBody.tsx'],
    budget: 142,
    sources: lists('every-page', 'link-page', 'signing-frame', 'signing-body'),
  },
  {
    name: 'review, its frame',
    html: 'negotiate/_/index.html',
    routes: ['src/pages/session.tsx', 'src/pages/negotiate.tsx'],
    budget: 123,
    sources: lists('every-page', 'link-page', 'review-frame'),
  },
  {
    name: 'review, with its body',
    html: 'negotiate/_/index.html',
    routes: ['src/pages/session.tsx', 'src/pages/negotiate.tsx'],
    awaits: ['src/negotiation/page/ReviewBody.tsx'],
    budget: 142,
    sources: lists('every-page', 'link-page', 'review-frame', 'review-body'),
  },
  {
    name: 'bill, its frame',
    html: 'bill/_/index.html',
    routes: ['src/pages/session.tsx', 'src/pages/bill.tsx'],
    budget: 124,
    sources: lists('every-page', 'link-page', 'bill-frame'),
  },
  {
    name: 'bill, with its body',
    html: 'bill/_/index.html',
    routes: ['src/pages/session.tsx', 'src/pages/bill.tsx'],
    awaits: ['src/bill-link/BillLinkBody.tsx'],
    budget: 143,
    sources: lists('every-page', 'link-page', 'bill-frame', 'bill-body'),
  },
];
