import { fileURLToPath } from 'node:url';
import { chromium, type Page } from 'playwright-core';
import { build, type Rollup } from 'vite';
import { type Service, type ServiceOptions, startService } from '@/service';
import type { BackEnd } from '@/service/backEnd';
import { ensureChromium } from '../chromium';

async function bundlePage(): Promise<string> {
  const input = fileURLToPath(new URL('page.ts', import.meta.url));
  const output = await build({
    logLevel: 'error',
    build: { write: false, minify: false, rollupOptions: { input, output: { codeSplitting: false } } },
  });
  return (output as Rollup.RollupOutput).output[0].code;
}

/** Pages that hold nothing but the clients of the cloud, and a service that can go away and come back. */
export async function startCloudPages(options: ServiceOptions = {}) {
  const script = await bundlePage();
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: ['--no-sandbox'] });
  const context = await browser.newContext();
  await context.addInitScript('globalThis.__name = (value) => value');
  const html = `<!doctype html><link rel="icon" href="data:,"><script type="module">${script.replaceAll('</script', '<\\/script')}</script>`;
  const frontEnd: BackEnd = {
    handle(_request, response, { pathname }) {
      if (pathname !== '/') return false;
      response.writeHead(200, { 'content-type': 'text/html' }).end(html);
      return true;
    },
  };
  let service: Service = await startService({ ...options, frontEnd, port: 0 });
  const { port, url } = service;

  return {
    get service() {
      return service;
    },
    async open(): Promise<Page> {
      const page = await context.newPage();
      await page.goto(url);
      await page.waitForFunction(() => globalThis.sdk?.getCurrentUid !== undefined);
      return page;
    },
    async signIn(page: Page, user: string) {
      await page.evaluate(() => void sdk.startSignIn());
      await page.getByRole('button', { name: user }).click();
      await page.waitForFunction(() => globalThis.sdk?.isSignedIn);
    },
    stop: () => service.close(),
    async restart() {
      service = await startService({ ...options, frontEnd, port });
    },
    async close() {
      await browser.close();
      await service.close();
    },
  };
}
