import { openingsOn } from '../../../common/land/openings';
import { type RoutedRoute, wayOf } from '../isochroneResult';

/** The fixed bridges on a route that are too low for some masts. */
export const fixedBridgesOn = (route: RoutedRoute) => openingsOn(wayOf(route)).filter(({ opens }) => !opens);
