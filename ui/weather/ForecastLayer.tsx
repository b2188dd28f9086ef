import { useLightChart } from '../core/map/useLightChart';
import { ForecastGridLayer } from './chart/ForecastGridLayer';
import { GribOverlayLayer } from './chart/GribOverlayLayer';
import { WeatherInPopup } from './chart/WeatherInPopup';
import { useGribStack } from './grib/files/useGribStack';
import { WeatherInMotion } from './motion/WeatherInMotion';

/** The weather on the main chart: from the GRIB file in use, else from the public forecast. */
export function ForecastLayer() {
  const hasFile = useGribStack((s) => s.gribFile !== null);
  // Symbols keep the colours they were drawn in, so the layer is mounted anew when the chart turns light or dark.
  const colours = useLightChart() ? 'dark' : 'bright';
  return (
    <>
      {hasFile ? <GribOverlayLayer key={colours} /> : <ForecastGridLayer key={colours} />}
      <WeatherInMotion />
      <WeatherInPopup />
    </>
  );
}
