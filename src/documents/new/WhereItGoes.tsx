import type { Dispatch, SetStateAction } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { listCompanies } from '../../companies/company-list';
import type { DocumentSuggestion } from '../../contracts/classify-document';
import { closestByName, documentTypeLabel } from '../../contracts/document-types';
import { PrimaryButton } from '../../kit/Button';
import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { emptyIfForbidden } from '../../lib/requests/api-error';
import { may } from '../../state/roles';
import { listWorks } from '../../work/work-list';
import { AssistantBubble, AssistantChoiceRow, UserBubble } from './Bubbles';
import { CompanyChoice } from './CompanyChoice';
import { ContactChoice } from './ContactChoice';
import { type Destination, isComplete, proposalText, proposeCompany, proposeWork, takesContact } from './destination';
import { WorkChoice } from './WorkChoice';

type WhereItGoesProps = {
  /** The suggestion, with the type that the person confirmed. */
  suggestion: DocumentSuggestion;
  destination: Destination;
  onChange: Dispatch<SetStateAction<Destination>>;
  getToken: TokenGetter | null;
  /** Sets the dialog's error line. An empty text clears it. */
  onError: (why: string) => void;
  onCreate: () => void;
};

/** Proposes a place for the document and lets the person choose another. */
export function WhereItGoes({ suggestion, destination, onChange, getToken, onError, onCreate }: WhereItGoesProps) {
  const { type, partyName } = suggestion;
  const { me } = useAuth();
  const mayAddCompany = !me || may('manage_companies', me.user);
  const companyList = useLoad(getToken && (() => listCompanies(getToken).catch(emptyIfForbidden)), [getToken], {
    onLoaded: (rows) => onChange((now) => proposeCompany(now, rows, mayAddCompany, partyName)),
    onFailed: onError,
  });
  const workList = useLoad(getToken && (() => listWorks(getToken)), [getToken], {
    onLoaded: (rows) => onChange((now) => proposeWork(now, rows, partyName)),
  });
  const companies = companyList.loading ? undefined : (companyList.value ?? []);
  const works = workList.loading ? undefined : (workList.value ?? []);

  const retry = () => {
    onError('');
    companyList.reload();
  };

  return (
    <>
      <UserBubble>{documentTypeLabel(type)}</UserBubble>
      <AssistantBubble mood="focused">{proposalText(type, destination, partyName)}</AssistantBubble>
      <div className="divide-y divide-line rounded-lg border border-line bg-panel">
        <WorkChoice
          destination={destination}
          onChange={onChange}
          partyName={partyName}
          rows={works}
          matches={closestByName(works ?? [], partyName)}
          onRetry={workList.error ? workList.reload : undefined}
        />
        <CompanyChoice
          destination={destination}
          onChange={onChange}
          partyName={partyName}
          rows={companies}
          matches={closestByName(companies ?? [], partyName)}
          mayCreate={mayAddCompany}
          onRetry={companyList.error ? retry : undefined}
        />
        {mayAddCompany && takesContact(destination) && (
          <ContactChoice
            contact={destination.contact}
            onChange={(contact) => onChange((now) => ({ ...now, isCompanyTouched: true, contact }))}
          />
        )}
      </div>
      <AssistantChoiceRow>
        <PrimaryButton disabled={!isComplete(destination)} onClick={onCreate}>
          Create document
        </PrimaryButton>
      </AssistantChoiceRow>
    </>
  );
}
