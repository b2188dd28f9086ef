import { lazyView } from '../core/kit/lazyView';
import { flyTo } from '../core/session/useFlyTo';
import { useShownTime } from '../core/session/useShown';
import { chooseZone } from '../geo/climate/zoneChoice';
import { NoRoute } from '../planning/routes/NoRoute';
import { SavedRoutesList } from '../planning/routes/SavedRoutesList';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { WaypointListEditor } from '../planning/routes/WaypointListEditor';
import { PolarSelector } from '../routing/PolarSelector';
import { activePolar, usePolarSelection } from '../routing/usePolarSelection';
import { useGribStack } from '../weather/grib/files/useGribStack';
import { clearRouting, computeRouting, importRoutedPassage, showAllParetoRoutes } from './actions';
import { useApp } from './state';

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
