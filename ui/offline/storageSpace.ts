import { TextError } from '../core/i18n/textError';
import { desktopBridge } from '../core/net/desktopBridge';
import { offline as texts } from './texts';

const MIB = 1024 ** 2;
/** Stays free for what the sailor makes. */
const KEPT_FREE = 300 * MIB;

/**
 * Storage used and available to the page, in bytes. The browser's estimate doesn't look at the disk, but the host
 * does.
 */
export async function storageSpace(): Promise<{ usage: number; quota: number }> {
  const { usage = 0, quota = 0 } = (await navigator.storage?.estimate?.()) ?? {};
  const free = (await desktopBridge()?.freeDiskBytes()) ?? Number.POSITIVE_INFINITY;
  return { usage, quota: Math.min(quota, usage + free) };
}

/** Throws with a text for the sailor when that many bytes would leave too little room. */
export async function ensureRoom(needed: number, keptFree = KEPT_FREE): Promise<void> {
  const { usage, quota } = await storageSpace();
  const free = Math.max(0, quota - usage - keptFree);
  if (needed <= free) return;
  const values = { megabytes: Math.ceil(needed / MIB), free: Math.floor(free / MIB) };
  throw new TextError(texts.noRoom, values);
}
