/*
 * Picks the weather for the second chart's isobars and hands it to `PressureChart`. A loaded GRIB
 * file comes first, then the shown forecast area; with neither, the choice is left to
 * `useViewWeather`.
 */
import { pressureColor } from '../../core/map/colourScales';
import { hourShown, type Moment } from '../../core/session/useShown';
import { shownArea, useForecastAreas } from '../areas/useForecastAreas';
import { useShownWeather } from '../chart/shownWeather';
import { useGribStack } from '../grib/files/useGribStack';
import { isobarStyle } from '../pressure/isobarStyle';
import { PressureChart } from '../pressure/PressureChart';
import { useViewWeather } from '../view/useViewWeather';

/** Isobars of the second chart, from the same source as its weather symbols: the GRIB file in use, or the forecast shown. */
export function ComparedPressure() {
  const { moment } = useShownWeather();
  const hasFile = useGribStack((s) => s.gribFile !== null);
  const area = useForecastAreas(shownArea);
  // The file is tested first, so it wins even when a forecast area is shown.
  if (hasFile || !area) return <PressureOfView moment={moment} />;
  return (
    <PressureChart
      weather={area.grid}
      timeMs={hourShown(moment)}
      colourOf={pressureColor}
      styleOf={isobarStyle}
    />
  );
}

/**
 * A component of its own, so that the `useViewWeather` hook runs just when its result is needed.
 */
function PressureOfView({ moment }: { moment: Moment }) {
  // Nothing is drawn while there is no grid.
  const { grid, timeMs } = useViewWeather('pressure', moment);
  return (
    grid && <PressureChart weather={grid} timeMs={timeMs} colourOf={pressureColor} styleOf={isobarStyle} />
  );
}
