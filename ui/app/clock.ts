/*
 * Translates between the shared moment in `useShown` and the day, hour and step index that the
 * weather views use. The hook derives these values at each render, and the two setters turn them
 * back into a moment.
 */
import { DAY_MS, HOUR_MS } from '../../common/utcTime';
import { showTime, useShown, utcMidnight } from '../core/session/useShown';
import { gribStepValidTimeMs } from '../weather/grib/decode/gribFile';
import { useGribStack } from '../weather/grib/files/useGribStack';

/** The moment shown, as the weather's views still take it. */
export function useForecastClock() {
  const { at, span, today } = useShown();
  // The step index is that of the first step at or after the moment: -1 if all are earlier, 0
  // without a file.
  const gribFile = useGribStack((s) => s.gribFile);
  const hour = Math.floor((at - utcMidnight(at)) / HOUR_MS);
  return {
    today,
    forecastDay: Math.round((utcMidnight(at) - today) / DAY_MS),
    forecastHour: span === 'day' ? null : hour,
    gribTimeStep: gribFile ? gribFile.timeSteps.findIndex((step) => gribStepValidTimeMs(step) >= at) : 0,
  };
}

export function setForecastTime(day: number, hour: number | null) {
  const { today } = useShown.getState();
  // Day 2 and hour 6 give today plus 54 hours. A null hour shows the whole day.
  showTime(today + day * DAY_MS + (hour ?? 0) * HOUR_MS, hour === null ? 'day' : 'hour');
}

export function setGribTimeStep(index: number) {
  const step = useGribStack.getState().gribFile?.timeSteps[index];
  if (step) showTime(gribStepValidTimeMs(step));
}
