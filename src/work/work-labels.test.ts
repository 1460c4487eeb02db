import { expect, test } from 'vitest';
import { attentionTone, stageLabel } from './work-labels';

test('a work shows its stage by name and its need for somebody by tone', () => {
  expect(['request', 'offer', 'constructor', 'Offer'].map(stageLabel)).toEqual([
    'Agreements',
    'Offer',
    undefined,
    undefined,
  ]);
  expect(['blocked', 'attention', 'ai', 'clear', undefined].map(attentionTone)).toEqual([
    'danger',
    'warning',
    'ai',
    'success',
    'success',
  ]);
});
