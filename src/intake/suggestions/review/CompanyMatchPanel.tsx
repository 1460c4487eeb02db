/*
 * Shows below the name field how the search for a company stands: a prompt, a progress note or a
 * box with the result. The box depends on whether a record is linked, whether others come close
 * and whether the check failed. No company state is kept here, since the buttons call functions of
 * `company` and the new props bring the next view. Each button's action goes through `onPress`,
 * which moves the focus to the panel before acting.
 */
import { useRef } from 'react';
import { LinkButton, SecondaryButton } from '../../../kit/Button';
import { joinParts } from '../../../lib/formats/names';
import { pluralize } from '../../../lib/formats/plural';
import type { CompanyMatch } from '../inbox-api';
import type { SuggestionEdits } from './suggestion-edits';
import type { CompanyMatching } from './use-company-match';

/**
 * A missing or unfamiliar type reads as "Both" here, whereas `nounOf` falls back to "vendor".
 */
const typeLabel = (type?: string | null) => (type === 'supplier' ? 'Vendor' : type === 'customer' ? 'Client' : 'Both');
const nounOf = (type?: string) => (type === 'customer' ? 'client' : type === 'both' ? 'company' : 'vendor');
/**
 * The thresholds are tested from the top: 1 is "Exact", 0.9 is "Close" and 0.87 is "Similar".
 */
const closeness = (score: number) => (score >= 1 ? 'Exact' : score >= 0.88 ? 'Close' : 'Similar');

type PanelProps = { fields: SuggestionEdits; company: CompanyMatching };

/** Says whether the company is already among the records, and offers those that it may be. */
export function CompanyMatchPanel({ fields, company }: PanelProps) {
  const { lookup } = company;
  // The outer element stays in place while its content changes, so it can hold the focus and
  // announce the news. Its `tabIndex` of -1 allows focus from code without adding a stop for the
  // Tab key.
  const panel = useRef<HTMLDivElement>(null);
  return (
    <div
      ref={panel}
      tabIndex={-1}
      aria-live="polite"
      className="text-ink-2 text-xs outline-none [overflow-wrap:anywhere]"
    >
      {lookup === 'too short' && 'Enter a company name to check whether it is already in Plovrin.'}
      {lookup === 'checking' && 'Checking Plovrin for this company…'}
      {(lookup === 'done' || lookup === 'failed') && (
        <Matches
          fields={fields}
          company={company}
          onPress={(act) => {
            // The pressed button is about to go, and would take the focus with it.
            panel.current?.focus();
            act();
          }}
        />
      )}
    </div>
  );
}

const BOX = 'space-y-1.5 rounded-md px-3 py-2.5';

type MatchesProps = PanelProps & { onPress: (act: () => void) => void };

/**
 * The order of the returns sets the priority: a linked company comes first, even after a failed
 * check, then possible matches or the failure, and last the plain statement that nothing was
 * found.
 */
function Matches({ fields, company, onPress }: MatchesProps) {
  const { matches } = company;
  const isUnknown = company.lookup === 'failed';
  // The linked company has its own line, so it is not offered again. Without a link, all matches
  // remain.
  const others = matches.filter(({ id }) => id !== fields.company_id);
  // The label names the company as well, because several buttons with the same word would sound
  // alike in a screen reader.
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
        onClick={() => onPress(() => company.choose(match))}
      >
        {action}
      </SecondaryButton>
    </div>
  );
  const link = (label: string, act: () => void) => (
    <LinkButton className="min-h-6" onClick={() => onPress(act)}>
      {label}
    </LinkButton>
  );
  const newText = <p>Add will create this as a new {nounOf(fields.company_type)}.</p>;

  if (fields.company_id) {
    // The linked record may be absent from the matches, for example after a failed check. The
    // form's own fields then describe it.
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
        {link('Add as new instead', company.addAsNew)}
        {others.length > 0 && <p>{`${pluralize(others.length, 'other close match', 'other close matches')} below`}</p>}
        {others.slice(0, 4).map((match) => offer(match, typeLabel(match.type), 'Switch'))}
      </div>
    );
  }
  // A failed check belongs here even without matches, because it says nothing about whether the
  // company exists. Adding as new is a link while the choice is undecided, and a plain statement
  // afterwards.
  if (others.length > 0 || isUnknown) {
    return (
      <div className={`${BOX} bg-warning-soft`}>
        <p className="font-semibold text-warning">
          {isUnknown ? 'Nobody could check whether it is in Plovrin' : 'Possible match in Plovrin'}
        </p>
        <p>
          {isUnknown
            ? link('Check again', company.lookAgain)
            : 'One click to use an existing company, or add this as new.'}
        </p>
        {others
          .slice(0, 5)
          .map((match) =>
            offer(match, joinParts([typeLabel(match.type), match.website, closeness(match.score)]), 'Use'),
          )}
        {company.isUndecided
          ? link(isUnknown ? 'Add as new company' : 'Not a match — add as new company', company.addAsNew)
          : newText}
      </div>
    );
  }
  // Reached only when the check succeeded, no company is linked and nothing came close, so there
  // is nothing to choose.
  return (
    <div className={`${BOX} bg-press`}>
      <p className="font-semibold text-ink">Not in Plovrin yet</p>
      {newText}
    </div>
  );
}
