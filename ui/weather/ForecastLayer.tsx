import { useLightChart } from '../core/map/useLightChart';
import { ForecastGridLayer } from './chart/ForecastGridLayer';
import { GribOverlayLayer } from './chart/GribOverlayLayer';
import { useGribStack } from './grib/files/useGribStack';
import { WeatherInMotion } from './motion/WeatherInMotion';

/** The weather on the main chart: of the forecast file in use, else of the public forecast. */
export function ForecastLayer() {
  const hasFile = useGribStack((s) => s.gribFile !== null);
  const colours = useLightChart() ? 'dark' : 'bright'; // the symbols keep those that they were drawn in
  return (
    <>
      {hasFile ? <GribOverlayLayer key={colours} /> : <ForecastGridLayer key={colours} />}
      <WeatherInMotion />
    </>
  );
}
