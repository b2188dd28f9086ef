import { memoizeLast } from '../../core/memoizeLast';
import { renewedAtMs } from '../../core/net/forecastAge';
import { cachedForecasts } from '../../core/net/forecastCache';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import type { ForecastArea } from '../areas/forecastArea';
import { useForecastAreas } from '../areas/useForecastAreas';
import type { GribFile } from '../grib/decode/gribFile';
import { useGribStack } from '../grib/files/useGribStack';
import { useViewSea } from '../view/useViewSea';
import type { LoadedWeather } from './weatherAt';

const memoizedWeather = memoizeLast(
  (
    file: GribFile | null,
    /** Currents and sea levels for the chart's view. */
    viewSea: ForecastArea | null,
    areas: readonly ForecastArea[],
    points: readonly ForecastPoint[],
    renewedAtMs: number,
  ): LoadedWeather => ({
    file,
    areas: viewSea ? [viewSea, ...areas] : areas,
    points,
    renewedAtMs,
  }),
);

/** All weather data that are loaded in this window at present, for code that isn't a view. */
export const getLoadedWeather = (): LoadedWeather =>
  memoizedWeather(
    useGribStack.getState().gribFile,
    useViewSea.getState().area,
    useForecastAreas.getState().areas,
    cachedForecasts(),
    renewedAtMs(),
  );
