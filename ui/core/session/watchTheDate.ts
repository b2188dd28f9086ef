import { monthAt, setMonth, useMonth } from './useMonth';
import { advanceShownTime, useShown, utcMidnight } from './useShown';

/** For a page that stays open for days: what it shows goes on with the clock. */
export function advanceToDate(now = Date.now()) {
  const { today } = useShown.getState();
  advanceShownTime(now);
  if (utcMidnight(now) === today) return;
  // The climate of another month is there because the sailor wants to see it.
  if (useMonth.getState().month === monthAt(today)) setMonth(monthAt(now));
}

const LOOK_EVERY_MS = 20_000;

export function watchTheDate(): () => void {
  const timer = setInterval(advanceToDate, LOOK_EVERY_MS);
  return () => clearInterval(timer);
}
