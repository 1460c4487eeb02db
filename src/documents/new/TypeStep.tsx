import { DOCUMENT_TYPES, type DocumentType, documentTypeLabel } from '../../contracts/document-types';
import { AssistantBubble } from './Bubbles';
import { ChoiceChip } from './choice-section';

type TypeStepProps = {
  suggested: DocumentType;
  isFromTemplate: boolean;
  type: DocumentType;
  onType: (type: DocumentType) => void;
};

/** Asks the person to confirm the document's type. */
export function TypeStep({ suggested, isFromTemplate, type, onType }: TypeStepProps) {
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
    </>
  );
}
