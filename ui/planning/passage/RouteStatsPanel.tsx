import { useMemo, useState } from 'react';
import { analyzeRouteLegs } from '../../geo/climate/routeClimateRisk';
import type { CalculatedRoute } from '../routes/userRoute';
import { PassageSummary } from './PassageSummary';
import { RouteSafety } from './RouteSafety';
import { calendarDate, fractionalMonth, type Passage, type StatsSection } from './routeStats';
import { sailedLegsNm, useSafeLegs } from './useSafeLegs';
import { WeatherWindow } from './WeatherWindow';

interface RouteStatsPanelProps {
  route: CalculatedRoute;
  routeName: string;
  section: StatsSection;
  safeRouteEnabled: boolean;
  onToggleSafeRoute: () => void;
  onFlyTo: (lat: number, lng: number) => void;
}

/** Distance, time, fuel and the season's risks of the active route. */
export function RouteStatsPanel({ route, routeName, section, ...safety }: RouteStatsPanelProps) {
  const [passage, setPassage] = useState<Passage>(() => ({
    departure: calendarDate(Date.now()),
    speedKn: 6,
  }));
  const month = fractionalMonth(passage.departure);
  const { speedKn } = passage;
  const safeLegs = useSafeLegs((s) => s.safeLegs);
  const legsNm = useMemo(() => sailedLegsNm(route.waypoints, safeLegs), [route, safeLegs]);
  const risks = useMemo(
    () => analyzeRouteLegs(route, month, speedKn, legsNm),
    [route, month, speedKn, legsNm],
  );
  if (section === 'safety') return <RouteSafety waypoints={route.waypoints} {...safety} />;
  if (section === 'weather') return <WeatherWindow passage={passage} risks={risks} />;
  return (
    <PassageSummary
      route={route}
      legsNm={legsNm}
      routeName={routeName}
      passage={passage}
      onChange={setPassage}
    />
  );
}
