import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { sleepHolder } from './keepAwake';

/** Writes its process down, and ends with its input as the real programs do. */
const HOLDER = `require('fs').appendFileSync(process.argv[1], process.pid + ' ');
process.stdin.resume();`;

const holderOf = (...program: [string, ...string[]]) => sleepHolder({ [process.platform]: program });

test('sleep is held off by one program for as long as it is wanted', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'awake-'));
  const started = join(folder, 'started');
  const holder = holderOf(process.execPath, '-e', HOLDER, started);
  expect(await Promise.all([holder.hold(true), holder.hold(true)])).toEqual([true, true]);
  const pid = Number(await readFile(started, 'utf8')); // of one alone
  expect(process.kill(pid, 0)).toBe(true);
  await holder.hold(false);
  expect(() => process.kill(pid, 0)).toThrow('ESRCH');
  await rm(folder, { recursive: true });
});

test.each([
  ['is missing', holderOf('no-such-program')],
  ['refuses', holderOf(process.execPath, '-e', 'process.exit(1)')],
])('a computer whose program for it %s isn’t held awake', async (_, holder) => {
  expect(await holder.hold(true)).toBe(false);
});
