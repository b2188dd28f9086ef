import { pointForecastCache } from '../../core/net/pointForecast';
import { bestFirst } from '../areas/forecastArea';
import { useForecastAreas } from '../areas/useForecastAreas';
import { useGribStack } from '../grib/files/useGribStack';
import type { WeatherOnHand } from './weatherAt';

/** All that the window knows of the weather now, for what isn't a view. Who can do with the climate adds it. */
export function weatherOnHand(): WeatherOnHand {
  return {
    file: useGribStack.getState().gribFile,
    areas: bestFirst(useForecastAreas.getState().areas),
    points: [...pointForecastCache.values()],
    climatology: null,
  };
}
