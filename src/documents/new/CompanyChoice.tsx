import { useId } from 'react';
import { COMPANY_TYPE_OPTIONS } from '../../companies/company-rules';
import { AppSelect } from '../../kit/fields/AppSelect';
import { Captioned, TextField } from '../../kit/fields/Field';
import { ChoiceSection, Hint, NotLoaded, noMatch } from './choice-section';
import { type Company, chooseCompany, chooseCompanyBy, type Destination } from './destination';
import { PickList, SearchList } from './PickList';
import type { ChoiceProps } from './WorkChoice';

const typeLabel = ({ type }: Company) => COMPANY_TYPE_OPTIONS.find(({ value }) => value === type)?.label ?? '';

export function CompanyChoice({ destination, onChange, rows, matches, partyName, onRetry }: ChoiceProps<Company>) {
  const { by, chosen } = destination.company;
  const list = {
    chosen,
    detail: typeLabel,
    onChoose: (company: Company | null) => onChange(chooseCompany(destination, company)),
  };
  return (
    <ChoiceSection
      title="Client / vendor"
      options={{ match: 'Use match', pick: 'Pick another', create: 'Create company', skip: 'Skip for now' }}
      by={by}
      onBy={(next) => onChange(chooseCompanyBy(destination, next, matches, partyName))}
      isIdle={destination.work.by !== 'skip'}
    >
      {by === 'skip' ? (
        <Hint>Leave unattached — you can link a company later.</Hint>
      ) : by === 'create' ? (
        <NewCompany
          company={destination.company}
          onChange={(company) => onChange({ ...destination, isCompanyTouched: true, company })}
        />
      ) : onRetry ? (
        <NotLoaded what="companies" onRetry={onRetry} />
      ) : !rows ? (
        <Hint>Finding companies…</Hint>
      ) : by === 'pick' ? (
        <SearchList label="Search companies" rows={rows} {...list} />
      ) : matches.length > 0 ? (
        <PickList label="Closest companies" rows={matches} {...list} />
      ) : (
        <Hint>{noMatch('match', partyName, 'Pick another or create one.')}</Hint>
      )}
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
