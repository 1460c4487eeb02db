import { SecondaryButton } from '../../kit/Button';
import { FieldIcon } from '../FieldIcon';
import { type FieldType, SIGNATURE_FIELDS } from '../signature-fields';
import { type DraftProps, displayName, giveField, givenName, set } from './draft';
import { SIGNER_DOT, signerColor } from './signer-colors';

const CAPTION = 'w-14 shrink-0 font-medium text-ink-2 text-xs max-sm:w-full';

export function FieldsToolbar({ draft, onEdit, onPlace }: DraftProps & { onPlace: (type: FieldType) => void }) {
  const { recipients, fields, activeKey, selectedKey, pressedKey } = draft;
  const pressed = fields.find(({ key }) => key === selectedKey && key === pressedKey);
  const active = recipients.find(({ key }) => key === activeKey);
  return (
    <div className="grid shrink-0 grid-cols-1 gap-2 border-line border-b px-4 py-3">
      <div className="flex flex-wrap items-center gap-1.5">
        <span className={CAPTION}>Assign to</span>
        {recipients.map((recipient, index) => {
          const name = displayName(recipient, index);
          const gift = pressed?.recipientKey === recipient.key ? undefined : pressed;
          const isActive = recipient.key === activeKey;
          return (
            <button
              key={recipient.key}
              type="button"
              aria-pressed={isActive}
              title={gift ? `Give selected field to ${name}` : `Place new fields for ${name}`}
              onClick={() => onEdit(gift ? giveField(gift.key, recipient.key) : set({ activeKey: recipient.key }))}
              className={`relative flex h-8 max-w-full items-center gap-1.5 rounded-full border px-3 font-medium transition-colors ${signerColor(index)} ${
                isActive
                  ? 'border-(--signer) bg-(--signer)/15 ring-(--signer)/30 ring-2'
                  : 'border-edge text-ink-2 hover:bg-hover'
              }`}
            >
              <span className={SIGNER_DOT} />
              <span className="max-w-48 truncate">{name}</span>
              <span className="figures text-ink-2 text-xs">
                {fields.filter(({ recipientKey }) => recipientKey === recipient.key).length}
              </span>
              {/* The tag takes no room in the toolbar: a row that wraps anew would move the pages under a drag. */}
              {gift && (
                <span className="absolute -top-2 right-1 rounded-xs bg-invert px-1 text-2xs text-on-invert">Give</span>
              )}
            </button>
          );
        })}
      </div>
      <div className="flex flex-wrap items-center gap-1.5">
        <span className={CAPTION}>Fields</span>
        {SIGNATURE_FIELDS.map(({ id, label }) => (
          <SecondaryButton
            key={id}
            draggable
            onDragStart={({ dataTransfer }) => dataTransfer.setData('field', id)}
            onClick={() => onPlace(id)}
          >
            <FieldIcon type={id} />
            {label}
          </SecondaryButton>
        ))}
      </div>
      {/* The two hints share one place, so that selecting a field does not push the pages down under the pointer. */}
      <div className="relative text-xs">
        <p className={`text-ink-3 ${pressed ? 'invisible' : ''}`}>
          Detection finds candidate blanks plus nearby labels and section text. With two or more people, adding another
          signer also suggests who should mark each field — then tweak by hand if needed.
        </p>
        {pressed && (
          <p className="absolute inset-0 overflow-hidden text-ink-2">
            Field selected — tap a color on the field (or a person above) to reassign it, or place more fields for{' '}
            <bdi className="font-medium text-ink">{(active && givenName(active)) || 'the active signer'}</bdi>.
          </p>
        )}
      </div>
    </div>
  );
}
