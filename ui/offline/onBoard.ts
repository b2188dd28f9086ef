import { serialQueue } from '../../common/serialQueue';
import { type Box, boxAround, type LatLng, pathLengthNm, shiftsIntoView } from '../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../common/utcTime';
import { hasStoredResponse } from '../core/net/ask';
import { squaresOfRoute } from '../harbours/nearWay/squaresOfWay';
import { harboursQuery } from '../harbours/osm/harbourSquares';
import { forecastWanted } from '../routing/preparePassage';
import { forecastOnBoard, restoreAreas } from '../weather/areas/useForecastAreas';
import { isOldWeather } from '../weather/at/weatherAge';
import { type GribCacheEntry, listCachedGribs } from '../weather/grib/files/gribCache';
import { areaOfRoute } from '../weather/useRouteArea';
import { mayFetchTiles, tilesOfRoute, tilesOnBoard } from './routeTiles';

/** What is available for one route without a network. */
export interface OnBoard {
  /**
   * The forecasts that the chart and the routing will use: fetch time of the oldest, and end of the shortest. Null when
   * one of them is missing.
   */
  forecast: { fetchedAt: number; endMs: number; hasSea: boolean } | null;
  /** The GRIB file that covers the route best. */
  grib: { savedAt: number; endMs: number; hasSea: boolean } | null;
  /** Map tiles along the route; null when no service allows preloading. */
  tiles: { cached: number; total: number } | null;
  /** Harbours are fetched for one square degree at a time: the number of squares along the route, and of those already cached. */
  harbours: { cached: number; total: number };
}

const contains = (outer: Box, inner: Box) =>
  outer.north >= inner.north &&
  outer.south <= inner.south &&
  shiftsIntoView(outer, inner.west, inner.east).some(
    (shift) => inner.west + shift >= outer.west && inner.east + shift <= outer.east,
  );

/** Whether a file has both wind and waves. A file that the program built while the marine service failed has only wind. */
export const hasWindAndSea = ({ parameters }: Pick<GribCacheEntry, 'parameters'>) =>
  parameters.includes('wind_u') && parameters.includes('wave_height');

/**
 * Returns the file with the longest forecast among those that cover the whole route. Files with waves are preferred. Those that the
 * sailor has removed don't count: no warning uses them.
 */
export function bestGrib(files: readonly GribCacheEntry[], waypoints: readonly LatLng[]): OnBoard['grib'] {
  const box = boxAround(waypoints);
  const covering = files
    .filter(({ bounds, isRemoved }) => !isRemoved && box && contains(bounds, box))
    .map((file) => ({
      savedAt: file.importedAt,
      endMs: file.referenceTime + file.lastForecastHour * HOUR_MS,
      hasSea: hasWindAndSea(file),
    }));
  covering.sort((a, b) => Number(b.hasSea) - Number(a.hasSea) || b.endMs - a.endMs || b.savedAt - a.savedAt);
  return covering[0] ?? null;
}

/** Queue that looks up one route at a time, so that the first results appear early. */
const lookupQueue = serialQueue();

/** Looks up what is on board for a route. */
export const lookUpOnBoard = (waypoints: readonly LatLng[], signal: AbortSignal): Promise<OnBoard> =>
  lookupQueue(() => lookUp(waypoints, signal));

async function lookUp(waypoints: readonly LatLng[], signal: AbortSignal): Promise<OnBoard> {
  signal.throwIfAborted();
  await restoreAreas();
  // Rejects if there is no way by water. Then routing needs no forecast.
  const routing = await forecastWanted(waypoints, signal).catch(() => null);
  signal.throwIfAborted();
  const boxes = [routing?.box, await areaOfRoute(waypoints, signal)].filter((box) => box != null);
  const areas = boxes.map(forecastOnBoard);
  const covered = areas.filter((area) => area !== null);
  const forecast =
    covered.length > 0 && covered.length === areas.length
      ? {
          fetchedAt: Math.min(...covered.map(({ fetchedAt }) => fetchedAt)),
          endMs: Math.min(...covered.map(({ grid }) => grid.timeRange?.endMs ?? 0)),
          hasSea: covered.every(({ grid }) => grid.series.waveHeight !== undefined),
        }
      : null;
  const squares = await squaresOfRoute(waypoints, signal);
  const areHarboursCached = await Promise.all(
    squares.map((square) => hasStoredResponse('overpass', harboursQuery(square))),
  );
  const cachedTiles = mayFetchTiles() ? await tilesOnBoard() : null;
  const urls = cachedTiles ? tilesOfRoute(waypoints) : [];
  return {
    forecast,
    grib: bestGrib(await listCachedGribs(), waypoints),
    tiles: cachedTiles && { cached: urls.filter((url) => cachedTiles.has(url)).length, total: urls.length },
    harbours: { cached: areHarboursCached.filter(Boolean).length, total: squares.length },
  };
}

/** Average speed of a cruising boat. */
const CRUISING_KN = 5;
/**
 * A forecast has seven days, today included, so it reaches at least this far ahead. A longer passage can't be covered to its
 * end.
 */
const MAX_FORECAST_MS = 6 * DAY_MS;

/** The time up to which a forecast is needed, for a departure now. */
export const forecastNeededUntil = (waypoints: readonly LatLng[], now: number) =>
  now + Math.min(MAX_FORECAST_MS, (pathLengthNm(waypoints) / CRUISING_KN) * HOUR_MS);

/**
 * Whether a route can be sailed without a network. `hasMap` means that map tiles can be fetched, or that the sailor's
 * own charts cover the whole way; the built-in coast isn't enough.
 */
export const isReady = ({ forecast, grib, tiles }: OnBoard, hasMap: boolean, untilMs: number, now: number) =>
  forecast?.hasSea === true &&
  forecast.endMs >= untilMs &&
  !isOldWeather(forecast.fetchedAt, now) &&
  grib?.hasSea === true &&
  grib.endMs >= untilMs &&
  !isOldWeather(grib.savedAt, now) &&
  hasMap &&
  (tiles === null || tiles.cached === tiles.total);
