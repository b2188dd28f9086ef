import { useMemo } from 'react';
import { create } from 'zustand';
import type { Leg, Stretch } from '../../../common/land/landOnLeg';
import type { LatLng } from '../../../common/sphere';
import { onChangeOf } from '../../core/kit/reportFaults';
import { findLandOnLegs } from '../../geo/ways/routeAroundLand';
import { activeRoute, useUserRoutes } from '../routes/useUserRoutes';
import { type LegOverLand, legsOf } from './landCrossings';
import { type SafeLeg, useSafeLegs } from './useSafeLegs';

interface LandLegs {
  /**
   * Where a leg of the sailor's routes leads over land; undefined until it was looked over. Replaced as more is known.
   */
  landOn(from: LatLng, to: LatLng): readonly Stretch[] | undefined;
}

export const useLandLegs = create<LandLegs>()(() => ({ landOn: () => undefined }));

/** The first answers show while the rest is looked over. Each redraws all routes, so each covers twice as many legs. */
const FIRST_LEGS = 500;

/**
 * Checks the legs of all routes for land at the start, and those that change, the active route first. Returns the
 * clean-up. Waypoints are replaced, never changed in place, so the results are cached by a leg's two records.
 */
export function watchLegsForLand(): () => void {
  const known = new WeakMap<LatLng, WeakMap<LatLng, readonly Stretch[]>>();
  let isAsking = false;
  let isOver = false;

  const landOn = (from: LatLng, to: LatLng) => known.get(from)?.get(to);
  const unknownLegs = (most: number): Leg[] => {
    const now = useUserRoutes.getState();
    const routes = [activeRoute(now), ...now.routes].filter((route) => route !== null);
    const legs = routes.flatMap(({ waypoints }) => legsOf(waypoints));
    return legs.filter(([from, to]) => !landOn(from, to)).slice(0, most);
  };

  async function look() {
    if (isAsking) return; // what has changed comes next
    isAsking = true;
    try {
      for (let most = FIRST_LEGS; !isOver; most *= 2) {
        const legs = unknownLegs(most);
        if (legs.length === 0) break;
        const found = await findLandOnLegs(legs);
        for (const [i, [from, to]] of legs.entries()) {
          const legsFrom = known.get(from) ?? new WeakMap();
          known.set(from, legsFrom.set(to, found[i] ?? []));
        }
        useLandLegs.setState({ landOn: (from, to) => landOn(from, to) });
      }
    } finally {
      isAsking = false;
    }
  }

  void look();
  const stop = onChangeOf(useUserRoutes, (now, before) => {
    if (now.routes !== before.routes) void look();
  });
  return () => {
    isOver = true;
    stop();
  };
}

export interface LandOnRoute {
  /** As the route is drawn. */
  crossing: readonly LegOverLand[];
  /** Those of them that aren't led round it. */
  affected: readonly LegOverLand[];
  /** Not all legs are looked over yet. */
  isChecking: boolean;
}

export function landOnRoute(
  waypoints: readonly LatLng[],
  landOn: LandLegs['landOn'],
  safeLegs: readonly SafeLeg[],
): LandOnRoute {
  const legs = legsOf(waypoints).map(([from, to], legIndex) => ({
    legIndex,
    from,
    to,
    land: landOn(from, to),
  }));
  const crossing = legs.flatMap(({ land, ...leg }) => (land && land.length > 0 ? [{ ...leg, land }] : []));
  return {
    crossing,
    affected: crossing.filter(({ legIndex }) => safeLegs[legIndex]?.status !== 'success'),
    isChecking: legs.some(({ land }) => !land),
  };
}

const NO_LEGS: readonly SafeLeg[] = [];

/** The legs of a route that lead over land. Only the active route is led round it. */
export function useLandOnRoute(waypoints: readonly LatLng[], isActive: boolean): LandOnRoute {
  const landOn = useLandLegs((s) => s.landOn);
  const safeLegs = useSafeLegs((s) => (isActive ? s.safeLegs : NO_LEGS));
  return useMemo(() => landOnRoute(waypoints, landOn, safeLegs), [waypoints, landOn, safeLegs]);
}
