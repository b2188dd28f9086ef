import { useMemo } from 'react';
import type { LatLng } from '../../../common/sphere';
import { type SafeLeg, sailedLegNm, useSafeLegs } from './useSafeLegs';

const NO_LEGS: readonly SafeLeg[] = [];

/** The legs of a route as they will be sailed. Only the active one is led round land, where that is wanted. */
export function useSailedLegsNm(waypoints: readonly LatLng[], isActive = true): readonly number[] {
  const safeLegs = useSafeLegs((s) => (isActive ? s.safeLegs : NO_LEGS));
  return useMemo(
    () => waypoints.slice(1).map((to, i) => sailedLegNm(waypoints[i] as LatLng, to, safeLegs[i])),
    [waypoints, safeLegs],
  );
}
