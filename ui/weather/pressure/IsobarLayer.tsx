import { pressureColor } from '../../core/map/colourScales';
import { useShown } from '../../core/session/useShown';
import { useViewWeather } from '../view/useViewWeather';
import { isobarStyle } from './isobarStyle';
import { PressureChart } from './PressureChart';
import { usePressureOnChart, useTellPressure } from './usePressureOnChart';

/** The pressure of the weather that the chart shows: of the forecast file in use, else of the public forecast. */
export function IsobarLayer() {
  const moment = useShown();
  const weather = useViewWeather('pressure', moment);
  useTellPressure('isobars', weather, moment);
  const { grid, at, source } = weather;
  // The weather chart draws the public forecast's lines too: once is enough. With an earlier satellite picture it has
  // those of another hour, which nobody could tell from these.
  const isDrawn = usePressureOnChart(({ synoptic }) => {
    if (!synoptic?.grid) return false;
    return source === 'forecast' || synoptic.at !== at || synoptic.moment.span !== moment.span;
  });
  return (
    grid &&
    !isDrawn && (
      <PressureChart weather={grid} moment={moment} at={at} colourOf={pressureColor} styleOf={isobarStyle} />
    )
  );
}
