import { memoizeLast } from '../../core/memoizeLast';
import { cachedForecasts } from '../../core/net/forecastCache';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import { bestFirst, type ForecastArea } from '../areas/forecastArea';
import { useForecastAreas } from '../areas/useForecastAreas';
import type { GribFile } from '../grib/decode/gribFile';
import { useGribStack } from '../grib/files/useGribStack';
import { useViewSea } from '../view/useViewSea';
import type { WeatherOnHand } from './weatherAt';

const onHandOf = memoizeLast(
  (
    file: GribFile | null,
    ofView: ForecastArea | null,
    areas: readonly ForecastArea[],
    points: readonly ForecastPoint[],
  ): WeatherOnHand => ({ file, areas: bestFirst([ofView ?? [], areas].flat()), points, climatology: null }),
);

/** All weather data that are loaded in this window at present, for code that isn't a view. */
export const weatherOnHand = (): WeatherOnHand =>
  onHandOf(
    useGribStack.getState().gribFile,
    useViewSea.getState().area,
    useForecastAreas.getState().areas,
    cachedForecasts(),
  );
