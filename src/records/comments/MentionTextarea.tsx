import { type ComponentProps, type KeyboardEvent, use, useEffect, useId, useState } from 'react';
import { flushSync } from 'react-dom';
import { fieldClass } from '../../kit/fields/Field';
import { keepFocus } from '../../kit/focus';
import { searchForm } from '../../kit/matches-query';
import { Layer } from '../../kit/pop-ups/Layer';
import { usePlacement } from '../../kit/pop-ups/use-placement';
import { type MentionMember, MentionMembersContext } from './mention-members';
import { type MentionQuery, typedMention } from './mention-query';

type Field = HTMLTextAreaElement;
/**
 * The mention at the caret. After a pick or a dismissal, its list stays closed until the text before the caret changes.
 */
type Mention = MentionQuery & { field: Field; isOpen: boolean; marked: number };

type MentionTextareaProps = Omit<ComponentProps<'textarea'>, 'value' | 'onChange'> & {
  value: string;
  onValueChange: (value: string) => void;
};

/** A textarea that suggests teammates after an "@". */
export function MentionTextarea({
  value,
  onValueChange,
  onKeyDown,
  onBlur,
  onSelect,
  className = '',
  ...rest
}: MentionTextareaProps) {
  const members = use(MentionMembersContext);
  const listId = useId();
  const [mention, setMention] = useState<Mention | null>(null);
  const people = mention?.isOpen ? membersFor(mention.query, members) : [];
  const marked = Math.min(mention?.marked ?? 0, people.length - 1);

  const look = (field: Field) => {
    const { selectionStart, selectionEnd, readOnly } = field;
    const isWriting = selectionStart === selectionEnd && !readOnly;
    const next = isWriting ? typedMention(field.value, selectionEnd) : undefined;
    if (!next) setMention(null);
    else if (next.start !== mention?.start || next.query !== mention.query) {
      setMention({ ...next, field, isOpen: true, marked: 0 });
    }
  };
  const close = () => setMention(mention && { ...mention, isOpen: false });
  const mark = (at: number) => setMention(mention && { ...mention, marked: (at + people.length) % people.length });
  const insert = (member: MentionMember | undefined) => {
    if (!mention || !member) return;
    const { field, start } = mention;
    const before = `${value.slice(0, start)}@${member.name} `;
    // Setting a textarea's value moves the caret to the end, so the new text must render before the caret is placed.
    flushSync(() => {
      onValueChange(before + value.slice(field.selectionEnd));
      const next = typedMention(before, before.length);
      setMention(next ? { ...next, field, isOpen: false, marked: 0 } : null);
    });
    field.focus();
    field.setSelectionRange(before.length, before.length);
  };

  const handleKey = (event: KeyboardEvent<Field>) => {
    const act = {
      ArrowDown: () => mark(marked + 1),
      ArrowUp: () => mark(marked - 1),
      Enter: () => insert(people[marked]),
      Tab: () => insert(people[marked]),
    }[event.key];
    // While a word is being composed, Enter and the arrows belong to the input method.
    if (people.length === 0 || !act || event.nativeEvent.isComposing) return onKeyDown?.(event);
    event.preventDefault();
    act();
  };

  return (
    <>
      <textarea
        {...rest}
        value={value}
        aria-autocomplete="list"
        aria-controls={people.length > 0 ? listId : undefined}
        aria-activedescendant={people.length > 0 ? `${listId}-${marked}` : undefined}
        onChange={({ currentTarget }) => {
          onValueChange(currentTarget.value);
          look(currentTarget);
        }}
        onSelect={(event) => {
          look(event.currentTarget);
          onSelect?.(event);
        }}
        onKeyDown={handleKey}
        onBlur={(event) => {
          setMention(null);
          onBlur?.(event);
        }}
        className={`${fieldClass} block h-auto! py-2! ${className}`}
      />
      {mention && people.length > 0 && (
        <MemberList
          id={listId}
          field={mention.field}
          people={people}
          marked={marked}
          onMark={mark}
          onPick={insert}
          onClose={close}
        />
      )}
    </>
  );
}

function membersFor(query: string, members: MentionMember[]) {
  const typed = searchForm(query);
  return members.filter(({ name, email }) => searchForm(name).includes(typed) || searchForm(email).startsWith(typed));
}

type MemberListProps = {
  id: string;
  field: Field;
  people: MentionMember[];
  marked: number;
  onMark: (at: number) => void;
  onPick: (member: MentionMember) => void;
  onClose: () => void;
};

/** The list of suggested teammates. The focus stays in the textarea while the list is open. */
function MemberList({ id, field, people, marked, onMark, onPick, onClose }: MemberListProps) {
  // The list is placed by an estimated height. Its real height changes with every letter and would make it flip sides.
  const place = usePlacement(field, { gap: 4, maxWidth: 256, estimatedHeight: 120 });
  useEffect(() => {
    document.getElementById(`${id}-${marked}`)?.scrollIntoView?.({ block: 'nearest' });
  }, [id, marked]);

  return (
    <Layer
      trigger={field}
      onClose={onClose}
      onMouseDown={keepFocus}
      style={{ ...place, maxHeight: Math.min(place.maxHeight, 280) }}
      className="fixed z-menu overflow-y-auto overscroll-contain rounded-lg border border-line bg-raised p-1 text-ink text-sm shadow-menu"
    >
      <div id={id} role="listbox" aria-label="Teammates">
        {people.map((member, at) => (
          <button
            key={member.id}
            id={`${id}-${at}`}
            type="button"
            role="option"
            aria-selected={at === marked}
            tabIndex={-1}
            onMouseMove={() => {
              if (at !== marked) onMark(at);
            }}
            onClick={() => onPick(member)}
            className={`block w-full rounded-md px-2 py-1.5 text-left ${at === marked ? 'bg-hover' : ''}`}
          >
            <span className="block truncate font-medium">{member.name}</span>
            <span className="block truncate text-ink-3 text-xs">{member.email}</span>
          </button>
        ))}
      </div>
    </Layer>
  );
}
