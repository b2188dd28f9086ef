/*
 * Runs a real host process that starts an idle program, kills the host, and checks that the
 * program disappears as well.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';

/**
 * The host prints the program's process id, its only link to the test.
 */
const HOST = `
import { endWithHost, startProgram } from ${JSON.stringify(join(import.meta.dirname, 'childProgram'))};
const program = startProgram(process.execPath, ['-e', 'setInterval(() => {}, 1e9)']);
endWithHost(program);
console.log(program.process.pid);`;

test('when the host is killed, the programs that it started end too', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'host-'));
  await writeFile(join(folder, 'host.ts'), HOST);
  const runner = join(import.meta.dirname, '../tools/run.mjs');
  const host = spawn(process.execPath, [runner, join(folder, 'host.ts')], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const [pid] = await once(host.stdout, 'data');
  // Signal 0 only checks that the process exists; it throws ESRCH once it is gone.
  const assertAlive = () => process.kill(Number(pid), 0);
  expect(assertAlive()).toBe(true);
  // SIGKILL can't be caught, so the host has no chance to clean up.
  host.kill('SIGKILL');
  await vi.waitFor(() => expect(assertAlive).toThrow('ESRCH'));
  await rm(folder, { recursive: true });
});
