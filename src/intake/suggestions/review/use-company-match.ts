import { useEffect, useState } from 'react';
import { useLoad } from '../../../kit/use-load';
import type { FilledIn } from '../../../lib/filled-in';
import { isSameParty, matchParty } from '../../../lib/parties';
import type { TokenGetter } from '../../../lib/requests/api';
import { type CompanyMatch, findCompanyMatches } from '../inbox-api';
import { asNewCompany, type SuggestionEdits, withMatch } from './suggestion-edits';

const TYPING_PAUSE_MS = 220;
const SHORTEST_NAME = 2;

/** The record that is the named company for sure. Where several are, only one of that very name is taken. */
function sureMatch(matches: CompanyMatch[], name: string) {
  const sure = matches.filter((match) => match.score >= 1 || isSameParty(match.name, name));
  return sure.length > 1 ? matchParty(sure, name).match : sure[0];
}

/**
 * Looks the company's name up among the records, and puts a match in the fields or takes it out again. A sure match is
 * applied by itself, unless a company is chosen. Without `fields`, nothing is looked up.
 */
export function useCompanyMatch(
  fields: SuggestionEdits | undefined,
  onChange: (fields: SuggestionEdits) => void,
  getToken: TokenGetter,
) {
  const name = fields?.company_name?.trim() ?? '';
  /** The name that is looked up: the typed one after a pause. */
  const [asked, setAsked] = useState('');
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
  useEffect(() => {
    const timer = setTimeout(() => setAsked(name), TYPING_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [name]);
  const isTooShort = name.length < SHORTEST_NAME;
  const found = useLoad(
    asked.length < SHORTEST_NAME ? null : () => findCompanyMatches(asked, getToken),
    [asked, getToken],
    {
      onLoaded(matches) {
        const match = asked === name ? sureMatch(matches, name) : undefined;
        if (match && !fields?.company_id && newName !== name) choose(match);
      },
    },
  );
  const isKnown = asked.toLowerCase() === name.toLowerCase() && !found.loading;
  const isNew = asked === name && found.value?.length === 0;
  function lookupState() {
    if (isTooShort) return 'too short';
    if (!isKnown) return 'checking';
    return found.value ? 'done' : 'failed';
  }
  return {
    lookup: lookupState(),
    matches: found.value ?? [],
    /** Until somebody knows that the company is not there, adding could create it a second time. */
    isUndecided: !isTooShort && !fields?.company_id && newName !== name && !isNew,
    choose,
    lookAgain: found.reload,
    rename: (company_name: string) => onChange({ ...drop(), company_name }),
    addAsNew() {
      setNewName(name);
      onChange(drop());
    },
  };
}
export type CompanyMatching = ReturnType<typeof useCompanyMatch>;
