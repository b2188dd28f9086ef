import { useMemo } from 'react';
import type { LatLng } from '../../../common/sphere';
import { sailedLegs, useSafeLegs } from '../../planning/passage/useSafeLegs';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { joinLegPoints } from '../router/routeFigures';

/** The active route as it will be sailed: round land, if the sailor has chosen that. Empty without a route. */
export function useSailedWay(): readonly LatLng[] {
  const waypoints = useUserRoutes(activePassage)?.waypoints;
  const safeLegs = useSafeLegs((s) => s.safeLegs);
  return useMemo(() => joinLegPoints(sailedLegs(waypoints ?? [], safeLegs)), [waypoints, safeLegs]);
}
