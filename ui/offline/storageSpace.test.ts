import { afterEach, expect, test, vi } from 'vitest';
import { ensureRoom } from './storageSpace';

const MIB = 1024 ** 2;

afterEach(() => vi.unstubAllGlobals());

// 300 MB always stay free as a reserve.
test.each([
  [
    'a browser that reports a gigabyte on a full disk',
    1000,
    6,
    'The disk is too full: this takes up to 26 MB',
  ],
  ['little more than the reserve', 1000, 320, '20 MB can be used'],
  ['enough space', 1000, 400, null],
  ['a plain browser, without the desktop program', 320, null, '20 MB can be used'],
])('whether 26 MB can be stored with %s', async (_, quotaMb, diskMb, reason) => {
  vi.stubGlobal('navigator', { storage: { estimate: async () => ({ usage: 0, quota: quotaMb * MIB }) } });
  const freeDiskBytes = async () => (diskMb ?? 0) * MIB;
  if (diskMb !== null) vi.stubGlobal('desktopBridge', { isDesktop: true, freeDiskBytes });
  const room = ensureRoom(26 * MIB);
  await (reason === null ? expect(room).resolves.toBeUndefined() : expect(room).rejects.toThrow(reason));
});
