import { answerLost, callLink, type LinkCall } from '../../lib/requests/link-call';
import { linkStateOf, type NegotiateLinkAnswer, type NegotiateLinkState } from '../review-records';

export const linkPath = (token: string, path = '') => `/negotiate-links/${encodeURIComponent(token)}${path}`;

export const askLink = async <Answer>(path: string, call: LinkCall): Promise<Answer> =>
  (await callLink(path, call)).json().catch(answerLost);

export const askReview = async (path: string, call: LinkCall): Promise<NegotiateLinkState> =>
  linkStateOf(await askLink<NegotiateLinkAnswer>(path, call));

export const readNegotiateLink = (token: string) =>
  askReview(linkPath(token), { failureText: 'Link not valid', blankText: 'This link is not valid' });
