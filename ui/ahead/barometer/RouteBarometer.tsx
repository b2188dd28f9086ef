import { useText } from '../../core/i18n/texts';
import { useMeasuredWeather } from '../../onboard/instruments/useMeasuredWeather';
import { useRestingPlace } from '../../onboard/ship/restingPlace';
import type { CalculatedRoute } from '../../planning/routes/userRoute';
import { isMeasuredNear } from '../../routing/departures/measuredRisk';
import { dangerMessage } from '../../routing/departures/reasonText';
import { LimitsLine } from '../../routing/limits/LimitsEditor';
import { dangersMet } from '../../routing/passage/dangersMet';
import { useJudgedPassage } from '../../routing/passage/useJudgedPassage';
import { usePassage } from '../../routing/passage/usePassage';
import { placeAndHour } from '../danger/watchTexts';
import { seaTexts } from '../sea/seaStateTexts';
import { WaypointBarometricTrend } from './BarometricTrendCard';

/** Rounds to six miles, so that the forecast isn't fetched anew for each mile that the boat sails. */
const rounded = (degrees: number) => Math.round(10 * degrees) / 10;

/** The pressure trend at the route's first waypoint, or once the boat has left it at the boat, and the sailor's own limits. */
export function RouteBarometer({ route: { waypoints } }: { route: CalculatedRoute }) {
  const t = useText();
  const passage = usePassage();
  const judged = useJudgedPassage();
  const fall =
    passage && judged && dangersMet(passage, judged).find(({ danger }) => danger === 'pressureFall');
  const fallAhead =
    fall &&
    t(seaTexts.onTheWay, { reasons: t(dangerMessage(fall.danger, judged)), at: placeAndHour(fall.met) });
  const berth = useRestingPlace((s) => s.place); // after her arrival she can lie elsewhere
  const boat = passage?.isFromBoat ? (berth ?? passage.moments[0]) : undefined;
  const measured = useMeasuredWeather((s) => s.measured);
  const place = boat ? { lat: rounded(boat.lat), lng: rounded(boat.lng) } : waypoints[0];
  return (
    place && (
      <>
        <WaypointBarometricTrend
          lat={place.lat}
          lng={place.lng}
          fallAhead={fallAhead ?? null}
          measuredFallHpa={measured && isMeasuredNear(measured, place) ? measured.fallHpa : 0}
        />
        <LimitsLine />
      </>
    )
  );
}
