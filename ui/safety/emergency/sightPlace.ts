import { useMemo } from 'react';
import type { LatLng } from '../../../common/sphere';
import { useNow } from '../../core/kit/useNow';
import { useChartPlace } from '../../core/session/useChartPlace';
import { doubtNm } from '../../course/reckoning/deadReckoning';
import { useReckoning } from '../../course/reckoning/useReckoning';

export interface SightPlace extends LatLng {
  /** Where the boat is known or reckoned to be; else the chart's middle, which is the sailor's own guess. */
  isBoat: boolean;
  /** How far off the boat may be; null for a guess. */
  withinNm: number | null;
}

/** A mile moves the sun by a sixtieth of a degree. */
const WELL_KNOWN_NM = 60;

/** The place for which sun and compass are worked out. */
export function sightPlaceAt(nowMs: number): SightPlace {
  const { reckoned } = useReckoning.getState();
  const withinNm = reckoned && doubtNm(reckoned, nowMs);
  if (reckoned && withinNm !== null && withinNm <= WELL_KNOWN_NM)
    return { lat: reckoned.lat, lng: reckoned.lng, isBoat: true, withinNm };
  return { ...useChartPlace.getState().center, isBoat: false, withinNm: null };
}

const STEP_MS = 10_000;

/** That place, and the present time, as long as the view is shown. */
export function useSightPlace(): { place: SightPlace; nowMs: number } {
  const nowMs = useNow(STEP_MS);
  const center = useChartPlace((s) => s.center);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the place is read anew for each of these
  return useMemo(() => ({ place: sightPlaceAt(nowMs), nowMs }), [nowMs, center]);
}
