import { type Dispatch, type SetStateAction, useEffect, useEffectEvent, useState } from 'react';
import { listCompanies } from '../../companies/company-api';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { listWorks } from '../../work/work-api';
import { closestByName, documentTypeLabel } from '../document-types';
import type { DocumentSuggestion } from '../suggest-document';
import { AssistantBubble, UserBubble } from './Bubbles';
import { CompanyChoice } from './CompanyChoice';
import { ContactChoice } from './ContactChoice';
import {
  type Company,
  type Destination,
  proposalText,
  proposeCompany,
  proposeWork,
  takesContact,
  type Work,
} from './destination';
import { WorkChoice } from './WorkChoice';

type WhereItGoesProps = {
  /** The suggestion, with the type that the person confirmed. */
  suggestion: DocumentSuggestion;
  destination: Destination;
  onChange: Dispatch<SetStateAction<Destination>>;
  getToken: TokenGetter | null;
  onError: (why: string) => void;
};

/** Proposes a place for the document and lets the person choose another. */
export function WhereItGoes({ suggestion, destination, onChange, getToken, onError }: WhereItGoesProps) {
  const { type, partyName } = suggestion;
  const [companies, setCompanies] = useState<Company[] | undefined>(getToken ? undefined : []);
  const [works, setWorks] = useState<Work[] | undefined>(getToken ? undefined : []);

  const takeCompanies = useEffectEvent((rows: Company[]) => {
    setCompanies(rows);
    onChange((now) => proposeCompany(now, closestByName(rows, partyName), partyName));
  });
  const takeWorks = useEffectEvent((rows: Work[]) => {
    setWorks(rows);
    onChange((now) => proposeWork(now, closestByName(rows, partyName)));
  });
  const failCompanies = useEffectEvent((failure: unknown) => {
    setCompanies([]);
    onError(describeApiError(failure));
  });
  useEffect(() => {
    if (!getToken) return;
    let isHere = true;
    const ifHere =
      <T,>(take: (answer: T) => void) =>
      (answer: T) => {
        if (isHere) take(answer);
      };
    listCompanies(getToken).then(
      ifHere((rows) => takeCompanies(rows)),
      ifHere((failure) => failCompanies(failure)),
    );
    // A project is optional, so a failed load just leaves the list empty.
    listWorks(getToken).then(
      ifHere((rows) => takeWorks(rows)),
      ifHere(() => takeWorks([])),
    );
    return () => {
      isHere = false;
    };
  }, [getToken]);

  const choice = { destination, onChange, partyName };
  const companyId = destination.company.chosen?.id;
  return (
    <>
      <UserBubble>{documentTypeLabel(type)}</UserBubble>
      <AssistantBubble mood="focused">{proposalText(type, destination, partyName)}</AssistantBubble>
      <div className="divide-y divide-line rounded-lg border border-line bg-panel">
        <WorkChoice {...choice} rows={works} matches={closestByName(works ?? [], partyName)} />
        <CompanyChoice {...choice} rows={companies} matches={closestByName(companies ?? [], partyName)} />
        {takesContact(destination) && (
          <ContactChoice
            key={companyId}
            contact={destination.contact}
            onChange={(contact) => onChange((now) => ({ ...now, isTheirs: true, contact }))}
            {...{ companyId, getToken }}
          />
        )}
      </div>
    </>
  );
}
