import type { CalculatedRoute } from '../../planning/routes/userRoute';
import { LimitsLine } from '../../routing/limits/LimitsEditor';
import { usePassage } from '../../routing/passage/usePassage';
import { WaypointBarometricTrend } from './BarometricTrendCard';

/** Rounds to six miles, so that the forecast isn't fetched anew for each mile that the boat sails. */
const rounded = (degrees: number) => Math.round(10 * degrees) / 10;

/** The pressure trend at the route's first waypoint, or under way at the boat, and the sailor's own limits. */
export function RouteBarometer({ route: { waypoints } }: { route: CalculatedRoute }) {
  const passage = usePassage();
  const boat = passage?.isUnderWay ? passage.moments[0] : undefined;
  const place = boat ? { lat: rounded(boat.lat), lng: rounded(boat.lng) } : waypoints[0];
  return (
    place && (
      <>
        <WaypointBarometricTrend lat={place.lat} lng={place.lng} />
        <LimitsLine />
      </>
    )
  );
}
