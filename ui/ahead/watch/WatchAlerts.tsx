import type { CalculatedRoute } from '../../planning/routes/userRoute';
import { RouteWeatherAlertsPanel } from '../danger/RouteWeatherAlertsPanel';
import { useRouteWatch } from '../danger/useRouteWatch';
import { predictive } from './predictiveTexts';
import { WatchBriefing } from './WatchBriefing';

/** The section "Alerts along the whole route" of the tab "Watch", with an analysis by the language model. */
export function WatchAlerts({ route }: { route: CalculatedRoute }) {
  const findings = useRouteWatch((s) => s.findings);
  return (
    <>
      <RouteWeatherAlertsPanel route={route} title={predictive.alertsSection} maxCards={3} />
      {findings && <WatchBriefing findings={findings} />}
    </>
  );
}
