import type { ComponentType } from 'react';
import type { CalculatedRoute } from './userRoute';
import { activePassage, useUserRoutes } from './useUserRoutes';

/** Makes a panel from a view of the active route. It is empty while that has fewer than two waypoints. */
export function forActiveRoute(View: ComponentType<{ route: CalculatedRoute }>): ComponentType {
  return () => {
    const route = useUserRoutes(activePassage);
    return route && <View route={route} />;
  };
}
