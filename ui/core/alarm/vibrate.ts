const PATTERN_MS = [300, 100, 300, 100, 500];
const REPEAT_MS = 1500;

/** Repeats the pattern; undefined while the device doesn't vibrate. One timer for the whole program, as there is one device. */
let timer: ReturnType<typeof setInterval> | undefined;

/** Starts or stops vibrating, on devices that can. */
export function vibrate(isOn: boolean): void {
  if (isOn === (timer !== undefined) || !globalThis.navigator?.vibrate) return;
  clearInterval(timer);
  timer = undefined;
  if (!isOn) {
    navigator.vibrate(0);
    return;
  }
  const playPattern = () => navigator.vibrate(PATTERN_MS);
  playPattern();
  timer = setInterval(playPattern, REPEAT_MS);
}
