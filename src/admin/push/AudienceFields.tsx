/*
 * Renders the choice of who gets a push: one person, an organization or everyone, and on which
 * platforms. The choice itself belongs to the parent, which receives each change as a partial
 * object through onChange; only the search text and its results are kept here. Typed text goes
 * through a delayed search, and picking a result replaces the search field with the chosen
 * organization.
 */
import { useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { SecondaryButton } from '../../kit/Button';
import { Checkbox, TextField } from '../../kit/fields/Field';
import { RadioGroup } from '../../kit/fields/RadioGroup';
import type { TokenGetter } from '../../lib/requests/api';
import { type FoundOrganization, searchOrganizations } from './push-api';
import { type AudienceChoice, PUSH_PLATFORMS, PUSH_TARGETS } from './push-notice';

/**
 * Milliseconds without typing before a search is sent.
 */
const SEARCH_PAUSE = 250;
const LEGEND = 'mb-1.5 font-medium text-xs';

/**
 * Typing "ac" and then "acm" within the pause clears the first timer, so only "acm" is asked for.
 * The previous results stay on show until the new answer arrives. A getToken that changed identity
 * on every render would restart the pause each time.
 */
function useOrganizationSearch(text: string, getToken: TokenGetter) {
  const [found, setFound] = useState<FoundOrganization[]>([]);
  useEffect(() => {
    // Empty text drops the old results at once and asks the server nothing.
    if (!text) return setFound([]);
    let isCurrent = true;
    const timer = setTimeout(async () => {
      // A failed search looks the same as one that found nothing; no error is shown.
      const answer = await searchOrganizations(text, getToken).catch(() => []);
      if (isCurrent) setFound(answer);
    }, SEARCH_PAUSE);
    // Clearing the timer stops a request that has not started, and the flag discards the answer of
    // one that has. Without the flag, a slow answer for older text could overwrite a newer one.
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [text, getToken]);
  return found;
}

type AudienceFieldsProps = {
  choice: AudienceChoice;
  /**
   * Gets only the fields that change; the parent has to merge them into the rest of the choice.
   */
  onChange: (changes: Partial<AudienceChoice>) => void;
  getToken: TokenGetter;
};

export function AudienceFields({ choice, onChange, getToken }: AudienceFieldsProps) {
  // Switching the target leaves the e-mail and the organization in the choice, so they are still
  // there on switching back.
  const { target, email, organization, platforms } = choice;
  const [search, setSearch] = useState('');
  const searchField = useRef<HTMLInputElement>(null);
  const changeButton = useRef<HTMLButtonElement>(null);
  const isSearching = target === 'organization' && !organization;
  // Passing empty text while no search is on show clears the results. The typed text itself
  // survives a pick, so pressing "Change" brings it back and searches for it again.
  const found = useOrganizationSearch(isSearching ? search.trim() : '', getToken);
  /** The search field and "Change" replace each other, so the one that appears takes the focus. */
  function choose(next: FoundOrganization | null) {
    // The parent's update must be rendered before the next line runs. Otherwise the element that
    // is to take the focus does not exist yet and its ref is null.
    flushSync(() => onChange({ organization: next }));
    (next ? changeButton : searchField).current?.focus();
  }
  return (
    <>
      <RadioGroup
        inline
        label="Send to"
        options={PUSH_TARGETS}
        value={target}
        onChange={(target) => onChange({ target })}
      />
      {target === 'user' && (
        <TextField
          type="email"
          label="Email"
          placeholder="name@example.com"
          value={email}
          onChange={(event) => onChange({ email: event.target.value })}
        />
      )}
      {isSearching && (
        <div>
          <TextField
            ref={searchField}
            label="Organization"
            placeholder="Search by name"
            autoComplete="off"
            value={search}
            onChange={(event) => setSearch(event.target.value)}
          />
          {found.length > 0 && (
            <ul
              aria-label="Organizations"
              className="mt-1.5 max-h-48 overflow-y-auto rounded-md border border-line p-1"
            >
              {found.map((one) => (
                <li key={one.id}>
                  <button
                    type="button"
                    onClick={() => choose(one)}
                    className="flex min-h-8 w-full items-center gap-3 rounded-md px-2 text-left -outline-offset-2 hover:bg-hover"
                  >
                    <OrganizationName {...one} />
                  </button>
                </li>
              ))}
            </ul>
          )}
        </div>
      )}
      {target === 'organization' && organization && (
        <fieldset className="min-w-0">
          <legend className={LEGEND}>Organization</legend>
          <div className="flex min-h-9 items-center gap-3 rounded-md border border-line pr-1.5 pl-3">
            <OrganizationName {...organization} />
            <SecondaryButton size="sm" className="tap" ref={changeButton} onClick={() => choose(null)}>
              Change
            </SecondaryButton>
          </div>
        </fieldset>
      )}
      <fieldset>
        <legend className={LEGEND}>Platforms</legend>
        <div className="flex flex-wrap gap-x-5">
          {PUSH_PLATFORMS.map(({ value, label }) => (
            <Checkbox
              key={value}
              label={label}
              checked={platforms.includes(value)}
              onChange={(isTicked) =>
                onChange({ platforms: isTicked ? [...platforms, value] : platforms.filter((one) => one !== value) })
              }
            />
          ))}
        </div>
        {platforms.length === 0 && <p className="mt-1.5 text-danger text-xs">Choose at least one platform.</p>}
      </fieldset>
    </>
  );
}

/**
 * Shared by the results and the chosen organization. The explicit space keeps the name and the
 * count apart when the text is read without its layout.
 */
const OrganizationName = ({ name, members }: FoundOrganization) => (
  <>
    <span className="min-w-0 flex-1 font-medium [overflow-wrap:anywhere]">{name}</span>{' '}
    <span className="figures shrink-0 text-ink-3 text-xs">{members} members</span>
  </>
);
