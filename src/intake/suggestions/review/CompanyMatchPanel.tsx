import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { LinkButton, SecondaryButton } from '../../../kit/Button';
import { joinParts } from '../../../lib/formats/names';
import { pluralize } from '../../../lib/formats/plural';
import type { TokenGetter } from '../../../lib/requests/api';
import { type CompanyMatch, findCompanyMatches } from '../inbox-api';
import { asNewCompany, type SuggestionEdits, withMatch } from './suggestion-edits';

const TYPING_PAUSE_MS = 220;

type PanelProps = { fields: SuggestionEdits; getToken: TokenGetter; onChange: (fields: SuggestionEdits) => void };

/** Looks the typed name up, and applies an exact match unless a company is chosen. */
function useCompanyMatches({ fields, getToken, onChange }: PanelProps): CompanyMatch[] | 'too short' | 'checking' {
  const name = fields.company_name?.trim() ?? '';
  const key = name.length < 2 ? '' : name.toLowerCase();
  const [answer, setAnswer] = useState<{ key: string; matches: CompanyMatch[] } | null>(null);
  const take = useEffectEvent((matches: CompanyMatch[]) => {
    setAnswer({ key, matches });
    const exact = matches.find(({ score }) => score >= 1);
    if (exact && !fields.company_id) onChange(withMatch(fields, exact));
  });
  useEffect(() => {
    if (name.length < 2) return;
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
  if (!key) return 'too short';
  return answer?.key === key ? answer.matches : 'checking';
}

const typeLabel = (type?: string) => (type === 'supplier' ? 'Vendor' : type === 'customer' ? 'Client' : 'Both');
const nounOf = (type?: string) => (type === 'customer' ? 'client' : type === 'both' ? 'company' : 'vendor');
const closeness = (score: number) => (score >= 1 ? 'Exact' : score >= 0.88 ? 'Close' : 'Similar');

/** Says whether the company is already among the records, and offers those that it may be. */
export function CompanyMatchPanel(props: PanelProps) {
  const matches = useCompanyMatches(props);
  const panel = useRef<HTMLDivElement>(null);
  function choose(fields: SuggestionEdits) {
    // The pressed button is about to go, and would take the focus with it.
    panel.current?.focus();
    props.onChange(fields);
  }
  return (
    <div
      ref={panel}
      tabIndex={-1}
      aria-live="polite"
      className="text-ink-2 text-xs outline-none [overflow-wrap:anywhere]"
    >
      {matches === 'too short' && 'Enter a company name to check whether it is already in Plovrin.'}
      {matches === 'checking' && 'Checking Plovrin for this company…'}
      {Array.isArray(matches) && <Matches matches={matches} fields={props.fields} onChange={choose} />}
    </div>
  );
}

const BOX = 'space-y-1.5 rounded-md px-3 py-2.5';

function Matches({ matches, fields, onChange }: Omit<PanelProps, 'getToken'> & { matches: CompanyMatch[] }) {
  const others = matches.filter(({ id }) => id !== fields.company_id);
  const offer = (match: CompanyMatch, detail: string, action: string) => (
    <div key={match.id} className="flex items-center justify-between gap-3">
      <p className="min-w-0">
        <span className="block font-medium text-ink">{match.name}</span>
        {detail}
      </p>
      <SecondaryButton
        size="sm"
        className="tap"
        aria-label={`${action} ${match.name}`}
        onClick={() => onChange(withMatch(fields, match))}
      >
        {action}
      </SecondaryButton>
    </div>
  );
  const addAsNew = (label: string) => (
    <LinkButton className="min-h-6" onClick={() => onChange(asNewCompany(fields))}>
      {label}
    </LinkButton>
  );

  if (fields.company_id) {
    const held = {
      name: fields.company_name,
      type: fields.company_type || 'supplier',
      website: fields.company_website,
    };
    const { name, type, website } = matches.find(({ id }) => id === fields.company_id) ?? held;
    return (
      <div className={`${BOX} bg-success-soft`}>
        <p className="font-semibold text-success">In Plovrin</p>
        <p className="text-ink">{joinParts([name, typeLabel(type), website])}</p>
        {addAsNew('Add as new instead')}
        {others.length > 0 && <p>{`${pluralize(others.length, 'other close match', 'other close matches')} below`}</p>}
        {others.slice(0, 4).map((match) => offer(match, typeLabel(match.type), 'Switch'))}
      </div>
    );
  }
  if (others.length > 0) {
    return (
      <div className={`${BOX} bg-warning-soft`}>
        <p className="font-semibold text-warning">Possible match in Plovrin</p>
        <p>One click to use an existing company, or add this as new.</p>
        {others
          .slice(0, 5)
          .map((match) =>
            offer(match, joinParts([typeLabel(match.type), match.website, closeness(match.score)]), 'Use'),
          )}
        {addAsNew('Not a match — add as new company')}
      </div>
    );
  }
  return (
    <div className={`${BOX} bg-press`}>
      <p className="font-semibold text-ink">Not in Plovrin yet</p>
      <p>Add will create this as a new {nounOf(fields.company_type)}.</p>
    </div>
  );
}
