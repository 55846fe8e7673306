/*
 * Builds the demo front end and runs the benchmarks, whose TypeScript loads only after setUp.
 */
import { buildFrontEnd } from './build.mjs';
import { setUp } from './command.mjs';
import { runCommand } from './packages.mjs';

await runCommand(async () => {
  await setUp();
  await buildFrontEnd();
  const { runBench } = await import('../tests/bench/runBench.ts');
  await runBench(process.argv.slice(2));
  process.exit();
});
