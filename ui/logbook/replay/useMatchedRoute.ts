import { useMemo } from 'react';
import type { UserRoute } from '../../planning/routes/userRoute';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { matchReplayToSavedRoute } from './replayMeasures';
import { useCrossingReplay } from './useCrossingReplay';

/** Returns the saved route that the replayed crossing followed, or null. */
export function useMatchedRoute(): UserRoute | null {
  const entries = useCrossingReplay((s) => s.entries);
  const routes = useUserRoutes((s) => s.routes);
  return useMemo(() => matchReplayToSavedRoute(entries, routes), [entries, routes]);
}
