/*
 * Closes the output pipes of a small child program early, and checks by its exit code that the
 * later write doesn't end it.
 */
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { startProgram } from './childProgram';

test('a program keeps running after its terminal was closed', async () => {
  const helper = JSON.stringify(join(import.meta.dirname, 'ignoreOutputErrors.mjs'));
  const script = `import { ignoreOutputErrors } from ${helper};
    ignoreOutputErrors();
    setTimeout(() => process.stderr.write('a line'), 300);
    setTimeout(() => process.exit(5), 600);`;
  const { process: program, exited } = startProgram(process.execPath, ['--input-type=module', '-e', script]);
  for (const output of [program.stdout, program.stderr]) output?.destroy();
  // Without the handler the write at 300 ms would end the program before it exits with 5.
  expect(await exited).toMatchObject({ code: 5 });
});
