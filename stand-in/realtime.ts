import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { Hono } from 'hono';
import { type WebSocket, WebSocketServer } from 'ws';

const ACTION = { connected: 4, close: 7, closed: 8, attach: 10, attached: 11, message: 15, auth: 17 };
const RESUMED = 1 << 2; // No message was lost since the client's last serial.
const MAY_SUBSCRIBE = 1 << 18; // Without this flag the client warns that it will receive nothing.

/** `since` is the channel's first serial. An older serial is from an earlier run, whose messages are gone. */
type Channel = { since: number; sent: { channelSerial: string }[]; listeners: Set<WebSocket> };

const say = (socket: WebSocket, message: object) => socket.send(JSON.stringify(message));

/** A text that is no message gives an empty one: an error here would end the whole process. */
function readFrame(text: string): { action?: number; channel?: string; channelSerial?: string } {
  try {
    return JSON.parse(text) ?? {};
  } catch {
    return {};
  }
}

/** A minimal realtime service: one channel per person, with all messages kept for replay. */
export function realtimeService() {
  const channels = new Map<string, Channel>();
  let serial = Date.now(); // Serials start from the clock, so that they keep growing across restarts.
  function channelOf(name: string): Channel {
    const channel = channels.get(name) ?? { since: ++serial, sent: [], listeners: new Set() };
    channels.set(name, channel);
    return channel;
  }

  function attach(socket: WebSocket, name: string, lastSerial: string | undefined) {
    const channel = channelOf(name);
    const resumed = Number(lastSerial) >= channel.since; // The first attach names no serial, so it never resumes.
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
    // No idle timeout is announced: a test that moves the clock forward would trigger it.
    const connected = { action: ACTION.connected, connectionId, connectionDetails: { connectionKey: connectionId } };
    say(socket, connected);
    // Without a listener, a broken frame would end the whole process. The socket closes by itself.
    socket.on('error', () => {});
    socket.on('message', (text) => {
      const { action, channel, channelSerial } = readFrame(String(text));
      if (action === ACTION.auth) say(socket, connected);
      if (action === ACTION.attach && channel) attach(socket, channel, channelSerial);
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

    /**
     * Handles a server's "upgrade" event for the realtime client's sockets, and ignores others, such as the dev
     * server's.
     */
    upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
      if (!request.url?.startsWith('/?') || !request.url.includes('access_token=')) return;
      sockets.handleUpgrade(request, socket, head, (open) => sockets.emit('connection', open, request));
    },

    /** Routes for push registration. Nothing is ever pushed, which would need a browser vendor's push service. */
    push: new Hono()
      // The key must never change: a browser refuses a second key for the same site.
      .get('/push/publicVapidKey', (c) =>
        c.json('BOHjlO5FLSSLuDSstk7nK0-xF8f0xaM-VohgB3meWaqHbfR2ORqq2w6EaUqL_7vkQ0n96BM6aXbWnVOjUgDOoow'),
      )
      .post('/push/deviceRegistrations', (c) => c.json({ deviceIdentityToken: { token: 'device' } }))
      .delete('/push/deviceRegistrations', (c) => c.json({}))
      .post('/push/channelSubscriptions', (c) => c.json({})),
  };
}

export type RealtimeService = ReturnType<typeof realtimeService>;
