import { inTurn } from '../../common/inTurn';
import { type Box, boxAround, type LatLng, pathLengthNm, shiftsIntoView } from '../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../common/utcTime';
import { hasStoredAnswer } from '../core/net/ask';
import { squaresOfRoute } from '../harbours/nearWay/squaresOfWay';
import { harboursQuery } from '../harbours/osm/harbourSquares';
import { forecastWanted } from '../routing/preparePassage';
import { forecastOnBoard, restoreAreas } from '../weather/areas/useForecastAreas';
import { OLD_AFTER_MS } from '../weather/at/weatherAt';
import { type GribCacheEntry, listCachedGribs } from '../weather/grib/files/gribCache';
import { areaOfRoute } from '../weather/useRouteArea';
import { mayFetchTiles, tilesOfRoute, tilesOnBoard } from './routeTiles';

/** What is there for one route when the network isn't. */
export interface OnBoard {
  /** The oldest and shortest that chart and routing will use; null when either lacks one. */
  forecast: { fetchedAt: number; endMs: number; hasSea: boolean } | null;
  /** The forecast file that covers the route best. */
  grib: { savedAt: number; endMs: number; hasSea: boolean } | null;
  /** Null where no service may be asked ahead. */
  tiles: { held: number; total: number } | null;
  /** Stretches of coast whose harbours are known. */
  harbours: { held: number; total: number };
}

const holds = (outer: Box, inner: Box) =>
  outer.north >= inner.north &&
  outer.south <= inner.south &&
  shiftsIntoView(outer, inner.west, inner.east).some(
    (shift) => inner.west + shift >= outer.west && inner.east + shift <= outer.east,
  );

/** When the marine service fails, a file has the wind alone. */
export const hasWindAndSea = ({ parameters }: Pick<GribCacheEntry, 'parameters'>) =>
  parameters.includes('wind_u') && parameters.includes('wave_height');

/** Of the files that hold the whole route the one that reaches farthest; one without the sea only where no other is. */
export function bestGrib(files: readonly GribCacheEntry[], waypoints: readonly LatLng[]): OnBoard['grib'] {
  const box = boxAround(waypoints);
  const covering = files
    .filter(({ bounds }) => box && holds(bounds, box))
    .map((file) => ({
      savedAt: file.importedAt,
      endMs: file.referenceTime + file.lastForecastHour * HOUR_MS,
      hasSea: hasWindAndSea(file),
    }));
  covering.sort((a, b) => Number(b.hasSea) - Number(a.hasSea) || b.endMs - a.endMs || b.savedAt - a.savedAt);
  return covering[0] ?? null;
}

/** Finding the ways of thirty routes takes a while: the first ones are known soon, and a passage can be routed meanwhile. */
const routeInTurn = inTurn();

export const lookOnBoard = (waypoints: readonly LatLng[], signal: AbortSignal): Promise<OnBoard> =>
  routeInTurn(() => lookNow(waypoints, signal));

async function lookNow(waypoints: readonly LatLng[], signal: AbortSignal): Promise<OnBoard> {
  signal.throwIfAborted();
  await restoreAreas();
  const routing = await forecastWanted(waypoints, signal).catch(() => null); // no way by water: nothing to route
  signal.throwIfAborted();
  const boxes = [routing?.box, await areaOfRoute(waypoints, signal)].filter((box) => box != null);
  const areas = boxes.map(forecastOnBoard);
  const found = areas.filter((area) => area !== null);
  const forecast =
    found.length > 0 && found.length === areas.length
      ? {
          fetchedAt: Math.min(...found.map(({ fetchedAt }) => fetchedAt)),
          endMs: Math.min(...found.map(({ grid }) => grid.timeRange?.endMs ?? 0)),
          hasSea: found.every(({ grid }) => grid.series.waveHeight !== undefined),
        }
      : null;
  const squares = await squaresOfRoute(waypoints, signal);
  const known = await Promise.all(
    squares.map((square) => hasStoredAnswer('overpass', harboursQuery(square))),
  );
  const held = mayFetchTiles() ? await tilesOnBoard() : null;
  const urls = held ? tilesOfRoute(waypoints) : [];
  return {
    forecast,
    grib: bestGrib(await listCachedGribs(), waypoints),
    tiles: held && { held: urls.filter((url) => held.has(url)).length, total: urls.length },
    harbours: { held: known.filter(Boolean).length, total: squares.length },
  };
}

/** What a cruising boat makes good. */
const PASSAGE_KN = 5;
/** Forecasts for chart and file are made for a week: a longer passage begins with one of today. */
const LONGEST_MS = 6 * DAY_MS;

/** Until when the weather must be known to leave now. */
export const neededUntil = (waypoints: readonly LatLng[], now: number) =>
  now + Math.min(LONGEST_MS, (pathLengthNm(waypoints) / PASSAGE_KN) * HOUR_MS);

/** Nobody should leave with yesterday's forecast. */
export const isOld = (cameAt: number, now: number) => now - cameAt > OLD_AFTER_MS;

/** `hasMap` when its tiles can be fetched, or charts of the sailor's own have the whole way: the built-in coast is none. */
export const isReady = ({ forecast, grib, tiles }: OnBoard, hasMap: boolean, untilMs: number, now: number) =>
  forecast?.hasSea === true &&
  forecast.endMs >= untilMs &&
  !isOld(forecast.fetchedAt, now) &&
  grib?.hasSea === true &&
  grib.endMs >= untilMs &&
  !isOld(grib.savedAt, now) &&
  hasMap &&
  (tiles === null || tiles.held === tiles.total);
