import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { sleepInhibitor } from './keepAwake';

/**
 * A stand-in for the program that prevents sleep. It writes its process id to a file, and ends when its input ends, as those of
 * Linux and macOS do.
 */
const INHIBITOR = `require('fs').appendFileSync(process.argv[1], process.pid + ' ');
process.stdin.resume();`;

const inhibitorWith = (...program: [string, ...string[]]) => sleepInhibitor({ [process.platform]: program });

test('a single program prevents sleep, and ends when sleep is allowed again', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'awake-'));
  const started = join(folder, 'started');
  const inhibitor = inhibitorWith(process.execPath, '-e', INHIBITOR, started);
  expect(await Promise.all([inhibitor.preventSleep(true), inhibitor.preventSleep(true)])).toEqual([
    true,
    true,
  ]);
  const pid = Number(await readFile(started, 'utf8')); // not a number if two programs had started
  expect(process.kill(pid, 0)).toBe(true);
  await inhibitor.preventSleep(false);
  expect(() => process.kill(pid, 0)).toThrow('ESRCH');
  await rm(folder, { recursive: true });
});

test('sleep can be prevented again while the last program is still ending', async () => {
  const slowToEnd = `process.stdin.resume().on('end', () => setTimeout(() => {}, 300));`;
  const inhibitor = inhibitorWith(process.execPath, '-e', slowToEnd);
  await inhibitor.preventSleep(true);
  const allowed = inhibitor.preventSleep(false);
  expect(await inhibitor.preventSleep(true)).toBe(true);
  await allowed;
  await inhibitor.preventSleep(false);
});

test.each([
  ['is missing', inhibitorWith('no-such-program')],
  ['fails', inhibitorWith(process.execPath, '-e', 'process.exit(1)')],
])('`preventSleep` returns false if its program %s', async (_, inhibitor) => {
  expect(await inhibitor.preventSleep(true)).toBe(false);
});
