import { afterEach, expect, it, vi } from 'vitest';
import { defaultScheduleTime, isFullEmailDocument } from './campaign';

afterEach(() => vi.useRealTimers());

it.each([
  ['<!DOCTYPE html><p>Hi</p>', true],
  ["<table role='presentation'>", true],
  [`${' '.repeat(2000)}<table role="presentation">`, false],
  ['<p>Hi</p>', false],
])('tells a whole e-mail from a fragment: %#', (body, isWhole) => expect(isFullEmailDocument(body)).toBe(isWhole));

it.each([
  ['2026-03-05T14:00:30', '2026-03-05T15:00'],
  ['2026-03-05T23:20:00', '2026-03-06T00:00'],
])('at %s a schedule starts at %s', (now, time) => {
  vi.setSystemTime(new Date(now));
  expect(defaultScheduleTime()).toBe(time);
});
