import { openChartLibrary } from '../charts/openChartLibrary';
import { warmForecastCache } from '../core/net/pointForecast';
import { keepOverlays, whenSwitchedOn } from '../core/session/overlays';
import { keepChartPlace } from '../core/session/useChartPlace';
import { showTime, showTimesOf, useShown, utcMidnight } from '../core/session/useShown';
import { watchTheDate } from '../core/session/watchTheDate';
import { gribStepValidTimeMs } from '../weather/grib/decode/gribFile';
import { useGribStack } from '../weather/grib/files/useGribStack';
import { sessionSteps } from './features';
import { initialState, useApp } from './state';

/** What goes on for as long as the window is open. Each begins at once and answers how it ends. */
const SESSION: readonly (() => () => void)[] = [
  keepOverlays,
  () => whenSwitchedOn('showForecast', showPresentHour),
  keepChartPlace,
  restoreGribs,
  openChartLibrary,
  watchTheDate,
  ...sessionSteps,
];

/** Restores the last session and keeps this one, until the answer is called. */
export function openSession(): () => void {
  useApp.setState(initialState(), true);
  void warmForecastCache();
  const ends = SESSION.map((begin) => begin());
  return () => {
    for (const end of ends.reverse()) end();
  };
}

function restoreGribs() {
  const unsubscribe = useGribStack.subscribe(({ stack, gribFile }, before) => {
    if (gribFile !== before.gribFile) showTimesOf(gribFile?.timeSteps.map(gribStepValidTimeMs) ?? null);
    // A file that comes into use shows the present, not the first hour of its run.
    if (gribFile && stack[0] !== before.stack[0]) showTime(Date.now());
  });
  void useGribStack.getState().restoreGribs();
  return unsubscribe;
}

/** Today's forecast begins with the hour that it is. */
function showPresentHour() {
  const { at, steps, today } = useShown.getState();
  if (!steps && utcMidnight(at) === today) showTime(Date.now());
}
