import { pressureColor } from '../../core/map/colourScales';
import { useLayerTime } from '../../core/session/useLayerTime';
import { forecast } from '../texts';
import { useViewWeather } from '../view/useViewWeather';
import { isobarStyle } from './isobarStyle';
import { PressureChart } from './PressureChart';
import { usePressureOnChart, usePublishPressure } from './usePressureOnChart';

/** Layer with the isobars of the GRIB file in use, else of the public forecast. */
export function IsobarLayer() {
  const moment = useLayerTime({ hourOnly: forecast.isobars });
  const weather = useViewWeather('pressure', moment);
  usePublishPressure('isobars', weather, moment);
  const { grid, timeMs, source } = weather;
  // The synoptic chart has isobars of the public forecast. While it is shown, this layer draws only those of a GRIB
  // file, and only if both are for the same time: with a satellite image, the synoptic chart shows the hour of the
  // image.
  const isCoveredBySynoptic = usePressureOnChart(({ synoptic }) => {
    if (!synoptic?.grid) return false;
    return source === 'forecast' || synoptic.timeMs !== timeMs;
  });
  return (
    grid &&
    !isCoveredBySynoptic && (
      <PressureChart weather={grid} timeMs={timeMs} colourOf={pressureColor} styleOf={isobarStyle} />
    )
  );
}
