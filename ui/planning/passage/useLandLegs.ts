import { useMemo } from 'react';
import { create } from 'zustand';
import type { ClosedStretch, Leg } from '../../../common/land/landOnLeg';
import type { LatLng } from '../../../common/sphere';
import { onChangeOf } from '../../core/kit/reportFaults';
import { findLandOnLegs } from '../../geo/ways/routeAroundLand';
import { activeRoute, useUserRoutes } from '../routes/useUserRoutes';
import { type LegOverLand, legsOf } from './landCrossings';
import { type SafeLeg, useSafeLegs } from './useSafeLegs';

interface LandLegs {
  /**
   * The parts of a leg that lie on land; undefined until it has been checked. The function is replaced after each
   * check, so that subscribers notice.
   */
  landOn(from: LatLng, to: LatLng): readonly ClosedStretch[] | undefined;
}

/** Results of the land check for the legs of all routes. */
export const useLandLegs = create<LandLegs>()(() => ({ landOn: () => undefined }));

/**
 * Size of the first batch of legs, whose results show while the others are checked. Each batch is twice as large as the
 * previous one, because each result redraws all routes.
 */
const FIRST_BATCH = 500;

/**
 * Checks the legs of all routes for land, the active route's first, and later those that change. Returns the clean-up.
 * The results are cached by the leg's two waypoints, which are replaced and never changed in place.
 */
export function watchLegsForLand(): () => void {
  const landByLeg = new WeakMap<LatLng, WeakMap<LatLng, readonly ClosedStretch[]>>();
  let isChecking = false;
  let isStopped = false;

  const landOn = (from: LatLng, to: LatLng) => landByLeg.get(from)?.get(to);
  const uncheckedLegs = (maxCount: number): Leg[] => {
    const now = useUserRoutes.getState();
    const routes = [activeRoute(now), ...now.routes].filter((route) => route !== null);
    const legs = routes.flatMap(({ waypoints }) => legsOf(waypoints));
    return legs.filter(([from, to]) => !landOn(from, to)).slice(0, maxCount);
  };

  async function checkLegs() {
    if (isChecking) return; // the running check includes the changed legs
    isChecking = true;
    try {
      for (let batchSize = FIRST_BATCH; !isStopped; batchSize *= 2) {
        const legs = uncheckedLegs(batchSize);
        if (legs.length === 0) break;
        const landOnLegs = await findLandOnLegs(legs);
        for (const [i, [from, to]] of legs.entries()) {
          const landByEnd = landByLeg.get(from) ?? new WeakMap();
          landByLeg.set(from, landByEnd.set(to, landOnLegs[i] ?? []));
        }
        useLandLegs.setState({ landOn: (from, to) => landOn(from, to) });
      }
    } finally {
      isChecking = false;
    }
  }

  void checkLegs();
  const unsubscribe = onChangeOf(useUserRoutes, (now, before) => {
    if (now.routes !== before.routes) void checkLegs();
  });
  return () => {
    isStopped = true;
    unsubscribe();
  };
}

export interface LandOnRoute {
  /** Legs whose direct line crosses land. */
  crossing: readonly LegOverLand[];
  /** Of these, the legs without a safe way round it, and those whose way still crosses a danger: a waypoint can lie on a reef. */
  affected: readonly LegOverLand[];
  /** Some legs haven't been checked yet. */
  isChecking: boolean;
}

/** Looks up the land on each leg of a route in the results so far. */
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
  const affected = crossing.flatMap((leg) => {
    const way = safeLegs[leg.legIndex];
    if (way?.status !== 'success') return [leg];
    const stillCrossed = (way.dangers ?? []).map(
      (danger) =>
        leg.land.find((stretch) => stretch.danger?.name === danger.name) ?? { from: 0, to: 0, danger },
    );
    return stillCrossed.length > 0 ? [{ ...leg, land: stillCrossed }] : [];
  });
  return {
    crossing,
    affected,
    isChecking: legs.some(({ land }) => !land),
  };
}

/** The legs of the active route that cross land. */
export function useLandOnRoute(waypoints: readonly LatLng[]): LandOnRoute {
  const landOn = useLandLegs((s) => s.landOn);
  const safeLegs = useSafeLegs((s) => s.safeLegs);
  return useMemo(() => landOnRoute(waypoints, landOn, safeLegs), [waypoints, landOn, safeLegs]);
}
