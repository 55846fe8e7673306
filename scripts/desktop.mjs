/*
 * Runs the desktop app on a front end at a given web address or, without one, on a local service
 * started here. The arguments are read first, then setUp makes the TypeScript of the shell
 * importable. The front end is prepared in a callback, and a service started there is closed once
 * the app's promise settles.
 */
import { fileURLToPath } from 'node:url';
import { buildShellPages, findMode } from './build.mjs';
import { COMMON_OPTIONS, DEFAULT_PORT, readArguments, setUp, startLocalService } from './command.mjs';
import { runCommand, UsageError } from './packages.mjs';

const HELP = `npm run desktop -- [options] [address] [link]
  address             where the front end is; without one, the local service is started
  link                a tel: or parlona: link for the app to follow
  --port <number>     where the local service runs, ${DEFAULT_PORT} unless set
  --keep-in <folder>  keep the local service's changes there
  --enableDevTools    offer the developer menu`;

await runCommand(async () => {
  const { values, positionals } = readArguments(HELP, {
    options: { ...COMMON_OPTIONS, enableDevTools: { type: 'boolean' } },
    allowPositionals: true,
  });
  await setUp();
  const { isDeepLink, runDesktopApp, StartError } = await import('../src/main/index.ts');
  // Address and link may come in either order, since isDeepLink tells them apart.
  const address = positionals.find((text) => !isDeepLink(text));
  if (address && !(/^https?:/.test(address) && URL.canParse(address))) {
    throw new UsageError(`${address} is no web address.\n\n${HELP}`);
  }

  /** @type {Awaited<ReturnType<typeof startLocalService>> | undefined} */
  let service;
  // The link stays out of the command, so running that command again doesn't follow the same link
  // twice.
  const ownArguments = process.argv.slice(2).filter((text) => !isDeepLink(text));
  await runDesktopApp({
    link: positionals.find(isDeepLink),
    command: [process.execPath, fileURLToPath(import.meta.url), ...ownArguments],
    hasDevTools: values.enableDevTools ?? false,
    async prepareFrontEnd() {
      await buildShellPages(address ? await findMode() : 'demo');
      if (address) return address;
      process.env.PARLONA_APP_ENV_FILE ??= '.env.demo';
      service = await startLocalService(values, (port) => `use that one with: -- http://localhost:${port}`);
      return service.url;
    },
  })
    .catch((error) => {
      // A StartError becomes a UsageError, so runCommand prints its message alone.
      throw error instanceof StartError ? new UsageError(error.message) : error;
    })
    .finally(() => service?.close());
  process.exit();
});
