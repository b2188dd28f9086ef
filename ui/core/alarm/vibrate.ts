const PATTERN_MS = [300, 100, 300, 100, 500];
const REPEAT_MS = 1500;

let timer: ReturnType<typeof setInterval> | undefined;

/** Shakes the device until it is told to stop, where it can. */
export function vibrate(isOn: boolean): void {
  if (isOn === (timer !== undefined) || !globalThis.navigator?.vibrate) return;
  clearInterval(timer);
  timer = undefined;
  if (!isOn) {
    navigator.vibrate(0);
    return;
  }
  const shake = () => navigator.vibrate(PATTERN_MS);
  shake();
  timer = setInterval(shake, REPEAT_MS);
}
