import { act, fireEvent } from '@testing-library/react';
import { expect } from 'vitest';

/** An input or a text area, or the button of a switch or a menu. */
type Field = HTMLInputElement;

const TEXT = 'input:not([type=checkbox], [type=radio], [type=file]), textarea';
const TICK = '[type=checkbox], [type=radio]';
const SWITCH = '[role=switch]';
const MENU = '[aria-haspopup=listbox]';

/**
 * Changes every field on the screen from top to bottom, as a person would, and names those that don't keep what they
 * are given. Fields that a choice opens are changed too. Call it last in a test, since it leaves nothing as it was.
 */
export async function findBrokenFields() {
  // A form that was drawn this instant may not listen yet.
  await act(() => new Promise((pause) => setTimeout(pause)));
  const found = new Set<Field>();
  const broken = new Set<Field>();
  const shownAtFirst = new Map<Field, string | null>();

  function changeNewFields() {
    const fresh = usable(`${TEXT}, ${TICK}, ${SWITCH}, ${MENU}`).filter((field) => !found.has(field));
    for (const field of fresh) found.add(field);
    for (const field of fresh) {
      const before = shown(field);
      const text = textFor(field);
      if (!isUsable(field) || !change(field, text)) continue;
      const isKept = field.matches(TEXT) ? shown(field) === text : shown(field) !== before;
      if (!isKept) broken.add(field);
      // A radio button gives way to the next one.
      if (field.type !== 'radio') shownAtFirst.set(field, before);
      changeNewFields();
    }
  }
  changeNewFields();
  expect(found.size, 'fields on the screen').toBeGreaterThan(0);

  // No later change may put back what a field showed at first.
  for (const [field, atFirst] of shownAtFirst) {
    if (field.isConnected && shown(field) === atFirst) broken.add(field);
  }
  return [...broken].map((field) => field.labels?.[0]?.textContent ?? field.getAttribute('aria-label'));
}

const isUsable = (field: Field) => field.isConnected && !field.matches(':disabled, [readonly], [inert] *');
const usable = (selector: string) => [...document.querySelectorAll<Field>(selector)].filter(isUsable);

function shown(field: Field) {
  if (field.matches(TICK)) return `${field.checked}`;
  if (field.matches(SWITCH)) return field.getAttribute('aria-checked');
  if (field.matches(MENU)) return field.textContent;
  // An amount gets its cents once it is typed.
  return field.value.replace(/\.00$/, '');
}

/** A text that fits the field and does not stand there yet. */
function textFor({ type, value }: Field) {
  const number = value.includes('21') ? 22 : 21;
  const day = `2031-01-${number}`;
  return { date: day, 'datetime-local': `${day}T09:30` }[type] ?? `${number}`;
}

/** Types into a field or changes its choice. Tells whether there was anything else to choose. */
function change(field: Field, text: string) {
  if (field.matches(TEXT)) {
    fireEvent.focus(field);
    fireEvent.change(field, { target: { value: text } });
    // Until it is left, a field may show what it has not passed on.
    fireEvent.blur(field);
    return true;
  }
  if (field.matches('[type=radio]:checked')) return false;
  fireEvent.click(field);
  if (!field.matches(MENU)) return true;
  const other = usable('[role=option]:not([aria-selected=true])').at(-1);
  fireEvent.click(other ?? field);
  return other !== undefined;
}
