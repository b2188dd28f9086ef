/*
 * Runs the build of the time zones in a temporary folder, with short Node scripts as its commands,
 * and checks the state and the English message that each outcome leaves.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { TimeZoneDataManager } from './timeZoneData';

const run = (script: string) => [process.execPath, '-e', script] as const;
/**
 * The paths are relative, so the script finds the right place only because the commands run with
 * the temporary folder as their working directory.
 */
const WRITES = `const fs = require('fs'); fs.mkdirSync('ui/page/public/timezones', { recursive: true });
  fs.writeFileSync('ui/page/public/timezones/timezones.json', '{}')`;

// In the second case a command that would write the file follows the failing one: going on after a
// failure would give 'ready' instead of 'error'.
test.each([
  ['built by the commands', [run(WRITES)], 'ready', /made with/],
  ['an error when a command fails', [run('process.exit(3)'), run(WRITES)], 'error', /exit code 3/],
  ['an error when the commands write none', [run('')], 'error', /wrote no time zones/],
])('missing time zones are %s', async (_, commands, state, message) => {
  const folder = await mkdtemp(join(tmpdir(), 'zones-'));
  const data = new TimeZoneDataManager(
    folder,
    commands.map(([command, ...args]) => [command, ...args]),
  );
  await data.ensureData();
  const status = data.getStatus();
  expect(status.state).toBe(state);
  expect([status.message].flat()[0]).toMatch(message);
  await rm(folder, { recursive: true });
});
