import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import { serveStatic } from '@hono/node-server/serve-static';
import { Hono } from 'hono';
import rewrites from '../hosting/rewrites.json' with { type: 'json' };
import { standInHandler } from '../stand-in/listen.ts';

/** Serves a built folder as a host does, with the stand-in under the same address. Yields the address. */
export async function preview(folder: string, print?: (line: string) => void, port = 0): Promise<string> {
  const root = `${folder}/client`;
  const files = new Hono().use(serveStatic({ root }));
  // Registered after the plain file handler, so a rewrite applies just where no file matches the
  // address.
  for (const { from, to } of rewrites) files.get(from, serveStatic({ root, path: to }));
  files.notFound(async (c) => c.html(await readFile(`${root}/404.html`, 'utf8'), 404));

  const page = getRequestListener(files.fetch);
  const server = createServer();
  const standIn = standInHandler(server, print);
  server.on('request', (request, response) => standIn(request, response, () => void page(request, response)));
  // A port in use rejects the promise instead of crashing the process. Port 0 lets the system
  // choose, so the address can be read only after this wait.
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, 'localhost', resolve));
  return `http://localhost:${(server.address() as AddressInfo).port}`;
}

if (import.meta.main) {
  const folder = process.argv[2] ?? 'build/web';
  console.log(`${folder} at ${await preview(folder, console.log)}`);
}
