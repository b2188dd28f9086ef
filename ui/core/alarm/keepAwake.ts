import { desktopBridge } from '../net/desktopBridge';
import { reportProblem } from '../store/problems';
import { SYSTEM } from '../system';
import { alarm } from './texts';

const reasons = new Set<string>();
let lock: WakeLockSentinel | null = null;
let isAsked = false;

/** Keeps the computer awake for as long as there is a reason, and its screen lit while the window is seen. */
export function keepAwake(reason: string, isOn: boolean): void {
  if (isOn) reasons.add(reason);
  else reasons.delete(reason);
  void hold();
  void holdByHost();
}

async function hold() {
  const isWanted = reasons.size > 0;
  if (!isWanted) {
    void lock?.release();
    lock = null;
  } else if (!lock && !isAsked && globalThis.navigator?.wakeLock && document.visibilityState === 'visible') {
    isAsked = true;
    lock = await navigator.wakeLock.request('screen').catch(() => null); // a weak battery may refuse it
    isAsked = false;
    lock?.addEventListener('release', () => {
      lock = null;
    });
    if (reasons.size === 0) void hold();
  }
}

// The system takes the lock away while the window is hidden.
globalThis.document?.addEventListener('visibilitychange', () => void hold());

let isToldWanted: boolean | null = null;
let isHeld: Promise<boolean> = Promise.resolve(false);
let isWarned = false;

/** While an alarm sounds there are more urgent things to read. */
const isWatching = () => [...reasons].some((reason) => reason !== 'alarm');

/** The host holds off sleep also while the window is minimised. Where it can't, who starts a watch is told, once. */
async function holdByHost() {
  const isWanted = reasons.size > 0;
  const host = desktopBridge();
  if (!host) return;
  if (isWanted !== isToldWanted) isHeld = host.keepAwake(isWanted).catch(() => false);
  isToldWanted = isWanted;
  if (!isWatching() || isWarned) return;
  if (!(await isHeld)) warn(alarm.mayFallAsleep);
  else if (SYSTEM === 'windows') await watchBattery();
}

function warn(text: typeof alarm.mayFallAsleep) {
  if (!isWatching() || isWarned) return;
  isWarned = true;
  reportProblem({ id: 'sleep', text });
}

interface Battery extends EventTarget {
  charging: boolean;
}

let battery: Battery | null = null;

/** Laptops with Modern Standby sleep on batteries whoever holds it off, once their screen has been dark for a while. */
async function watchBattery() {
  if (!battery) {
    const { getBattery } = navigator as { getBattery?: () => Promise<Battery> };
    battery = (await getBattery?.call(navigator).catch(() => null)) ?? null;
    battery?.addEventListener('chargingchange', lookAtBattery);
  }
  lookAtBattery();
}

function lookAtBattery() {
  if (battery && !battery.charging) warn(alarm.sleepsOnBattery);
}

void holdByHost(); // a page that was reloaded begins without a reason
