/*
 * Joins the route groups of the console into one app behind a shared check of the person's
 * operator state.
 */
import { Hono } from 'hono';
import { type Env, refuse } from '../../routing/answers.ts';
import { appVersions } from './app-versions.ts';
import { audience } from './audience.ts';
import { campaigns } from './campaigns.ts';
import { changelogEditing } from './changelog.ts';
import { push } from './push.ts';
import { signups } from './signups.ts';

/** The routes of the operators' console. They answer 403 to everybody but a platform administrator. */
export const operatorsConsole = new Hono<Env>();

// Hono runs handlers in the order they were registered, so these checks must come before the
// routes below. A group with paths outside these four families would go unchecked until its family
// is added here.
for (const family of ['/admin/*', '/newsletter/*', '/early-access/*', '/changelog/*']) {
  operatorsConsole.use(family, async (c, next) => {
    if (!c.var.person.states.includes('operator')) refuse(403, 'Only platform administrators can do this.');
    await next();
  });
}
for (const routes of [campaigns, audience, signups, appVersions, push, changelogEditing])
  operatorsConsole.route('/', routes);
