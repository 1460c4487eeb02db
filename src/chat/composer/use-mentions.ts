import type { Editor } from '@tiptap/core';
import { use, useState } from 'react';
import { searchForm } from '../../kit/matches-query';
import { useTyped } from '../../kit/use-typed';
import { MentionMembersContext } from '../../records/comments/mention-members';
import type { MentionQuery } from '../../records/comments/mention-query';
import { mentionedIn, mentionQuery } from '../mentions';
import { textBeforeCaret } from './use-chat-editor';

export type Mentionable = { id: number; name: string };
/** A suggestion without an `id` means everybody. */
export type Suggestion = { id?: number; name: string; detail?: string };

const formOfName = ({ name }: Mentionable) => searchForm(name);
const NOBODY: Mentionable[] = [];
const MOST_PEOPLE = 6;
const EVERYONE: Suggestion[] = [
  { name: 'channel', detail: 'Notify everyone in this channel' },
  { name: 'here', detail: 'Notify everyone active now' },
];

function suggestionsFor(query: string, people: Mentionable[], allowEveryone: boolean): Suggestion[] {
  const typed = searchForm(query);
  return [
    ...people.filter(({ name }) => searchForm(name).includes(typed)).slice(0, MOST_PEOPLE),
    ...EVERYONE.filter(({ name }) => allowEveryone && name.startsWith(typed)),
  ];
}

/** The suggestions for the mention being typed, and the people chosen from them since the last send. */
export function useMentions(message: string, people: Mentionable[], allowEveryone: boolean) {
  const [query, setQuery] = useState<MentionQuery>();
  const [wanted, highlight] = useState(0);
  const [chosen, setChosen] = useTyped<Mentionable[]>(`people in ${message}`, NOBODY, () => false);
  const suggestions = query ? suggestionsFor(query.query, people, allowEveryone) : [];
  const highlighted = Math.min(wanted, suggestions.length - 1);
  const close = () => setQuery(undefined);
  const colleagues = use(MentionMembersContext);

  function follow(editor: Editor) {
    const text = editor.isActive('code') || editor.isActive('codeBlock') ? '' : textBeforeCaret(editor);
    setQuery(mentionQuery(text, text.length));
    highlight(0);
  }

  function insert(editor: Editor, { id, name }: Suggestion) {
    if (!query) return;
    const caret = editor.state.selection.from;
    typeText(editor, `@${name} `, caret - textBeforeCaret(editor).length + query.start, caret);
    close();
    if (id !== undefined) setChosen([...chosen.filter((person) => person.id !== id), { id, name }]);
  }

  /** Returns whether the key belonged to the list of suggestions. */
  function onKeyDown({ key }: KeyboardEvent, editor: Editor) {
    const current = suggestions[highlighted];
    if (!current) return false;
    if (key === 'ArrowDown') highlight((highlighted + 1) % suggestions.length);
    else if (key === 'ArrowUp') highlight((highlighted || suggestions.length) - 1);
    else if (key === 'Enter' || key === 'Tab') insert(editor, current);
    else if (key === 'Escape') close();
    else return false;
    return true;
  }

  /** The ids of the chosen people whom `body` still names, and of those whom it names without a doubt. */
  function idsIn(body: string) {
    // A colleague who is not in the conversation may be meant too: "@Ana Lee" does not name Ana.
    const known = [...people, ...colleagues].map(({ name }) => name);
    const named = mentionedIn(body, known);
    const picked = chosen.filter((person) => {
      const isTypedOn = named.some((name) => name.startsWith(`${formOfName(person)} `));
      return body.includes(`@${person.name}`) && !isTypedOn;
    });
    const typed = people.filter((person) => {
      const namesakes = people.filter((one) => formOfName(one) === formOfName(person));
      return named.includes(formOfName(person)) && namesakes.length === 1;
    });
    return [...new Set([...picked, ...typed].map(({ id }) => id))];
  }

  return {
    suggestions,
    highlighted,
    highlight,
    follow,
    insert,
    onKeyDown,
    start: (editor: Editor) => typeText(editor, /\S/.test(textBeforeCaret(editor).slice(-1)) ? ' @' : '@'),
    idsIn,
    clear() {
      setChosen([]);
      close();
    },
  };
}

/** Inserts plain text. The editor's own `insertContent` would read a person's name as HTML. */
function typeText(editor: Editor, text: string, from?: number, to?: number) {
  editor.view.dispatch(editor.state.tr.insertText(text, from, to));
  editor.view.focus();
}
