import { useRef } from 'react';
import { LinkButton, SecondaryButton } from '../../../kit/Button';
import { joinParts } from '../../../lib/formats/names';
import { pluralize } from '../../../lib/formats/plural';
import type { CompanyMatch } from '../inbox-api';
import type { SuggestionEdits } from './suggestion-edits';
import type { CompanyMatching } from './use-company-match';

const typeLabel = (type?: string | null) => (type === 'supplier' ? 'Vendor' : type === 'customer' ? 'Client' : 'Both');
const nounOf = (type?: string) => (type === 'customer' ? 'client' : type === 'both' ? 'company' : 'vendor');
const closeness = (score: number) => (score >= 1 ? 'Exact' : score >= 0.88 ? 'Close' : 'Similar');

type PanelProps = { fields: SuggestionEdits; company: CompanyMatching };

/** Says whether the company is already among the records, and offers those that it may be. */
export function CompanyMatchPanel({ fields, company }: PanelProps) {
  const { matches } = company;
  const panel = useRef<HTMLDivElement>(null);
  // The pressed button is about to go, and would take the focus with it.
  const keepFocus = () => panel.current?.focus();
  return (
    <div
      ref={panel}
      tabIndex={-1}
      aria-live="polite"
      className="text-ink-2 text-xs outline-none [overflow-wrap:anywhere]"
    >
      {matches === 'too short' && 'Enter a company name to check whether it is already in Plovrin.'}
      {matches === 'checking' && 'Checking Plovrin for this company…'}
      {Array.isArray(matches) && (
        <Matches
          matches={matches}
          fields={fields}
          onChoose={(match) => {
            keepFocus();
            company.choose(match);
          }}
          onAddAsNew={() => {
            keepFocus();
            company.addAsNew();
          }}
        />
      )}
    </div>
  );
}

const BOX = 'space-y-1.5 rounded-md px-3 py-2.5';

type MatchesProps = Pick<PanelProps, 'fields'> & {
  matches: CompanyMatch[];
  onChoose: (match: CompanyMatch) => void;
  onAddAsNew: () => void;
};

function Matches({ matches, fields, onChoose, onAddAsNew }: MatchesProps) {
  const others = matches.filter(({ id }) => id !== fields.company_id);
  const offer = (match: CompanyMatch, detail: string, action: string) => (
    <div key={match.id} className="flex items-center justify-between gap-3">
      <p className="min-w-0">
        <span className="block font-medium text-ink">{match.name}</span>
        {detail}
      </p>
      <SecondaryButton size="sm" className="tap" aria-label={`${action} ${match.name}`} onClick={() => onChoose(match)}>
        {action}
      </SecondaryButton>
    </div>
  );
  const addAsNew = (label: string) => (
    <LinkButton className="min-h-6" onClick={onAddAsNew}>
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
