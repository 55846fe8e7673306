import { fileURLToPath } from 'node:url';
import { installPackages } from './packages.mjs';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
await installPackages();
const { buildFrontEnd } = await import('./build.mjs');
await buildFrontEnd();
const { register } = await import('tsx/esm/api');
register();
const { runBench } = await import('../tests/bench/runBench.ts');
await runBench(process.argv.slice(2));
process.exit();
