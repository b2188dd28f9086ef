const reasons = new Set<string>();
let lock: WakeLockSentinel | null = null;
let isAsked = false;

/** Keeps the screen from going dark for as long as there is a reason. */
export function keepAwake(reason: string, isOn: boolean): void {
  if (isOn) reasons.add(reason);
  else reasons.delete(reason);
  void hold();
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
