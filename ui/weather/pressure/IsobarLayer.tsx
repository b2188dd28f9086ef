import { pressureColor } from '../../core/map/colourScales';
import { useShown } from '../../core/session/useShown';
import { useViewWeather } from '../view/useViewWeather';
import type { Isobar } from './isobars';
import { type IsobarStyle, PressureChart } from './PressureChart';
import { useTellPressure } from './usePressureOnChart';

const styleOf = ({ isMajor }: Isobar): IsobarStyle =>
  isMajor ? { weight: 2.5, opacity: 0.85 } : { weight: 1.5, opacity: 0.5 };

/** The pressure of the weather that the chart shows: of the forecast file in use, else of the public forecast. */
export function IsobarLayer() {
  const moment = useShown();
  const weather = useViewWeather('pressure', moment);
  useTellPressure('isobars', weather, moment);
  const { grid, at } = weather;
  return (
    grid && (
      <PressureChart weather={grid} moment={moment} at={at} colourOf={pressureColor} styleOf={styleOf} />
    )
  );
}
