import { Hono } from 'hono';
import type { GoogleConnectResult } from '../../../src/connections/connect-results.ts';
import type { GoogleService, GoogleStatus } from '../../../src/connections/google-api.ts';
import { connectionsOf } from '../../data/connections.ts';
import { DRIVE_FILES } from '../../demo-data/mailbox.ts';
import { type Env, invalid, readBody, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { visit } from '../../visits.ts';

const SERVICES: GoogleService[] = ['gmail', 'drive', 'gmail_read'];
const DRIVE_TOKEN = 'stand-in-drive';

const grantedOf = (c: Call) => connectionsOf(c.var.organization).google(c.var.person);

/** Ends the request unless the person has given Google's permission for `service`. */
export function demandGoogle(c: Call, service: GoogleService) {
  const granted = grantedOf(c);
  if (granted.has(service)) return;
  if (granted.size > 0 && service === 'gmail_read') {
    refuse(409, 'Reading email is switched off. Allow it in Integrations.', 'gmail_read_off');
  }
  refuse(409, 'Connect Google in Integrations first.', 'google_not_connected');
}

function consentPage(c: Call, services: GoogleService[], inPopup: boolean) {
  const granted = grantedOf(c);
  const grant = (given: GoogleService[], result: GoogleConnectResult) => () => {
    for (const service of given) granted.add(service);
    return `${inPopup ? '/google-callback/' : '/app/integrations'}?google=${result}`;
  };
  const withoutReading = services.filter((service) => service !== 'gmail_read');
  return visit(c, 'Google', {
    Allow: grant(services, 'connected'),
    ...(services.includes('gmail_read') && { 'Allow all but reading email': grant(withoutReading, 'read_denied') }),
    Deny: grant([], 'denied'),
  });
}

export const google = new Hono<Env>()
  .basePath('/integrations/google')
  .get('/', (c) => {
    const granted = grantedOf(c);
    const connected = granted.size > 0;
    return c.json({
      configured: true,
      connected,
      email: connected ? c.var.person.email : null,
      gmail: granted.has('gmail'),
      drive: granted.has('drive'),
      picker_ready: true,
      gmail_read: granted.has('gmail_read'),
    } satisfies GoogleStatus);
  })
  .post('/connect', async (c) => {
    const { services, popup } = await readBody(c);
    const asked = SERVICES.filter((service) => Array.isArray(services) && services.includes(service));
    if (asked.length === 0) invalid('services', 'Field required');
    return c.json({ url: consentPage(c, asked, popup === true) });
  })
  .post('/read/stop', async (c) => {
    const { popup } = await readBody(c);
    grantedOf(c).clear();
    return c.json({ url: consentPage(c, ['gmail', 'drive'], popup === true) });
  })
  .delete('/', (c) => {
    grantedOf(c).clear();
    return c.body(null, 204);
  })
  .get('/picker-token', (c) => {
    demandGoogle(c, 'drive');
    return c.json({ access_token: DRIVE_TOKEN, api_key: 'stand-in', app_id: 'stand-in' });
  });

/** Google's own Drive API, which the client calls with the picker's token. The files are those of a shared drive. */
export const drive = new Hono().get('/stand-in/drive/v3/files/:id', async (c) => {
  if (c.req.header('Authorization') !== `Bearer ${DRIVE_TOKEN}`) return c.body(null, 401);
  const file = c.req.query('supportsAllDrives') === 'true' && DRIVE_FILES.get(c.req.param('id'));
  return file ? c.body(await file.bytes(), 200, { 'Content-Type': file.type }) : c.body(null, 404);
});
