import type { ComponentType } from 'react';
import type { CalculatedRoute } from './userRoute';
import { activePassage, useUserRoutes } from './useUserRoutes';

/** A panel about the active route, there while that leads somewhere. */
export function forActiveRoute(View: ComponentType<{ route: CalculatedRoute }>): ComponentType {
  return () => {
    const route = useUserRoutes(activePassage);
    return route && <View route={route} />;
  };
}
