import { useLightChart } from '../core/map/useLightChart';
import { ForecastGridLayer } from './chart/ForecastGridLayer';
import { GribOverlayLayer } from './chart/GribOverlayLayer';
import { useGribStack } from './grib/files/useGribStack';
import { WeatherInMotion } from './motion/WeatherInMotion';

/** The weather on the main chart: from the GRIB file in use, else from the public forecast. */
export function ForecastLayer() {
  const hasFile = useGribStack((s) => s.gribFile !== null);
  const colours = useLightChart() ? 'dark' : 'bright'; // symbols keep their colours, so another chart mounts the layer anew
  return (
    <>
      {hasFile ? <GribOverlayLayer key={colours} /> : <ForecastGridLayer key={colours} />}
      <WeatherInMotion />
    </>
  );
}
