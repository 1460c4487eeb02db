/*
 * Drives the real panel as a person would, with a small host component that holds the state the
 * panel keeps outside itself. One test walks through a blank paste, a clear, a real paste and a
 * choice of language, then checks what was handed over for extraction.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { ExtractPanel } from './ExtractPanel';

function Host({ onExtract }: { onExtract: (text: string, language: string) => void }) {
  const [language, onLanguageChange] = useState('');
  const [pasteOpen, onPasteOpenChange] = useState(false);
  const [pasteText, onPasteTextChange] = useState('');
  const state = { language, onLanguageChange, pasteOpen, onPasteOpenChange, pasteText, onPasteTextChange };
  return <ExtractPanel {...state} onExtractPaste={() => onExtract(pasteText, language)} />;
}

test('extracts a paste that is not blank, in the chosen language', async () => {
  const onExtract = vi.fn();
  const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));
  render(<Host onExtract={onExtract} />);
  await press('Paste text');
  await userEvent.type(screen.getByRole('textbox'), '  ');
  // Two spaces are blank once trimmed, so the button is disabled and this press must call nothing.
  await press('Extract from paste');
  // Clear works here because it looks at the untrimmed text.
  await press('Clear');
  await userEvent.type(screen.getByRole('textbox'), 'Fee');
  await userEvent.click(screen.getByLabelText('Translate extracted fields to'));
  await userEvent.click(screen.getByRole('option', { name: 'French' }));
  await press('Extract from paste');
  // Exactly one call proves that the earlier press on the blank paste sent nothing.
  expect(onExtract.mock.calls).toEqual([['Fee', 'French']]);
});
