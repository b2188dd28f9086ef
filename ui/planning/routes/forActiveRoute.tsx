import type { ComponentType } from 'react';
import type { CalculatedRoute } from './userRoute';
import { activePassage, useUserRoutes } from './useUserRoutes';

/**
 * Turns a view of a route into a panel for the active route. The panel is empty while the route has fewer than two
 * waypoints.
 */
export function forActiveRoute(View: ComponentType<{ route: CalculatedRoute }>): ComponentType {
  return () => {
    const route = useUserRoutes(activePassage);
    return route && <View route={route} />;
  };
}
