import type { Text } from '../i18n/texts';
import { desktopBridge } from '../net/desktopBridge';
import { reportProblem } from '../store/problems';
import { SYSTEM } from '../system';
import { alarm } from './texts';

/** What the computer must stay awake for: "alarm", "anchor". One set for the whole window. */
const reasons = new Set<string>();

/** Keeps the computer awake while there is at least one reason, and its screen on while the window is visible. */
export function keepAwake(reason: string, isOn: boolean): void {
  if (isOn) reasons.add(reason);
  else reasons.delete(reason);
  void updateWakeLock();
  void updateHost();
}

/** Returns a function that requests or releases the browser's wake lock, depending on the reasons. */
function createWakeLock() {
  let lock: WakeLockSentinel | null = null;
  let isRequested = false;
  let isWarned = false;
  /** Without the desktop program, a watch lasts only as long as the screen is on. */
  const warnOnce = () => {
    if (lock || isWarned || desktopBridge() || !isWatching()) return;
    isWarned = true;
    reportProblem({ id: 'screen', text: alarm.screenTurnsOff });
  };
  return async function update() {
    if (reasons.size === 0) {
      void lock?.release();
      lock = null;
      return;
    }
    if (lock || isRequested || globalThis.document?.visibilityState !== 'visible') return;
    if (!navigator.wakeLock) {
      warnOnce();
      return;
    }
    isRequested = true;
    lock = await navigator.wakeLock.request('screen').catch(() => null); // refused on a weak battery
    isRequested = false;
    warnOnce();
    lock?.addEventListener('release', () => {
      lock = null;
    });
    if (reasons.size === 0) void update(); // the last reason ended during the request
  };
}

interface Battery extends EventTarget {
  charging: boolean;
}

async function readBattery(): Promise<Battery | null> {
  const { getBattery } = navigator as { getBattery?: () => Promise<Battery> };
  return (await getBattery?.call(navigator).catch(() => null)) ?? null;
}

/**
 * Whether a watch is on. Without one there is no warning about sleep: while an alarm sounds, the user has more urgent things to
 * read.
 */
const isWatching = () => [...reasons].some((reason) => reason !== 'alarm');

/**
 * Returns a function that asks the desktop program to prevent the computer's sleep, or to allow it again. Works also while the
 * window is minimised. If sleep can't be prevented during a watch, the user is warned once.
 */
function createHostLock() {
  let lastRequest: boolean | null = null;
  let isHeld: Promise<boolean> = Promise.resolve(false);
  let isWarned = false;
  let battery: Battery | null = null;

  const warnOnce = (text: Text) => {
    if (!isWatching() || isWarned) return;
    isWarned = true;
    reportProblem({ id: 'sleep', text });
  };
  const checkBattery = () => {
    if (battery && !battery.charging) warnOnce(alarm.sleepsOnBattery);
  };
  /**
   * Laptops with Modern Standby sleep on battery once their screen has been off for a while, even when asked not to.
   */
  const watchBattery = async () => {
    if (!battery) {
      battery = await readBattery();
      battery?.addEventListener('chargingchange', checkBattery);
    }
    checkBattery();
  };

  return async () => {
    const isWanted = reasons.size > 0;
    const host = desktopBridge();
    if (!host) return;
    if (isWanted !== lastRequest) isHeld = host.keepAwake(isWanted).catch(() => false);
    lastRequest = isWanted;
    if (!isWatching() || isWarned) return;
    if (!(await isHeld)) warnOnce(alarm.mayFallAsleep);
    else if (SYSTEM === 'windows') await watchBattery();
  };
}

const updateWakeLock = createWakeLock();
const updateHost = createHostLock();

// The system releases the wake lock while the window is hidden.
globalThis.document?.addEventListener('visibilitychange', () => void updateWakeLock());
void updateHost(); // after a reload the host may still be preventing sleep for the previous page
