import { Editor } from '@tiptap/core';
import { expect, test } from 'vitest';
import { EditorBasics } from './editor-basics';

function typeInto({ view }: Editor, text: string) {
  for (const letter of text) {
    const { from, to } = view.state.selection;
    const insert = () => view.state.tr.insertText(letter, from, to);
    if (!view.someProp('handleTextInput', (handle) => handle(view, from, to, letter, insert))) view.dispatch(insert());
  }
}

test.each([
  ['2 * 3 * 4 = 24', '2 * 3 * 4 = 24'],
  ['a ** b ** c _ d _ e ~~ f ~~ g', 'a ** b ** c _ d _ e ~~ f ~~ g'],
  ['a *b c* d **e** _f_ ~~g~~ h', 'a <em>b c</em> d <strong>e</strong> <em>f</em> <s>g</s> h'],
  ['*b* or 2 * 3 * 4', '<em>b</em> or 2 * 3 * 4'],
])('%j typed or pasted reads %j', (text, html) => {
  const typed = new Editor({ extensions: [EditorBasics] });
  typeInto(typed, text);
  expect(typed.getHTML()).toBe(`<p>${html}</p>`);

  const pasted = new Editor({ extensions: [EditorBasics] });
  pasted.view.pasteText(text);
  expect(pasted.getHTML()).toBe(`<p>${html}</p>`);
});
