/*
 * Keeps the changelog as a map from day to items, one map per directory. Reading and editing are
 * exported apart because the operators' console mounts only the editing routes.
 */
import { Hono } from 'hono';
import type { ChangelogDay } from '../../../src/admin/changelog/changelog-api.ts';
import { kept } from '../../data/kept.ts';
import type { Directory } from '../../data/people.ts';
import { type Env, invalid, readBody } from '../../routing/answers.ts';

const FIRST_DAY = { day: '2026-11-17', items: ['Vendors send their bills through a link'] };
const daysOf = kept((_: Directory) => new Map<string, ChangelogDay>([[FIRST_DAY.day, FIRST_DAY]]));

/**
 * Days written as year, month and day sort as text just as they do as dates, so this puts the
 * newest first.
 */
export const changelog = new Hono<Env>().get('/changelog', (c) =>
  c.json([...daysOf(c.var.people).values()].sort((a, b) => b.day.localeCompare(a.day))),
);

export const changelogEditing = new Hono<Env>()
  .put('/changelog/:day', async (c) => {
    const day = c.req.param('day');
    const { items } = await readBody(c);
    if (!Array.isArray(items) || items.length === 0) invalid('items', 'List should have at least 1 item');
    // Replaces the whole day, so the client must send the items it wants to keep too.
    daysOf(c.var.people).set(day, { day, items: items.map(String), updated_at: new Date().toISOString() });
    return c.body(null, 204);
  })
  .delete('/changelog/:day', (c) => {
    daysOf(c.var.people).delete(c.req.param('day'));
    return c.body(null, 204);
  });
