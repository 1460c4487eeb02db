import { useId } from 'react';
import { COMPANY_TYPE_OPTIONS } from '../../companies/company-rules';
import { AppSelect } from '../../kit/fields/AppSelect';
import { Captioned, TextField } from '../../kit/fields/Field';
import { ChoiceSection, Hint, NotLoaded, noMatch } from './choice-section';
import { type Company, chooseCompany, chooseCompanyBy, type Destination } from './destination';
import { PickList, SearchList } from './PickList';
import type { ChoiceProps } from './WorkChoice';

const typeLabel = ({ type }: Company) => COMPANY_TYPE_OPTIONS.find(({ value }) => value === type)?.label ?? '';

type CompanyChoiceProps = ChoiceProps<Company> & { mayCreate: boolean };

export function CompanyChoice({
  destination,
  onChange,
  rows,
  matches,
  partyName,
  mayCreate,
  onRetry,
}: CompanyChoiceProps) {
  const { by, chosen } = destination.company;
  const choose = (company: Company | null) => onChange(chooseCompany(destination, company));

  function answer() {
    if (by === 'skip') return <Hint>Leave unattached — you can link a company later.</Hint>;
    if (by === 'create') {
      return (
        <NewCompany
          company={destination.company}
          onChange={(company) => onChange({ ...destination, isCompanyTouched: true, company })}
        />
      );
    }
    if (onRetry) return <NotLoaded what="companies" onRetry={onRetry} />;
    if (!rows) return <Hint>Finding companies…</Hint>;
    if (by === 'pick') {
      return <SearchList label="Search companies" rows={rows} chosen={chosen} detail={typeLabel} onChoose={choose} />;
    }
    if (matches.length === 0) {
      return <Hint>{noMatch('match', partyName, `Pick another or ${mayCreate ? 'create one' : 'skip'}.`)}</Hint>;
    }
    return <PickList label="Closest companies" rows={matches} chosen={chosen} detail={typeLabel} onChoose={choose} />;
  }

  return (
    <ChoiceSection
      title="Client / vendor"
      options={{
        match: 'Use match',
        pick: 'Pick another',
        ...(mayCreate && { create: 'Create company' }),
        skip: 'Skip for now',
      }}
      by={by}
      onBy={(next) => onChange(chooseCompanyBy(destination, next, matches, partyName))}
      isIdle={destination.work.by !== 'skip'}
    >
      {answer()}
    </ChoiceSection>
  );
}

type NewCompanyProps = { company: Destination['company']; onChange: (company: Destination['company']) => void };

function NewCompany({ company, onChange }: NewCompanyProps) {
  const typeId = useId();
  return (
    <div className="grid gap-3 sm:grid-cols-[minmax(0,1fr)_9rem]">
      <TextField
        label="Company name"
        autoComplete="off"
        value={company.newName}
        onChange={(event) => onChange({ ...company, newName: event.target.value })}
      />
      <Captioned id={typeId} label="Type">
        <AppSelect
          id={typeId}
          value={company.newType}
          options={COMPANY_TYPE_OPTIONS}
          onChange={(newType) => onChange({ ...company, newType })}
        />
      </Captioned>
    </div>
  );
}
