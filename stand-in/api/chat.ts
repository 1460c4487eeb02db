import { Hono } from 'hono';
import type { ChatConversation } from '../../src/chat/chat-api.ts';
import type { Env } from '../answers.ts';
import { demand } from '../rights.ts';

export const chat = new Hono<Env>()
  .get('/chat/conversations', (c) => {
    demand(c, 'use_chat', 'chat');
    return c.json<ChatConversation[]>([]);
  })
  .post('/chat/presence', (c) => {
    demand(c, 'use_chat', 'chat');
    return c.body(null, 204);
  });
