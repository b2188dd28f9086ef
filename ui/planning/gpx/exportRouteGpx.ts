import { saveFile } from '../../core/kit/saveFile';
import { DEFAULT_ROUTE_NAME, gpxRouteFile, type NamedPosition, routeFileName } from './gpxFile';

export function exportRouteGpx({ waypoints }: { waypoints: readonly NamedPosition[] }, name?: string) {
  const routeName = name || DEFAULT_ROUTE_NAME;
  const file = gpxRouteFile(routeName, waypoints, new Date());
  saveFile(routeFileName(routeName, 'gpx'), 'application/gpx+xml', file);
}
