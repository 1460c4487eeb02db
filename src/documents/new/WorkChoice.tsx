import { ChoiceSection, Hint, NotLoaded, noMatch } from './choice-section';
import { chooseWork, chooseWorkBy, type Destination, type Work } from './destination';
import { PickList, SearchList } from './PickList';

export type ChoiceProps<Row> = {
  destination: Destination;
  onChange: (destination: Destination) => void;
  /** Undefined while loading. */
  rows: Row[] | undefined;
  /** The rows whose names are closest to `partyName`, best first. */
  matches: Row[];
  partyName: string | undefined;
  /** Given while the rows could not be loaded. */
  onRetry?: () => void;
};

export function WorkChoice({ destination, onChange, rows, matches, partyName, onRetry }: ChoiceProps<Work>) {
  const { by, chosen } = destination.work;
  const choose = (work: Work | null) => onChange(chooseWork(destination, work));
  return (
    <ChoiceSection
      title="Work (optional)"
      options={{ match: 'Use match', pick: 'Pick work', skip: 'No work' }}
      by={by}
      onBy={(next) => onChange(chooseWorkBy(destination, next, matches))}
    >
      {by === 'skip' ? (
        <Hint>Leave off work — attach under a company below, or save on its own.</Hint>
      ) : onRetry ? (
        <NotLoaded what="projects" onRetry={onRetry} />
      ) : !rows ? (
        <Hint>Finding work…</Hint>
      ) : by === 'pick' ? (
        <SearchList label="Search work" rows={rows} chosen={chosen} onChoose={choose} />
      ) : matches.length > 0 ? (
        <PickList label="Closest work" rows={matches} chosen={chosen} onChoose={choose} />
      ) : (
        <Hint>{noMatch('work match', partyName, 'Pick one or skip.')}</Hint>
      )}
    </ChoiceSection>
  );
}
