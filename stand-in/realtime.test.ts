import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { realtimeService } from './realtime.ts';

it('goes on after a frame that is no message', async () => {
  const server = createServer().on('upgrade', realtimeService().upgrade);
  await new Promise<void>((resolve) => server.listen(0, 'localhost', resolve));
  const socket = new WebSocket(`ws://localhost:${(server.address() as AddressInfo).port}/?access_token=a`);
  const next = () => new Promise((resolve) => socket.once('message', (text) => resolve(JSON.parse(String(text)))));
  await next();
  socket.send('hello');
  socket.send(JSON.stringify({ action: 10, channel: 'notify:user-1' }));
  expect(await next()).toMatchObject({ channel: 'notify:user-1' });
  socket.terminate();
  server.close();
});
