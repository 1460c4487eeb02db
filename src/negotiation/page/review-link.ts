import { answerLost, callLink, type LinkCall } from '../../lib/requests/link-call';
import type { NegotiateLinkState } from '../review-records';

export const linkPath = (token: string, path = '') => `/negotiate-links/${encodeURIComponent(token)}${path}`;

export const askLink = async <Answer = NegotiateLinkState>(path: string, call: LinkCall): Promise<Answer> =>
  (await callLink(path, call)).json().catch(answerLost);

export const readNegotiateLink = (token: string) =>
  askLink(linkPath(token), { failureText: 'Link not valid', blankText: 'This link is not valid' });
