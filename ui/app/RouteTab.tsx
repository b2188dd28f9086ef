/*
 * Connects the stores of routes, polars and forecast files to the isochrone panel. The component
 * keeps no state: it reads the current values through hooks and passes them down with the actions
 * behind the panel's buttons. Without an active route, a placeholder takes the panel's place.
 */
import { lazyView } from '../core/kit/lazyView';
import { useShownTime } from '../core/session/useShown';
import { NoRoute } from '../planning/routes/NoRoute';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { activePolar, usePolarSelection } from '../routing/usePolarSelection';
import { useGribStack } from '../weather/grib/files/useGribStack';
import { clearRouting, computeRouting, importRoutedPassage, showAllParetoRoutes } from './actions';
import { useApp } from './state';

const IsochronePanel = lazyView(async () => (await import('../routing/IsochronePanel')).IsochronePanel);

/** The active route through the weather. */
export function Routing() {
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const polar = usePolarSelection(activePolar);
  const gribFile = useGribStack((s) => s.gribFile);
  const forecastTime = useShownTime();
  const showAllRoutes = useApp((s) => s.showAllParetoRoutes);
  // This return must stay below the hooks, because React needs the same hooks in the same order at
  // every render. A route with an empty list of waypoints still gets the panel, as an empty array
  // is truthy.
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
