import { warmForecastCache } from '../core/net/pointForecast';
import { whenSwitchedOn } from '../core/session/overlays';
import { showTime, showTimesOf, useShown, utcMidnight } from '../core/session/useShown';
import { restoreAreas } from './areas/useForecastAreas';
import { useForecastView } from './chart/useForecastView';
import { type GribFile, gribStepValidTimeMs } from './grib/decode/gribFile';
import { useGribStack } from './grib/files/useGribStack';

/** What the weather does for as long as the window is open. Each step begins at once and answers how it ends. */

/** Brings back what was fetched before: single places and areas. */
export function restoreForecasts(): () => void {
  void warmForecastCache();
  void restoreAreas();
  return () => {};
}

/** An ensemble has each of its moments several times. */
const momentsOf = ({ timeSteps }: GribFile) => [...new Set(timeSteps.map(gribStepValidTimeMs))];

/** Brings back the last session's files. The chart can show only the moments that the file in use has. */
export function followGribFile(): () => void {
  const unsubscribe = useGribStack.subscribe(({ stack, gribFile }, before) => {
    if (gribFile !== before.gribFile) showTimesOf(gribFile && momentsOf(gribFile));
    // A file that comes into use shows the present, not the first hour of its run.
    if (gribFile && stack[0] !== before.stack[0]) showTime(Date.now());
  });
  void useGribStack.getState().restoreGribs();
  return unsubscribe;
}

/** Who switches the forecast on wants to see its panel, and of today the hour that it is. */
export function followForecastSwitch(): () => void {
  return whenSwitchedOn('showForecast', () => {
    useForecastView.setState({ isPanelAskedFor: true });
    const { at, steps, today } = useShown.getState();
    if (!steps && utcMidnight(at) === today) showTime(Date.now());
  });
}
