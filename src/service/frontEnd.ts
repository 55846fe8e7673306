import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import type { Server } from 'node:http';
import { extname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { createServer, loadEnv } from 'vite';
import type { BackEnd } from './backEnd';
import { STATE_FILE } from './state';

const PROJECT = fileURLToPath(new URL('../..', import.meta.url));
const TYPES: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.woff2': 'font/woff2',
};

/** The service's state with its secrets, wherever in the project it is kept, and what Vite hides by default. */
const NEVER_SERVED = [
  `${STATE_FILE}*`,
  '**/node_modules/.cache/**',
  '.env',
  '.env.*',
  '*.{crt,pem,key,p12,pfx,cer,der}',
  '.npmrc',
  '**/.git/**',
];

/** Only the app itself and the CRM proxy of the build's settings may show it in a frame. */
export function readFramePolicy(url: string): string {
  const { VITE_CRM_PROXY_ORIGIN = '/' } = loadEnv('demo', PROJECT);
  return `frame-ancestors 'self' ${new URL(VITE_CRM_PROXY_ORIGIN, url).origin}`;
}

function readFolder(folder: string): Map<string, Buffer> {
  if (!existsSync(folder)) return new Map();
  const names = readdirSync(folder, { recursive: true, encoding: 'utf8' });
  const files = names.filter((name) => statSync(join(folder, name)).isFile());
  return new Map(
    files.map((name) => [encodeURI(`/${name.replaceAll('\\', '/')}`), readFileSync(join(folder, name))]),
  );
}

/** Built files, read at the start: a new build doesn't pull the old one from under an open page. */
export function serveFolder(folder: string): BackEnd {
  const files = readFolder(folder);
  return {
    handle(request, response, { pathname }) {
      const path = pathname === '/' ? '/index.html' : pathname;
      const content = request.method === 'GET' || request.method === 'HEAD' ? files.get(path) : undefined;
      if (!content) return false;
      response.writeHead(200, {
        'content-type': TYPES[extname(path)] ?? 'application/octet-stream',
        // Only names with a digest never change.
        'cache-control': path.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'no-cache',
      });
      response.end(content);
      return true;
    },
  };
}

/** Straight from the sources, reloading when they change. */
async function serveLive(server: Server): Promise<BackEnd> {
  const vite = await createServer({
    root: PROJECT,
    server: {
      middlewareMode: true,
      hmr: { server },
      // The page of a test must not reload because somebody saves a file.
      watch: process.env.VITEST ? null : undefined,
      fs: { deny: NEVER_SERVED },
    },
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

export const serveFrontEnd = async (kind: 'built' | 'live', server: Server): Promise<BackEnd> =>
  kind === 'live' ? serveLive(server) : serveFolder(join(PROJECT, 'dist'));
