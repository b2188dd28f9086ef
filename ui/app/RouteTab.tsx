import { Route } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { lazyView } from '../core/kit/lazyView';
import { Empty } from '../core/kit/phases';
import { Tabs } from '../core/kit/Tabs';
import { useShownTime } from '../core/session/useShown';
import { chooseZone } from '../geo/climate/zoneChoice';
import { SavedRoutesList } from '../planning/routes/SavedRoutesList';
import { activeCalculatedRoute, activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { WaypointListEditor } from '../planning/routes/WaypointListEditor';
import { PolarSelector } from '../routing/PolarSelector';
import { activePolar, usePolarSelection } from '../routing/usePolarSelection';
import { AlertThresholdsEditor } from '../weather/barometer/AlertThresholdsEditor';
import { WaypointBarometricTrend } from '../weather/barometer/BarometricTrendCard';
import { useGribStack } from '../weather/grib/files/useGribStack';
import {
  clearRouting,
  computeRouting,
  flyTo,
  importRoutedPassage,
  selectStatsSubTab,
  showAllParetoRoutes,
  toggleSafeRoute,
} from './actions';
import { useApp } from './state';
import { routeTabs, statsTabs } from './texts';

const RouteStatsPanel = lazyView(
  async () => (await import('../planning/passage/RouteStatsPanel')).RouteStatsPanel,
);

const IsochronePanel = lazyView(async () => (await import('../routing/IsochronePanel')).IsochronePanel);

export function RouteSelection() {
  return (
    <>
      <PolarSelector />
      <SavedRoutesList />
      <WaypointListEditor onFlyTo={flyTo} onSelectZone={chooseZone} />
    </>
  );
}

/** The active route through the weather. */
export function Routing() {
  const t = useText();
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const polar = usePolarSelection(activePolar);
  const gribFile = useGribStack((s) => s.gribFile);
  const forecastTime = useShownTime();
  const showAllRoutes = useApp((s) => s.showAllParetoRoutes);
  if (!waypoints) return <Empty icon={Route}>{t(routeTabs.noRouteSelected)}</Empty>;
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
export function RouteWeather() {
  const t = useText();
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const [start] = waypoints ?? [];
  if (!start || !waypoints || waypoints.length < 2) {
    return <Empty icon={Route}>{t(routeTabs.noRouteSelected)}</Empty>;
  }
  return (
    <>
      <WaypointBarometricTrend lat={start.lat} lng={start.lng} />
      <AlertThresholdsEditor />
    </>
  );
}

export function Statistics() {
  const t = useText();
  const route = useUserRoutes(activeCalculatedRoute);
  const routeName = useUserRoutes((s) => activeRoute(s)?.name ?? '');
  const section = useApp((s) => s.statsSubTab);
  const safeRouteEnabled = useApp((s) => s.safeRouteEnabled);
  if (!route || route.waypoints.length < 2) {
    return <Empty icon={Route}>{t(routeTabs.noRouteSelected)}</Empty>;
  }
  return (
    <>
      <Tabs
        level="boxes"
        label={t(routeTabs.stats)}
        tabs={(['summary', 'weather', 'safety'] as const).map((id) => ({ id, label: t(statsTabs[id]) }))}
        selected={section}
        onSelect={selectStatsSubTab}
      />
      <div style={{ height: 12 }} />
      <RouteStatsPanel
        route={route}
        routeName={routeName}
        section={section}
        safeRouteEnabled={safeRouteEnabled}
        onToggleSafeRoute={toggleSafeRoute}
        onFlyTo={flyTo}
      />
    </>
  );
}
