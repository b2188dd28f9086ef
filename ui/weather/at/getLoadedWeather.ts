import { memoizeLast } from '../../core/memoizeLast';
import { renewedAtMs } from '../../core/net/forecastAge';
import { cachedForecasts } from '../../core/net/forecastCache';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import type { ForecastArea } from '../areas/forecastArea';
import { useForecastAreas } from '../areas/useForecastAreas';
import type { GribFile } from '../grib/decode/gribFile';
import { withTotalSea } from '../grib/files/totalSea';
import { useGribStack } from '../grib/files/useGribStack';
import { useViewSea } from '../view/useViewSea';
import type { LoadedWeather } from './weatherAt';

const memoizedWeather = memoizeLast(
  (
    file: GribFile | null,
    otherFiles: readonly GribFile[],
    /** Currents and sea levels for the chart's view. */
    viewSea: ForecastArea | null,
    areas: readonly ForecastArea[],
    points: readonly ForecastPoint[],
    renewedAtMs: number,
  ): LoadedWeather => ({
    file,
    otherFiles,
    areas: viewSea ? [viewSea, ...areas] : areas,
    points,
    renewedAtMs,
  }),
);

const withTotalSeas = memoizeLast((files: readonly GribFile[]) => files.map(withTotalSea));

/** All weather data that are loaded in this window at present, for code that isn't a view. */
export const getLoadedWeather = (): LoadedWeather =>
  memoizedWeather(
    useGribStack.getState().gribFile,
    withTotalSeas(useGribStack.getState().otherFiles),
    useViewSea.getState().area,
    useForecastAreas.getState().areas,
    cachedForecasts(),
    renewedAtMs(),
  );
