import { TextError } from '../core/i18n/textError';
import { desktopBridge } from '../core/net/desktopBridge';
import { offline as texts } from './texts';

const MIB = 1024 ** 2;
/** Disk space that is kept free for routes, logbooks and other data of the sailor. */
const RESERVE_BYTES = 300 * MIB;

/**
 * Storage that the page uses, and the most that it can use, in bytes. The browser's estimate ignores how full the disk is; the
 * host knows.
 */
export async function storageSpace(): Promise<{ usage: number; quota: number }> {
  const { usage = 0, quota = 0 } = (await navigator.storage?.estimate?.()) ?? {};
  const free = (await desktopBridge()?.freeDiskBytes()) ?? Number.POSITIVE_INFINITY;
  return { usage, quota: Math.min(quota, usage + free) };
}

/** Throws a `TextError` if storing this much would leave less than the reserve. */
export async function ensureRoom(neededBytes: number, reserveBytes = RESERVE_BYTES): Promise<void> {
  const { usage, quota } = await storageSpace();
  const free = Math.max(0, quota - usage - reserveBytes);
  if (neededBytes <= free) return;
  const values = { megabytes: Math.ceil(neededBytes / MIB), free: Math.floor(free / MIB) };
  throw new TextError(texts.noRoom, values);
}
