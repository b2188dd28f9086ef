import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { fetchManyPoints, type PointSeries } from '../../core/net/manyPoints';

const LEVEL = 'sea_level_height_msl';
const FRESH_MS = 3 * HOUR_MS;
/** Some twenty views. */
const MOST_PLACES = 3000;

const keyOf = ({ lat, lng }: LatLng) => `${lat.toFixed(3)},${lng.toFixed(3)}`;

/** The hourly sea levels of single places, by their position. */
export const useSeaLevels = create<{ places: ReadonlyMap<string, PointSeries> }>()(() => ({
  places: new Map(),
}));

/** Asks for the places that aren't known yet, or no longer new. Throws with a text for the sailor. */
export async function fetchSeaLevels(nodes: readonly LatLng[], signal: AbortSignal): Promise<void> {
  const { places } = useSeaLevels.getState();
  const isKnown = (node: LatLng) => Date.now() - (places.get(keyOf(node))?.fetchedAt ?? 0) < FRESH_MS;
  const missing = nodes.filter((node) => !isKnown(node));
  if (missing.length === 0) return;
  const found = await fetchManyPoints(missing, { marine: [LEVEL] }, signal);
  signal.throwIfAborted();
  const newest = found.map((series, i) => [keyOf(missing[i] as LatLng), series] as const);
  useSeaLevels.setState((known) => ({
    places: new Map([...known.places, ...newest].slice(-MOST_PLACES)),
  }));
}

/** Null where nobody tells it for that hour. */
export function seaLevelAt(places: ReadonlyMap<string, PointSeries>, node: LatLng, timeMs: number) {
  const series = places.get(keyOf(node));
  const hour = series?.times.indexOf(Math.floor(timeMs / HOUR_MS) * HOUR_MS) ?? -1;
  const level = series?.values[LEVEL]?.[hour];
  return series && level != null
    ? { value: level, source: 'forecast' as const, fetchedAt: series.fetchedAt }
    : null;
}
