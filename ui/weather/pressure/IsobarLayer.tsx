import { pressureColor } from '../../core/map/colourScales';
import { useShown } from '../../core/session/useShown';
import { useViewWeather } from '../view/useViewWeather';
import { isobarStyle } from './isobarStyle';
import { PressureChart } from './PressureChart';
import { useTellPressure } from './usePressureOnChart';

/** The pressure of the weather that the chart shows: of the forecast file in use, else of the public forecast. */
export function IsobarLayer() {
  const moment = useShown();
  const weather = useViewWeather('pressure', moment);
  useTellPressure('isobars', weather, moment);
  const { grid, at } = weather;
  return (
    grid && (
      <PressureChart weather={grid} moment={moment} at={at} colourOf={pressureColor} styleOf={isobarStyle} />
    )
  );
}
