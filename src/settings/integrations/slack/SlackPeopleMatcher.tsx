/*
 * Lists the members with their Slack links and lets a person link or unlink them. Each request
 * first checks that the member's link is still the one on screen, then hands the status from the
 * server's answer to the parent, which passes it back as new props. The list itself therefore
 * keeps no copy of the links. Its own state is the set of members with a request under way, which
 * turns off the matching buttons. Slack people for the pickers are loaded separately, so
 * suggestions can be used before that load is done.
 */
import { useState } from 'react';
import {
  getSlackPeople,
  getSlackStatus,
  linkSlackPerson,
  type SlackPerson,
  type SlackPersonLink,
  type SlackStatus,
  unlinkSlackPerson,
} from '../../../connections/slack/slack-api';
import { PrimaryButton, SecondaryButton } from '../../../kit/Button';
import { AppSelect } from '../../../kit/fields/AppSelect';
import { useLoad } from '../../../kit/use-load';
import { joinParts } from '../../../lib/formats/names';
import type { TokenGetter } from '../../../lib/requests/api';
import { asShown } from '../../../lib/requests/same-record';
import { failed, type Outcome, ok } from '../outcome';

/**
 * Passed on whole to the helpers below, so that they check against the same `status` the person
 * was looking at.
 */
type SlackPeopleMatcherProps = {
  status: SlackStatus;
  getToken: TokenGetter;
  onStatus: (status: SlackStatus) => void;
  onNotice: (notice?: Outcome) => void;
};

/**
 * `false` counts as 0 and `true` as 1: an unlinked Zoe against a linked Al gives 0 - 1 = -1, so
 * Zoe comes first. Equal states give 0, and the names decide.
 */
const missingFirst = (a: SlackPersonLink, b: SlackPersonLink) =>
  Number(Boolean(a.slack)) - Number(Boolean(b.slack)) || a.name.localeCompare(b.name);

/** Fails if a colleague has said meanwhile who the member is in Slack, and shows it. */
const demandSameLink = ({ user_id, name }: SlackPersonLink, { status, getToken, onStatus }: SlackPeopleMatcherProps) =>
  asShown({
    shown: status,
    read: () => getSlackStatus(getToken),
    // Only this member's Slack id is compared, and it is `undefined` without a link. A change to
    // another member does not get in the way.
    sees: ({ people }) => people.find((one) => one.user_id === user_id)?.slack?.slack_user_id,
    show: onStatus,
    what: `The Slack link of ${name}`,
  });

async function linkMember(member: SlackPersonLink, { slack_user_id }: SlackPerson, props: SlackPeopleMatcherProps) {
  // The check has to come before the request, or a link that a colleague has just made could be
  // replaced unseen.
  await demandSameLink(member, props);
  props.onStatus(await linkSlackPerson(member.user_id, slack_user_id, props.getToken));
}

/** Links the members one after the other, and stops at the first failure. */
async function linkSuggested(members: SlackPersonLink[], props: SlackPeopleMatcherProps) {
  // `props` keeps the status from the click for the whole run. That works because each check looks
  // at one member, whom the earlier rounds have not touched. Members linked before a failure stay
  // linked, as their status has been passed on already.
  for (const member of members) if (member.suggestion) await linkMember(member, member.suggestion, props);
  // Reached only if no link failed. The caller passes members with a suggestion, so the count
  // matches the links made.
  return ok(`Linked ${members.length} people to Slack.`);
}

