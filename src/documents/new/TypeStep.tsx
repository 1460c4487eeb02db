import { DOCUMENT_TYPES, type DocumentType, documentTypeLabel } from '../../contracts/document-types';
import { PrimaryButton } from '../../kit/Button';
import { AssistantBubble, AssistantChoiceRow } from './Bubbles';
import { ChoiceChip } from './choice-section';

/** The types that have a flow of their own. */
export type ContinuedType = Exclude<DocumentType, 'other'>;

const CONTINUE_LABELS: Record<ContinuedType, string> = {
  ar_contract: 'Continue to client',
  ap_contract: 'Continue to vendor',
  bill: 'Continue to bill',
  receipt: 'Continue to expense',
};

type TypeStepProps = {
  suggested: DocumentType;
  isFromTemplate: boolean;
  type: DocumentType;
  onType: (type: DocumentType) => void;
  onContinue: () => void;
  /** With `onHandOn`, a type that has a flow of its own goes on there. */
  onHandOn?: (type: ContinuedType) => void;
};

/** Asks the person to confirm the document's type. */
export function TypeStep({ suggested, isFromTemplate, type, onType, onContinue, onHandOn }: TypeStepProps) {
  let question = 'What kind of document is this?';
  if (isFromTemplate) question = 'Started from a template — confirm the type.';
  else if (suggested !== 'other') {
    question = `Suggested: ${documentTypeLabel(suggested)}. Change it if that’s wrong.`;
  }
  return (
    <>
      <AssistantBubble mood={suggested === 'other' ? 'idea' : 'surprised'}>{question}</AssistantBubble>
      <div className="grid gap-2 sm:grid-cols-2 sm:*:last:col-span-2">
        {DOCUMENT_TYPES.map(({ id, label, hint }) => (
          <ChoiceChip
            key={id}
            label={label}
            detail={hint}
            badge={id === suggested ? 'Suggested' : undefined}
            selected={id === type}
            onClick={() => onType(id)}
          />
        ))}
      </div>
      <AssistantChoiceRow>
        {onHandOn && type !== 'other' ? (
          <PrimaryButton onClick={() => onHandOn(type)}>{CONTINUE_LABELS[type]}</PrimaryButton>
        ) : (
          <PrimaryButton onClick={onContinue}>Continue</PrimaryButton>
        )}
      </AssistantChoiceRow>
    </>
  );
}
