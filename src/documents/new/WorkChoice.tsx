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

  function answer() {
    if (by === 'skip') return <Hint>Leave off work — attach under a company below, or save on its own.</Hint>;
    if (onRetry) return <NotLoaded what="projects" onRetry={onRetry} />;
    if (!rows) return <Hint>Finding work…</Hint>;
    if (by === 'pick') return <SearchList label="Search work" rows={rows} chosen={chosen} onChoose={choose} />;
    if (matches.length === 0) return <Hint>{noMatch('work match', partyName, 'Pick one or skip.')}</Hint>;
    return <PickList label="Closest work" rows={matches} chosen={chosen} onChoose={choose} />;
  }

  return (
    <ChoiceSection
      title="Work (optional)"
      options={{ match: 'Use match', pick: 'Pick work', skip: 'No work' }}
      by={by}
      onBy={(next) => onChange(chooseWorkBy(destination, next, matches))}
    >
      {answer()}
    </ChoiceSection>
  );
}
