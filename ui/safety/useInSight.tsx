import { useEffect, useRef } from 'react';
import type { LatLng } from '../../common/sphere';
import { useChartRoom } from '../core/kit/floating';
import { keepInSight } from '../core/session/useFlyTo';

/** A panel finds its place first, and a flight that has begun ends. */
const SETTLED_MS = 1200;

/**
 * What a panel speaks of comes out from under it: when the panel opens, when the chart gets another size, and when
 * `again` changes. In between the sailor moves the chart at will.
 */
export function useInSight(places: readonly (LatLng | null)[], again?: unknown): void {
  const size = useChartRoom(({ room }) => `${room?.clientWidth} ${room?.clientHeight}`);
  const known = places.filter((place) => place !== null);
  const latest = useRef(known);
  latest.current = known;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of these looks again
  useEffect(() => {
    const timer = setTimeout(() => keepInSight(latest.current), SETTLED_MS);
    return () => clearTimeout(timer);
  }, [size, known.length, again]);
}
