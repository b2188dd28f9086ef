import { monthAt, setMonth, useMonth } from './useMonth';
import { advanceShownTime, useShown, utcMidnight } from './useShown';

/** Advances the shown hour and month with the clock, unless the sailor has chosen others. */
export function advanceToDate(now = Date.now()) {
  const { today } = useShown.getState();
  advanceShownTime(now);
  if (utcMidnight(now) === today) return;
  // If another month is shown, the sailor has chosen it.
  if (useMonth.getState().month === monthAt(today)) setMonth(monthAt(now));
}

const INTERVAL_MS = 20_000;

/** Keeps the shown hour and month up to date while the window stays open for days. Returns the function that stops this. */
export function watchTheDate(): () => void {
  const timer = setInterval(advanceToDate, INTERVAL_MS);
  return () => clearInterval(timer);
}
