import { useEffect, useEffectEvent, useState } from 'react';
import type { FilledIn } from '../../../lib/filled-in';
import type { TokenGetter } from '../../../lib/requests/api';
import { type CompanyMatch, findCompanyMatches } from '../inbox-api';
import { asNewCompany, type SuggestionEdits, withMatch } from './suggestion-edits';

const TYPING_PAUSE_MS = 220;
const SHORTEST_NAME = 2;

/**
 * Looks the company's name up among the records, and puts a match in the fields or takes it out again. An exact match is
 * applied by itself, unless a company is chosen. Without `fields`, nothing is looked up.
 */
export function useCompanyMatch(
  fields: SuggestionEdits | undefined,
  onChange: (fields: SuggestionEdits) => void,
  getToken: TokenGetter,
) {
  const name = fields?.company_name?.trim() ?? '';
  const isTooShort = name.length < SHORTEST_NAME;
  const [answer, setAnswer] = useState<{ name: string; matches: CompanyMatch[] } | null>(null);
  const [filledIn, setFilledIn] = useState<FilledIn<SuggestionEdits>>();
  /** The name under which the person wants a new company, although there may be a match. */
  const [newName, setNewName] = useState<string>();

  function choose(match: CompanyMatch) {
    const matched = withMatch(fields ?? {}, match, filledIn);
    setFilledIn(matched.filledIn);
    onChange(matched.fields);
  }
  const drop = () => {
    setFilledIn(undefined);
    return asNewCompany(fields ?? {}, filledIn);
  };
  const take = useEffectEvent((matches: CompanyMatch[]) => {
    setAnswer({ name, matches });
    const exact = matches.find(({ score }) => score >= 1);
    if (exact && !fields?.company_id && newName !== name) choose(exact);
  });
  useEffect(() => {
    if (name.length < SHORTEST_NAME) return;
    let isWanted = true;
    const timer = setTimeout(async () => {
      setAnswer(null);
      const matches = await findCompanyMatches(name, getToken).catch(() => []);
      if (isWanted) take(matches);
    }, TYPING_PAUSE_MS);
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [name, getToken]);

  const isKnown = answer?.name.toLowerCase() === name.toLowerCase();
  return {
    matches: isTooShort ? ('too short' as const) : isKnown ? answer.matches : ('checking' as const),
    /** Until the name has been looked up, adding would create a company that may be there already. */
    isUndecided: !isTooShort && !fields?.company_id && newName !== name && answer?.name !== name,
    choose,
    rename: (company_name: string) => onChange({ ...drop(), company_name }),
    addAsNew() {
      setNewName(name);
      onChange(drop());
    },
  };
}
export type CompanyMatching = ReturnType<typeof useCompanyMatch>;
