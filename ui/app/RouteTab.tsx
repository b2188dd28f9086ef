import type { ComponentType } from 'react';
import { useText } from '../core/i18n/texts';
import { Boundary } from '../core/kit/Boundary';
import { lazyView } from '../core/kit/lazyView';
import { Tabs } from '../core/kit/Tabs';
import { flyTo } from '../core/session/useFlyTo';
import { NoRoute } from '../planning/routes/NoRoute';
import { SavedRoutesList } from '../planning/routes/SavedRoutesList';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { WaypointListEditor } from '../planning/routes/WaypointListEditor';
import { PolarSelector } from '../routing/PolarSelector';
import { activePolar, usePolarSelection } from '../routing/usePolarSelection';
import { AlertThresholdsEditor } from '../weather/barometer/AlertThresholdsEditor';
import { WaypointBarometricTrend } from '../weather/barometer/BarometricTrendCard';
import { useGribStack } from '../weather/grib/files/useGribStack';
import {
  clearRouting,
  computeRouting,
  importRoutedPassage,
  selectRouteSubTab,
  selectZone,
  showAllParetoRoutes,
} from './actions';
import { ROUTE_SUB_TABS, type RouteSubTab } from './sidebarTabs';
import { useApp, useShownTime } from './state';
import { routeTabs } from './texts';

const RouteStatsPanel = lazyView(
  async () => (await import('../planning/passage/RouteStatsPanel')).RouteStatsPanel,
);

const IsochronePanel = lazyView(async () => (await import('../routing/IsochronePanel')).IsochronePanel);

const CONTENT: Record<RouteSubTab, ComponentType> = {
  route: RouteSelection,
  stats: RouteStatsPanel,
  weather: RouteWeather,
  routing: Routing,
};

/** Everything about the active route. */
export function RouteTab() {
  const t = useText();
  const selected = useApp((s) => s.routeSubTab);
  const Content = CONTENT[selected];
  return (
    <>
      <Tabs
        level="words"
        label={t(routeTabs.label)}
        tabs={ROUTE_SUB_TABS.map(({ id, label }) => ({ id, label: t(label) }))}
        selected={selected}
        onSelect={selectRouteSubTab}
      />
      <div style={{ height: 12 }} />
      <Boundary key={selected}>
        <Content />
      </Boundary>
    </>
  );
}

function RouteSelection() {
  return (
    <>
      <PolarSelector />
      <SavedRoutesList />
      <WaypointListEditor onFlyTo={flyTo} onSelectZone={selectZone} />
    </>
  );
}

/** The active route through the weather. */
function Routing() {
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const polar = usePolarSelection(activePolar);
  const gribFile = useGribStack((s) => s.gribFile);
  const forecastTime = useShownTime();
  const showAllRoutes = useApp((s) => s.showAllParetoRoutes);
  if (!waypoints) return <NoRoute />;
  return (
    <IsochronePanel
      waypoints={waypoints}
      polar={polar}
      gribFile={gribFile}
      forecastTime={forecastTime}
      showAllRoutes={showAllRoutes}
      onShowAllRoutes={showAllParetoRoutes}
      onCompute={computeRouting}
      onClear={clearRouting}
      onImportRoute={importRoutedPassage}
    />
  );
}

/** The weather where the route begins. */
function RouteWeather() {
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const [start] = waypoints ?? [];
  if (!start || !waypoints || waypoints.length < 2) {
    return <NoRoute />;
  }
  return (
    <>
      <WaypointBarometricTrend lat={start.lat} lng={start.lng} />
      <AlertThresholdsEditor />
    </>
  );
}
