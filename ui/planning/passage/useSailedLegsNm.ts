import { useMemo } from 'react';
import type { CalculatedRoute } from '../routes/userRoute';
import { sailedLegsNm, useSafeLegs } from './useSafeLegs';

/** The legs of the active route as they will be sailed, round land where that is wanted. */
export function useSailedLegsNm({ waypoints }: CalculatedRoute): readonly number[] {
  const safeLegs = useSafeLegs((s) => s.safeLegs);
  return useMemo(() => sailedLegsNm(waypoints, safeLegs), [waypoints, safeLegs]);
}
