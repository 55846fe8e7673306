/*
 * Bundles a test script in memory and gives back a handler that serves it as a page of its own.
 * The root address gets HTML with the script inside; other paths are looked up among the bundle's
 * files and then in the public folder. Whatever isn't found is left to the caller.
 */
import { readFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { build, type Rollup } from 'vite';
import type { BackEnd } from '@/service/backEnd';

/**
 * Also decides what is looked for in the public folder: a path with an ending that isn't listed
 * can only come from the bundle.
 */
const MEDIA_TYPES: Record<string, string> = {
  js: 'text/javascript',
  mp3: 'audio/mpeg',
  wasm: 'application/wasm',
};

/** Serves one script of the tests as the whole front end, bundled with the product's code and files that it uses. */
export async function servePage(script: URL): Promise<BackEnd> {
  // Nothing is written to disk, and without code splitting the script and its imports end up in
  // one chunk, which is what lets it be placed inside the HTML.
  const output = await build({
    logLevel: 'error',
    build: {
      write: false,
      minify: false,
      rollupOptions: { input: fileURLToPath(script), output: { codeSplitting: false } },
    },
  });
  // Relies on the bundler listing the entry chunk first; the rest are the files that it refers to.
  const [{ code }, ...others] = (output as Rollup.RollupOutput).output;
  // Keys start with a slash so that they can be compared with the path of a request as it stands.
  const files = new Map(
    others.map((file) => [`/${file.fileName}`, file.type === 'asset' ? file.source : file.code]),
  );
  // The text </script inside the code would end the element early. With the backslash it means the
  // same within a JavaScript string but no longer closes the tag. The empty data icon keeps the
  // browser from asking for a favicon.
  const html = `<!doctype html><link rel="icon" href="data:,"><script type="module">${code.replaceAll('</script', '<\\/script')}</script>`;
  return {
    // True means that the response has been sent, false that it is untouched and somebody else may
    // answer.
    async handle(_request, response, { pathname }) {
      if (pathname === '/') {
        response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' }).end(html);
        return true;
      }
      const type = MEDIA_TYPES[pathname.split('.').at(-1)!];
      // The bundle comes first. A file that can't be read counts as not found instead of failing
      // the request. The path is relative to the directory in which the tests run.
      const file =
        files.get(pathname) ?? (type && (await readFile(`public${pathname}`).catch(() => undefined)));
      if (!file) return false;
      response.writeHead(200, { 'content-type': type }).end(file);
      return true;
    },
  };
}
