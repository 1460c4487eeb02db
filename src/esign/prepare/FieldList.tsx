import { AppSelect } from '../../kit/fields/AppSelect';
import { Checkbox } from '../../kit/fields/Field';
import { joinParts } from '../../lib/formats/names';
import { FieldIcon } from '../FieldIcon';
import { findFieldType, isRequired } from '../signature-fields';
import type { RequestDocument } from '../signature-records';
import {
  changeField,
  type DraftProps,
  displayName,
  giveField,
  isFaded,
  type PlacedField,
  signerIndexOf,
} from './draft';
import { SIGNER_DOT, signerColor } from './signer-colors';

type FieldListProps = DraftProps & { documents: RequestDocument[]; onShow: (field: PlacedField) => void };

export function FieldList({ draft, onEdit, documents, onShow }: FieldListProps) {
  const signers = draft.recipients.map((row, index) => ({ value: row.key, label: displayName(row, index) }));
  return (
    <section
      aria-label="All fields"
      className="relative shrink-0 overflow-y-auto border-line max-lg:h-52 max-lg:border-b lg:w-60 lg:border-r xl:w-72"
    >
      <div className="p-4 pb-3">
        <h3 className="font-semibold text-base">All fields</h3>
        <p className="mt-1 text-ink-3 text-xs">
          Required by default. Mark any as optional before you send. Fields for the person you are assigning stay
          bright; others fade.
        </p>
      </div>
      {draft.fields.length === 0 && <p className="px-4 text-ink-2">Place a field to set whether it is required.</p>}
      <ol>
        {draft.fields.map((field, index) => {
          const signer = signerIndexOf(draft, field);
          const isOptional = !isRequired(field);
          return (
            <li
              key={field.key}
              className={`border-line border-t px-4 py-2.5 transition-opacity ${signerColor(signer)} ${
                field.key === draft.selectedKey ? 'bg-(--signer)/10' : ''
              } ${isFaded(draft, field) ? 'opacity-40 focus-within:opacity-100 hover:opacity-100' : ''}`}
            >
              <button type="button" onClick={() => onShow(field)} className="block w-full text-left">
                <span className="flex items-center gap-1.5 font-medium">
                  <span className={SIGNER_DOT} />
                  <FieldIcon type={field.field_type} />
                  {index + 1}. {findFieldType(field.field_type)?.label ?? field.field_type}
                </span>
                <span className="mt-0.5 block text-ink-2 text-xs [overflow-wrap:anywhere]">
                  {joinParts([
                    signers[signer]?.label,
                    field.label && `“${field.label}”`,
                    field.section,
                    documents.length > 1 && `Doc ${documents.findIndex(({ id }) => id === field.request_file_id) + 1}`,
                    `Page ${field.page + 1}`,
                    isOptional && 'Optional',
                  ])}
                </span>
              </button>
              <div className="mt-1.5 grid grid-cols-[minmax(0,1fr)_auto] items-center gap-x-3 gap-y-0.5">
                <label htmlFor={`signer-of-${field.key}`} className="col-span-2 text-2xs text-ink-2">
                  Signer
                </label>
                <AppSelect
                  id={`signer-of-${field.key}`}
                  size="sm"
                  value={field.recipientKey}
                  options={signers}
                  onChange={(recipientKey) => onEdit(giveField(field.key, recipientKey))}
                />
                <Checkbox
                  label="Optional"
                  checked={isOptional}
                  onChange={(optional) => onEdit(changeField(field.key, { required: !optional }))}
                />
              </div>
            </li>
          );
        })}
      </ol>
    </section>
  );
}
