/*
 * Checks that a French text can be found from the English message alone, and that a message
 * without a translation comes back unchanged.
 */
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { hostWordsInFrench } from '../common/hostWordsInFrench';
import { messageOf } from '../common/messageOf';
import { UnexpectedExit } from './childProgram';
import { ensureRoom } from './diskRoom.mjs';

test('the host’s own error messages are translated into French, those of others stay as they are', async () => {
  const full = await ensureRoom(join(tmpdir(), 'any'), 2 ** 60).catch(messageOf);
  // The amounts depend on the machine's disk, so any digits match; `String` lets a missing
  // rejection fail here as "undefined".
  expect(hostWordsInFrench(String(full))).toMatch(
    /^Place insuffisante : il faut \d+ Mo, et \d+ Mo sont disponibles$/,
  );
  expect(hostWordsInFrench(new UnexpectedExit({ code: 3, signal: null }).message)).toBe(
    'arrêt inattendu (code 3)',
  );
  expect(hostWordsInFrench('HTTP 503 for http://a/b')).toBe('HTTP 503 for http://a/b');
});
