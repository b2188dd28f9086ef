import type { CalculatedRoute } from '../../planning/routes/userRoute';
import { RouteWeatherAlertsPanel } from '../danger/RouteWeatherAlertsPanel';
import { predictive } from './predictiveTexts';

/** The weather beyond the sailor's limits, as a section of the watch's page. */
export const WatchAlerts = ({ route }: { route: CalculatedRoute }) => (
  <RouteWeatherAlertsPanel route={route} title={predictive.alertsSection} mostCards={3} />
);
