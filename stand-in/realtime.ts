import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { Hono } from 'hono';
import { type WebSocket, WebSocketServer } from 'ws';

const ACTION = { connected: 4, close: 7, closed: 8, attach: 10, attached: 11, message: 15, auth: 17 };
const RESUMED = 1 << 2; // nothing was lost since the serial that the client named
const MAY_SUBSCRIBE = 1 << 18; // without it the client warns that it will hear nothing

/** `since`: the first serial. An older one is of an earlier run, whose messages are gone. */
type Channel = { since: number; sent: { channelSerial: string }[]; listeners: Set<WebSocket> };

const say = (socket: WebSocket, message: object) => socket.send(JSON.stringify(message));

/** The realtime service, as far as its client needs it: one channel a person, and nothing is forgotten. */
export function realtimeService() {
  const channels = new Map<string, Channel>();
  let serial = Date.now(); // also grows over a restart
  function channelOf(name: string): Channel {
    const channel = channels.get(name) ?? { since: ++serial, sent: [], listeners: new Set() };
    channels.set(name, channel);
    return channel;
  }

  function attach(socket: WebSocket, name: string, lastSerial: string | undefined) {
    const channel = channelOf(name);
    const resumed = Number(lastSerial) >= channel.since; // the first time no serial is named
    const channelSerial = resumed ? String(lastSerial) : String(serial);
    const flags = MAY_SUBSCRIBE | (resumed ? RESUMED : 0);
    say(socket, { action: ACTION.attached, channel: name, channelSerial, flags });
    const missed = channel.sent.filter((message) => Number(message.channelSerial) > Number(channelSerial));
    for (const message of missed) say(socket, message);
    channel.listeners.add(socket);
    socket.on('close', () => channel.listeners.delete(socket));
  }

  const sockets = new WebSocketServer({ noServer: true });
  sockets.on('connection', (socket) => {
    const connectionId = String(++serial);
    // Without a time after which a silent line counts as broken: a test that moves the clock forward would break it.
    const connected = { action: ACTION.connected, connectionId, connectionDetails: { connectionKey: connectionId } };
    say(socket, connected);
    socket.on('message', (text) => {
      const { action, channel, channelSerial } = JSON.parse(String(text));
      if (action === ACTION.auth) say(socket, connected);
      if (action === ACTION.attach) attach(socket, channel, channelSerial);
      if (action !== ACTION.close) return;
      say(socket, { action: ACTION.closed });
      socket.close();
    });
  });

  return {
    /** Any text will do as a token, but the client insists on `issued`. */
    token: () => ({ token: String(++serial), issued: Date.now() }),

    publish(userId: number, name: 'notification' | 'chat', data: object) {
      const channel = `notify:user-${userId}`;
      const { sent, listeners } = channelOf(channel);
      const id = String(++serial);
      const message = { action: ACTION.message, channel, channelSerial: id, id, messages: [{ name, data }] };
      sent.push(message);
      for (const socket of listeners) say(socket, message);
    },

    /** For a web server's "upgrade": takes the client's own sockets and leaves others, such as the dev server's. */
    upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
      if (!request.url?.startsWith('/?') || !request.url.includes('access_token=')) return;
      sockets.handleUpgrade(request, socket, head, (open) => sockets.emit('connection', open, request));
    },

    /** Registration for push. Nothing is ever pushed: that takes a browser maker's service. */
    push: new Hono()
      // It must never change: a browser refuses a second one for the same site.
      .get('/push/publicVapidKey', (c) =>
        c.json('BOHjlO5FLSSLuDSstk7nK0-xF8f0xaM-VohgB3meWaqHbfR2ORqq2w6EaUqL_7vkQ0n96BM6aXbWnVOjUgDOoow'),
      )
      .post('/push/deviceRegistrations', (c) => c.json({ deviceIdentityToken: { token: 'device' } }))
      .delete('/push/deviceRegistrations', (c) => c.json({}))
      .post('/push/channelSubscriptions', (c) => c.json({})),
  };
}

export type RealtimeService = ReturnType<typeof realtimeService>;
