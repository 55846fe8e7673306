import { fileURLToPath } from 'node:url';
import { build } from 'vite';
import { type Service, startService } from '@/service';
import { serveFolder } from '@/service/frontEnd';

const SOURCE = fileURLToPath(new URL('emptyPage', import.meta.url));
const BUILT = fileURLToPath(new URL('../../node_modules/.cache/bench', import.meta.url));

/** The least that React can show, built and served like the app: how quick this machine is. */
export async function startEmptyPage(): Promise<Service> {
  await build({
    root: SOURCE,
    configFile: false,
    logLevel: 'error',
    build: { outDir: BUILT, emptyOutDir: true },
  });
  return startService({ port: 0, frontEnd: serveFolder(BUILT) });
}
