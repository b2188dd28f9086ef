import { type Box, boxAround, type LatLng, pathLengthNm, shiftsIntoView } from '../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../common/utcTime';
import { forecastWanted } from '../routing/preparePassage';
import { forecastOnBoard, restoreAreas } from '../weather/areas/useForecastAreas';
import { listCachedGribs } from '../weather/grib/files/gribCache';
import { areaOfRoute } from '../weather/useRouteArea';
import { mayFetchTiles, tilesOfRoute, tilesOnBoard } from './routeTiles';

/** What is there for one route when the network isn't. */
export interface OnBoard {
  /** The oldest and shortest that chart and routing will use; null when either lacks one. */
  forecast: { fetchedAt: number; endMs: number; hasSea: boolean } | null;
  /** Until when a forecast file covers the route. */
  gribEndMs: number | null;
  /** Null where no service may be asked ahead. */
  tiles: { held: number; total: number } | null;
}

const holds = (outer: Box, inner: Box) =>
  outer.north >= inner.north &&
  outer.south <= inner.south &&
  shiftsIntoView(outer, inner.west, inner.east).some(
    (shift) => inner.west + shift >= outer.west && inner.east + shift <= outer.east,
  );

/** The last moment of the file that holds the whole route, and reaches farthest. */
export async function gribEndFor(waypoints: readonly LatLng[]): Promise<number | null> {
  const box = boxAround(waypoints);
  const ends = (await listCachedGribs())
    .filter(({ bounds }) => box && holds(bounds, box))
    .map(({ referenceTime, lastForecastHour }) => referenceTime + lastForecastHour * HOUR_MS);
  return ends.length > 0 ? Math.max(...ends) : null;
}

export async function lookOnBoard(waypoints: readonly LatLng[], signal: AbortSignal): Promise<OnBoard> {
  await restoreAreas();
  const routing = await forecastWanted(waypoints, signal).catch(() => null); // no way by water: nothing to route
  signal.throwIfAborted();
  const boxes = [routing?.box, await areaOfRoute(waypoints, signal)].filter((box) => box != null);
  const areas = boxes.map(forecastOnBoard);
  const known = areas.filter((area) => area !== null);
  const forecast =
    known.length > 0 && known.length === areas.length
      ? {
          fetchedAt: Math.min(...known.map(({ fetchedAt }) => fetchedAt)),
          endMs: Math.min(...known.map(({ grid }) => grid.timeRange?.endMs ?? 0)),
          hasSea: known.every(({ seaProblem }) => seaProblem === null),
        }
      : null;
  const held = mayFetchTiles() ? await tilesOnBoard() : null;
  const urls = held ? tilesOfRoute(waypoints) : [];
  return {
    forecast,
    gribEndMs: await gribEndFor(waypoints),
    tiles: held && { held: urls.filter((url) => held.has(url)).length, total: urls.length },
  };
}

/** What a cruising boat makes good. */
const PASSAGE_KN = 5;
/** Forecasts for chart and file are made for a week: a longer passage begins with one of today. */
const LONGEST_MS = 6 * DAY_MS;

/** Until when the weather must be known for who leaves now. */
export const neededUntil = (waypoints: readonly LatLng[], now: number) =>
  now + Math.min(LONGEST_MS, (pathLengthNm(waypoints) / PASSAGE_KN) * HOUR_MS);

/** `hasMap` when its tiles can be fetched, or charts of the sailor's own have the whole way: the built-in coast is none. */
export const isReady = ({ forecast, gribEndMs, tiles }: OnBoard, hasMap: boolean, untilMs: number) =>
  forecast?.hasSea === true &&
  forecast.endMs >= untilMs &&
  (gribEndMs ?? 0) >= untilMs &&
  hasMap &&
  (tiles === null || tiles.held === tiles.total);
