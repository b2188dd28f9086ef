import type { ComponentType } from 'react';
import { lazyView } from '../../core/kit/lazyView';
import type { CalculatedRoute } from './userRoute';
import { activePassage, useHasArrived, useUserRoutes } from './useUserRoutes';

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

const NoRoute = lazyView(async () => (await import('./NoRoute')).NoRoute);

/** The same for a view of the passage that is ahead. Once the boat has arrived, the panel says that there is none. */
export function forPassageAhead(View: ComponentType<{ route: CalculatedRoute }>): ComponentType {
  const Panel = forActiveRoute(View);
  return () => (useHasArrived() ? <NoRoute /> : <Panel />);
}
