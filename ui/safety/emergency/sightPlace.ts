import { useMemo } from 'react';
import type { LatLng } from '../../../common/sphere';
import { useNow } from '../../core/kit/useNow';
import { useChartPlace } from '../../core/session/useChartPlace';
import { useReckoning } from '../../core/session/useReckoning';
import { positionUncertaintyNm } from '../../course/reckoning/deadReckoning';

/** The position for which the sun's altitude and bearing and the magnetic variation are computed. */
export interface SightPlace extends LatLng {
  /**
   * True for the boat's position. False for the chart's centre, which the sailor moves to where he thinks the boat is.
   */
  isBoat: boolean;
  /** Uncertainty of the boat's position in miles; null for a guess. */
  withinNm: number | null;
}

/** Largest error of a usable position: 60 miles change the sun's altitude by a degree. */
const MAX_ERROR_NM = 60;

/** The boat's position by its last fix and dead reckoning; the chart's centre if that is too uncertain. */
export function sightPlaceAt(nowMs: number): SightPlace {
  const { reckoned } = useReckoning.getState();
  const withinNm = reckoned && positionUncertaintyNm(reckoned, nowMs);
  if (reckoned && withinNm !== null && withinNm <= MAX_ERROR_NM)
    return { lat: reckoned.lat, lng: reckoned.lng, isBoat: true, withinNm };
  return { ...useChartPlace.getState().center, isBoat: false, withinNm: null };
}

const REFRESH_MS = 10_000;

/** The `SightPlace` and the current time, updated every ten seconds. */
export function useSightPlace(): { place: SightPlace; nowMs: number } {
  const nowMs = useNow(REFRESH_MS);
  const center = useChartPlace((s) => s.center);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `sightPlaceAt` reads the centre from its store
  return useMemo(() => ({ place: sightPlaceAt(nowMs), nowMs }), [nowMs, center]);
}
