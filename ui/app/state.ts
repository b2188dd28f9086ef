import * as v from 'valibot';
import { create } from 'zustand';
import type { LatLng } from '../../common/sphere';
import type { MapStyle } from '../core/map/baseMaps';
import type { FlyToTarget } from '../core/map/flyToTarget';
import { storedValue } from '../core/store/storedValue';
import type { SimulationScenario } from '../onboard/simulation/simulationScenarios';
import type { StatsSection } from '../planning/passage/routeStats';

/** What ties the features together. Only the shell reads it; views get their values as properties. */
export interface AppState {
  mapStyle: MapStyle;
  flyToTarget: FlyToTarget | null;
  mapHelpVisible: boolean;

  lightTheme: boolean;
  nightMode: boolean;
  /** From 0 to 1. */
  nightBrightness: number;

  /** Whether the active route is led round land. */
  safeRouteEnabled: boolean;
  /** All trade-offs of the routed passage, not only the chosen one. */
  showAllParetoRoutes: boolean;
  /** A waypoint of the active route that a panel speaks of. */
  highlightedWptIndex: number | null;

  measureMode: boolean;
  measurePoints: readonly LatLng[];
  goToOpen: boolean;
  /** The next click on the chart is wanted as a position. */
  coordinatePicking: boolean;

  instrumentsVisible: boolean;
  /** The chart keeps the boat in its middle. */
  followBoat: boolean;
  simulationPanelOpen: boolean;
  /** The demonstration that runs. Its boat stands in for the real one everywhere. */
  activeScenario: SimulationScenario | null;
  /** The route that it brought along: the only one on the chart meanwhile. */
  scenarioRouteId: string | null;

  statsSubTab: StatsSection;
}

const FIRST_BRIGHTNESS = 0.45;

const storedFlag = (key: string) => storedValue(key, v.boolean(), false);

export const stored = {
  lightTheme: storedFlag('brivanta-theme-light'),
  /** The theme's key in earlier versions. */
  lightSidebar: storedFlag('brivanta-sidebar-light'),
  nightMode: storedFlag('brivanta-night-mode'),
  nightBrightness: storedValue('brivanta-night-brightness', v.number(), FIRST_BRIGHTNESS),
  helpDismissed: storedFlag('brivanta-map-help-dismissed'),
  instrumentsVisible: storedFlag('brivanta-instruments-visible'),
};

/** The state of a new window: the last session's choices. */
export function initialState(): AppState {
  const lightTheme = stored.lightTheme.read() || stored.lightSidebar.read();
  return {
    mapStyle: lightTheme ? 'osm' : 'dark',
    flyToTarget: null,
    mapHelpVisible: !stored.helpDismissed.read(),
    lightTheme,
    nightMode: stored.nightMode.read(),
    nightBrightness: stored.nightBrightness.read() || FIRST_BRIGHTNESS,
    safeRouteEnabled: false,
    showAllParetoRoutes: false,
    highlightedWptIndex: null,
    measureMode: false,
    measurePoints: [],
    goToOpen: false,
    coordinatePicking: false,
    instrumentsVisible: stored.instrumentsVisible.read(),
    followBoat: false,
    simulationPanelOpen: false,
    activeScenario: null,
    scenarioRouteId: null,
    statsSubTab: 'summary',
  };
}

export const useApp = create<AppState>()(() => initialState());
