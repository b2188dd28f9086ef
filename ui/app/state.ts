import * as v from 'valibot';
import { create } from 'zustand';
import type { LatLng } from '../../common/sphere';
import type { MapStyle } from '../core/map/baseMaps';
import { storedValue, whatIsOpen } from '../core/store/storedValue';
import { nearestZoneId } from '../geo/climate/oceanZones';
import type { ForecastClock } from '../weather/chart/chartTime';
import { useGribStack } from '../weather/grib/files/useGribStack';
import { clockNow, monthAt, shownTimeOf } from './clock';
import type { RouteSubTab, SidebarTab } from './sidebarTabs';

/** What ties the features together. Only the shell reads it; views get their values as properties. */
export interface AppState extends ForecastClock {
  /** The step of the forecast file in use that is shown; while there is one, it is the clock. */
  gribTimeStep: number;
  /** The climate month that the whole window works in, 1 to 12. */
  month: number;
  selectedZoneId: string | null;
  zoneSubTab: 'climate' | 'intelligence';

  mapStyle: MapStyle;
  mapCenter: { lat: number; lng: number };
  mapZoom: number;
  mapHelpVisible: boolean;

  lightTheme: boolean;
  nightMode: boolean;
  /** From 0 to 1. */
  nightBrightness: number;

  /** All trade-offs of the routed passage, not only the chosen one. */
  showAllParetoRoutes: boolean;

  measureMode: boolean;
  measurePoints: readonly LatLng[];
  goToOpen: boolean;
  /** The next click on the chart is wanted as a position. */
  coordinatePicking: boolean;

  sidebarOpen: boolean;
  sidebarTab: SidebarTab;
  routeSubTab: RouteSubTab;
}

const FIRST_CENTER = { lat: 48, lng: -5 };
const FIRST_ZOOM = 3;
const FIRST_BRIGHTNESS = 0.45;

const storedFlag = (key: string) => storedValue(key, v.boolean(), false);

/** Null for anything else: the chart would look for a place far outside the world without end. */
const between = (min: number, max: number) =>
  v.fallback(v.nullable(v.pipe(v.number(), v.minValue(min), v.maxValue(max))), null);

export const stored = {
  mapView: storedValue(
    whatIsOpen('brivanta-map-view'),
    v.object({
      lat: between(-90, 90),
      lng: between(-180, 180),
      zoom: between(0, 19),
    }),
    { lat: null, lng: null, zoom: null },
  ),
  lightTheme: storedFlag('brivanta-theme-light'),
  /** The theme's key in earlier versions. */
  lightSidebar: storedFlag('brivanta-sidebar-light'),
  nightMode: storedFlag('brivanta-night-mode'),
  nightBrightness: storedValue('brivanta-night-brightness', v.number(), FIRST_BRIGHTNESS),
  helpDismissed: storedFlag('brivanta-map-help-dismissed'),
};

/** The state of a new window: the last session's choices, and today. */
export function initialState(now = Date.now()): AppState {
  const { lat, lng, zoom } = stored.mapView.read();
  const mapCenter = lat !== null && lng !== null ? { lat, lng } : FIRST_CENTER;
  const lightTheme = stored.lightTheme.read() || stored.lightSidebar.read();
  return {
    ...clockNow(now),
    gribTimeStep: 0,
    month: monthAt(now),
    selectedZoneId: nearestZoneId(mapCenter.lat, mapCenter.lng),
    zoneSubTab: 'climate',
    mapStyle: lightTheme ? 'osm' : 'dark',
    mapCenter,
    mapZoom: zoom ?? FIRST_ZOOM,
    mapHelpVisible: !stored.helpDismissed.read(),
    lightTheme,
    nightMode: stored.nightMode.read(),
    nightBrightness: stored.nightBrightness.read() || FIRST_BRIGHTNESS,
    showAllParetoRoutes: false,
    measureMode: false,
    measurePoints: [],
    goToOpen: false,
    coordinatePicking: false,
    sidebarOpen: true,
    sidebarTab: 'zone',
    routeSubTab: 'route',
  };
}

export const useApp = create<AppState>()(() => initialState());

/** The moment that the chart shows; null while it shows a whole day. */
export function useShownTime(): number | null {
  const gribFile = useGribStack((s) => s.gribFile);
  return useApp((s) => shownTimeOf(s, gribFile));
}
