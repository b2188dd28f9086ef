/*
 * Lets the alarm ring with a fake `pw-play` first in the PATH. Each run of that script adds one
 * newline to `played`, so the file's length is the number of attempts, including the failed second
 * one.
 */
import { chmod, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { wakeCrew } from './wakeCrew.mjs';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

test.skipIf(process.platform !== 'linux')(
  'the alarm goes on after the sound device was busy, until somebody answers, also with a full disk',
  async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    vi.spyOn(process.stderr, 'write').mockReturnValue(true);
    const folder = await mkdtemp(join(tmpdir(), 'wake-'));
    const played = join(folder, 'played');
    // The player finds the device busy the second time.
    const player = `#!/bin/sh\ntest -s alarm.wav && echo >> ${played} && test "$(wc -l < ${played})" != 2\n`;
    await writeFile(join(folder, 'pw-play'), player);
    await chmod(join(folder, 'pw-play'), 0o755);
    vi.stubEnv('PATH', [folder, '/usr/bin', '/bin'].join(delimiter));
    // Set only after `mkdtemp` above, because `tmpdir()` reads this variable. The alarm has to
    // fall back to `/dev/shm` for its sound file.
    vi.stubEnv('TMPDIR', '/dev/full'); // as on a full disk, no file can be written there
    const times = async () => (await readFile(played, 'utf8').catch(() => '')).length;
    const stopRinging = wakeCrew(600_000);
    // Four attempts show that the ringing went on after the second one failed.
    await expect.poll(times).toBeGreaterThanOrEqual(4);
    stopRinging();
    const before = await times();
    await new Promise((resolve) => setTimeout(resolve, 1200));
    // One attempt may have been under way when the ringing was stopped.
    expect(await times()).toBeLessThanOrEqual(before + 1);
    await rm(folder, { recursive: true });
  },
);
