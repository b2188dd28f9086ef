import { pointForecastCache } from '../../core/net/pointForecast';
import { bestFirst } from '../areas/forecastArea';
import { useForecastAreas } from '../areas/useForecastAreas';
import { useGribStack } from '../grib/files/useGribStack';
import { useViewSea } from '../view/useViewSea';
import type { WeatherOnHand } from './weatherAt';

/** All that the window knows of the weather at this moment. */
export const weatherOnHand = (): WeatherOnHand => ({
  file: useGribStack.getState().gribFile,
  areas: bestFirst([useViewSea.getState().area ?? [], useForecastAreas.getState().areas].flat()),
  points: [...pointForecastCache.values()],
  climatology: null,
});
