import { useEffect, useRef } from 'react';
import type { LatLng } from '../../../common/sphere';
import { useChartRoom } from '../kit/chartRoom';
import { keepInSight } from './useFlyTo';

/**
 * Delays of the two checks: the first when the panel is laid out, the second when a slow computer has loaded the buttons on
 * the chart, too.
 */
const CHECKS_MS = [500, 5000];

/** A value for `recheckKey` that changes once each time a distance doubles or halves. */
export const distanceStep = (metres: number) => Math.round(Math.log2(Math.max(100, metres)));

/**
 * Moves the chart so that no panel covers these places: when the calling panel opens, when the chart is resized, when the
 * number of places changes, and when `recheckKey` changes. In between the sailor can move the chart freely.
 */
export function useInSight(places: readonly (LatLng | null)[], recheckKey?: unknown): void {
  const size = useChartRoom(({ room }) => `${room?.clientWidth} ${room?.clientHeight}`);
  const knownPlaces = places.filter((place) => place !== null);
  const latestPlaces = useRef(knownPlaces);
  latestPlaces.current = knownPlaces;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the check is repeated when one of these values changes
  useEffect(() => {
    let isGone = false;
    const check = () => isGone || keepInSight(latestPlaces.current);
    // The panel has its final position only after it was drawn.
    const checkOnceDrawn = () => requestAnimationFrame(() => requestAnimationFrame(check));
    const timers = CHECKS_MS.map((ms) => setTimeout(checkOnceDrawn, ms));
    return () => {
      isGone = true;
      for (const timer of timers) clearTimeout(timer);
    };
  }, [size, knownPlaces.length, recheckKey]);
}
