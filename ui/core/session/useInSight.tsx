import { useEffect, useRef } from 'react';
import type { LatLng } from '../../../common/sphere';
import { useChartRoom } from '../kit/chartRoom';
import { keepInSight } from './useFlyTo';

/** Once the panel stands, and once the chart's buttons do that a busy computer loads late. */
const LOOKS_MS = [500, 5000];

/** For `again`: changes each time that a way is twice as long, or half. */
export const doublings = (metres: number) => Math.round(Math.log2(Math.max(100, metres)));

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
    let isGone = false;
    const look = () => isGone || keepInSight(latest.current);
    // A panel finds its place only when it is drawn.
    const lookOnceDrawn = () => requestAnimationFrame(() => requestAnimationFrame(look));
    const timers = LOOKS_MS.map((ms) => setTimeout(lookOnceDrawn, ms));
    return () => {
      isGone = true;
      for (const timer of timers) clearTimeout(timer);
    };
  }, [size, known.length, again]);
}
