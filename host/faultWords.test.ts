/*
 * Checks that the host's own faults carry an English and a French text, while the single message
 * of a foreign error fills both places.
 */
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { wordsOf } from '../common/fault';
import { UnexpectedExit } from './childProgram';
import { ensureRoom } from './diskRoom.mjs';
import { failureReason } from './outgoing';

test('the host’s own errors are told in both languages, those of others stay as they are', async () => {
  const full = await ensureRoom(join(tmpdir(), 'any'), 2 ** 60).catch(wordsOf);
  expect(full?.[1]).toMatch(/^Place insuffisante : il faut \d+ Mo, et \d+ Mo sont disponibles$/);
  expect(wordsOf(new UnexpectedExit({ code: 3, signal: null }))[1]).toMatch(/ \(code 3\)$/);
  // Nothing normally listens on port 1, so `fetch` rejects; only the pair's shape is checked, not
  // its wording.
  const refused = await fetch('http://127.0.0.1:1').catch(failureReason);
  expect(refused).toEqual([expect.any(String), expect.any(String)]);
  expect(wordsOf(new Error('EIO: disk'))).toEqual(['EIO: disk', 'EIO: disk']);
});
