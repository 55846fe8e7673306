import { readFile } from 'node:fs/promises';
import type { Server } from 'node:http';
import { extname, join, normalize } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { BackEnd } from './backEnd';

const PROJECT = fileURLToPath(new URL('../..', import.meta.url));
const TYPES: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.woff2': 'font/woff2',
};

/** The built files as they are; names with a digest never change. */
export const serveBuilt = (folder = join(PROJECT, 'dist')): BackEnd => ({
  async handle(request, response, { pathname }) {
    if (request.method !== 'GET' && request.method !== 'HEAD') return false;
    const path = join(folder, normalize(decodeURIComponent(pathname === '/' ? '/index.html' : pathname)));
    const content = path.startsWith(folder) && (await readFile(path).catch(() => undefined));
    if (!content) return false;
    response.writeHead(200, {
      'content-type': TYPES[extname(path)] ?? 'application/octet-stream',
      'cache-control': pathname.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'no-cache',
    });
    response.end(content);
    return true;
  },
});

/** Straight from the sources, reloading when they change. */
export async function serveLive(server: Server): Promise<BackEnd> {
  const { createServer } = await import('vite');
  const vite = await createServer({
    root: PROJECT,
    server: { middlewareMode: true, hmr: { server } },
    logLevel: 'warn',
  });
  return {
    handle: (request, response) =>
      new Promise((resolve) => {
        response.on('close', () => resolve(true));
        vite.middlewares(request, response, () => resolve(false));
      }),
    // The reloading has a listener of its own on the same server.
    upgrade: (request) => /^vite-/.test(request.headers['sec-websocket-protocol'] ?? ''),
    close: () => vite.close(),
  };
}