export function SlackPeopleMatcher(props: SlackPeopleMatcherProps) {
  const { getToken, onStatus, onNotice } = props;
  const { people } = props.status;
  // Loaded once for all rows, and again if the token getter changes.
  const inSlack = useLoad(() => getSlackPeople(getToken), [getToken]);
  /** The user ids of the members whose request is under way. */
  const [atWork, setAtWork] = useState<number[]>([]);
  // `sort` works in place, so it gets a copy; `people` belongs to the status that the parent
  // holds.
  const members = [...people].sort(missingFirst);
  // The filter keeps the sorted order, so "link them all" goes down the list by name.
  const suggested = members.filter(({ slack, suggestion }) => !slack && suggestion);
  // Each Slack person can be offered once. Unlinked members add `undefined` to the set, which
  // matches no Slack id.
  const taken = new Set(people.map(({ slack }) => slack?.slack_user_id));
  // Stays undefined while loading, which the rows show as such. After an error it is an empty
  // list, so the rows stop saying that they are loading.
  const candidates = (inSlack.error ? [] : inSlack.value)?.filter(({ slack_user_id }) => !taken.has(slack_user_id));

  // Turns a failure into a notice, so the last step still runs and the rows are freed again.
  async function work(on: SlackPersonLink[], attempt: string, action: () => Promise<Outcome | undefined>) {
    const ids = on.map(({ user_id }) => user_id);
    // The updater form matters, because links of different members can be under way together: each
    // adds and removes its own ids without losing the others.
    setAtWork((now) => [...now, ...ids]);
    onNotice(await action().catch(failed(attempt)));
    setAtWork((now) => now.filter((id) => !ids.includes(id)));
  }
  const link = (member: SlackPersonLink, person: SlackPerson) =>
    work([member], `Could not link ${member.name}`, async () => {
      await linkMember(member, person, props);
      return ok(`Linked ${member.name} to ${person.name} in Slack.`);
    });
  // Offered just for links made by hand. It returns no notice, which clears the one shown before;
  // the row itself shows the result.
  const unlink = (member: SlackPersonLink) =>
    work([member], `Could not unlink ${member.name}`, async () => {
      await demandSameLink(member, props);
      onStatus(await unlinkSlackPerson(member.user_id, getToken));
      return undefined;
    });

  return (
    <div>
      {suggested.length > 1 && (
        <div className="mb-2 flex flex-wrap items-center justify-between gap-2 rounded-md bg-violet-soft px-3 py-2.5 text-ink">
          <p>{suggested.length} people look like someone in Slack. Check the suggestions below, or link them all.</p>
          <PrimaryButton
            size="sm"
            className="tap"
            disabled={atWork.length > 0}
            onClick={() => work(suggested, 'Could not link everyone', () => linkSuggested(suggested, props))}
          >
            Link all suggested ({suggested.length})
          </PrimaryButton>
        </div>
      )}
      <ul aria-label="Who is who in Slack" className="-mb-3 divide-y divide-line [overflow-wrap:anywhere]">
        {members.map((member) => (
          <li key={member.user_id} className="grid gap-x-4 gap-y-2 py-3 sm:grid-cols-[2fr_3fr]">
            <div>
              <p className="font-medium text-ink">{member.name}</p>
              <p className="text-ink-3 text-xs">{member.email}</p>
            </div>
            {member.slack ? (
              <div className="flex items-center justify-between gap-3">
                <p>{linkedLine(member, member.slack)}</p>
                {member.by_hand && (
                  <SecondaryButton
                    size="sm"
                    className="tap"
                    disabled={atWork.includes(member.user_id)}
                    onClick={() => unlink(member)}
                  >
                    Unlink
                  </SecondaryButton>
                )}
              </div>
            ) : (
              <MissingMember
                member={member}
                candidates={candidates}
                atWork={atWork}
                onLink={(person) => link(member, person)}
              />
            )}
          </li>
        ))}
      </ul>
    </div>
  );
}

/**
 * The Slack email is added when it differs from the member's. The member's is put in lower case
 * first, so capitals alone do not make a difference.
 */
const linkedLine = ({ email, by_hand }: SlackPersonLink, slack: SlackPerson) =>
  joinParts([
    `In Slack as ${slack.name}`,
    slack.email !== email?.toLowerCase() && slack.email,
    by_hand ? 'linked by hand' : 'same email',
  ]);

type MissingMemberProps = {
  member: SlackPersonLink;
  /** Undefined until the Slack people are loaded. */
  candidates?: SlackPerson[];
  /**
   * The whole list rather than a flag: the suggestion button waits for work on any member, the
   * picker below it only for this one.
   */
  atWork: number[];
  onLink: (person: SlackPerson) => void;
};

/**
 * One row for a member without a Slack link: the suggestion, if there is one, and a picker for
 * anybody else. Both ways end in `onLink`.
 */
function MissingMember({ member: { user_id, name, suggestion }, candidates, atWork, onLink }: MissingMemberProps) {
  const [chosenId, setChosenId] = useState('');
  // Looked up in each render rather than stored. If the chosen person is linked to another member
  // meanwhile, they drop out of `candidates`, and the Link button turns off.
  const chosen = candidates?.find(({ slack_user_id }) => slack_user_id === chosenId);
  const isAtWork = atWork.includes(user_id);
  const invitation = suggestion ? 'Or choose someone else…' : 'Choose someone in Slack…';
  // Empty during loading, when the picker is off anyway. The email tells apart people with the
  // same name.
  const options = (candidates ?? []).map((person) => ({
    value: person.slack_user_id,
    label: person.email ? `${person.name} (${person.email})` : person.name,
  }));
  return (
    <div className="min-w-0 space-y-2">
      {suggestion ? (
        <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-2">
          <div>
            <p className="text-ink">{joinParts([`Suggested: ${suggestion.name}`, suggestion.email])}</p>
            <p className="text-ink-3 text-xs">{suggestion.reason}</p>
          </div>
          <PrimaryButton
            size="sm"
            className="tap max-w-full"
            disabled={atWork.length > 0}
            onClick={() => onLink(suggestion)}
          >
            <span className="truncate">Link to {suggestion.name}</span>
          </PrimaryButton>
        </div>
      ) : (
        <p>Not found in Slack.</p>
      )}
      <div className="flex items-center gap-2">
        <AppSelect
          aria-label={`Who ${name} is in Slack`}
          size="sm"
          className="w-full min-w-0"
          placeholder={candidates ? invitation : 'Loading Slack people…'}
          disabled={!candidates || isAtWork}
          options={options}
          value={chosenId}
          onChange={setChosenId}
        />
        <SecondaryButton
          size="sm"
          className="tap"
          aria-label={`Link ${name}`}
          disabled={!chosen || isAtWork}
          onClick={() => chosen && onLink(chosen)}
        >
          Link
        </SecondaryButton>
      </div>
    </div>
  );
}
