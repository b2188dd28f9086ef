// Runs one of the project's TypeScript programs: node tools/run.mjs tools/bench.ts [arguments]
import { resolve } from 'node:path';
import { runnerImport } from 'vite';

const [, , program, ...programArguments] = process.argv;
process.argv = [process.argv[0], resolve(program), ...programArguments];
await runnerImport(resolve(program), {
  configFile: false,
  logLevel: 'error',
  assetsInclude: ['**/*.bin'],
});
