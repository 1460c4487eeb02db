import type { Plugin } from 'vite';
import { standInHandler, welcome } from './listen.ts';

/** Makes the dev server answer API and sign-in requests with the stand-in. */
export const standIn = (): Plugin => ({
  name: 'stand-in',
  apply: (_, { command, mode }) => command === 'serve' && mode === 'stand-in',
  configureServer(server) {
    server.middlewares.use(standInHandler(server.httpServer, console.log));
    server.printUrls = () => console.log(welcome(server.resolvedUrls?.local[0]?.replace(/\/$/, '') ?? ''));
  },
});
