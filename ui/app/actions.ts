import { foldLongitude, type LatLng } from '../../common/sphere';
import type { MapStyle } from '../core/map/baseMaps';
import { hemisphereTexts } from '../core/map/coordinates';
import { DEFAULT_OVERLAY_SETTINGS, replaceOverlays, setOverlay } from '../core/session/overlays';
import { showPlace } from '../core/session/useFlyTo';
import { nearestZoneId } from '../geo/climate/oceanZones';
import type { UserWaypoint } from '../planning/routes/userRoute';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import type { IsochroneResult } from '../routing/isochroneResult';
import { useIsochroneRouting } from '../routing/useIsochroneRouting';
import { activePolar, usePolarSelection } from '../routing/usePolarSelection';
import { nearestGribStep } from '../weather/grib/decode/gribLookUp';
import { useGribStack } from '../weather/grib/files/useGribStack';
import { clockAfterMidnight, clockAt, monthAfterMidnight } from './clock';
import type { OnboardingProfile, OnboardingSettings } from './onboarding/profile';
import { useOnboarding } from './onboarding/useOnboarding';
import type { RouteSubTab, SidebarTab } from './sidebarTabs';
import { type AppState, stored, useApp } from './state';

const set = useApp.setState;

export const setMonth = (month: number) => set({ month });
export const setMapStyle = (mapStyle: MapStyle) => set({ mapStyle });
export const setMapCenter = (lat: number, lng: number) =>
  set({ mapCenter: { lat, lng: foldLongitude(lng) } });
export const setMapZoom = (mapZoom: number) => set({ mapZoom });
export const selectTab = (sidebarTab: SidebarTab) => set({ sidebarTab });
export const selectRouteSubTab = (routeSubTab: RouteSubTab) => set({ routeSubTab });
export const openSidebar = () => set({ sidebarOpen: true });
export const closeSidebar = () => set({ sidebarOpen: false });

/** Shows its climate. */
export const selectZone = (selectedZoneId: string) =>
  set({ selectedZoneId, sidebarTab: 'zone', sidebarOpen: true });
export const clearZone = () => set({ selectedZoneId: null });
export const selectZoneSubTab = (zoneSubTab: AppState['zoneSubTab']) => set({ zoneSubTab });

/** Today's forecast begins with the hour that it is. */
export function showPresentHour() {
  if (useApp.getState().forecastDay === 0) set({ forecastHour: new Date().getUTCHours() });
}

function setLightTheme(lightTheme: boolean) {
  set({ lightTheme, mapStyle: lightTheme ? 'osm' : 'dark' });
  stored.lightTheme.write(lightTheme);
}

export const toggleTheme = () => setLightTheme(!useApp.getState().lightTheme);

/** Night is dark: it ends the light theme. */
export function setNightMode(nightMode: boolean) {
  set({ nightMode });
  stored.nightMode.write(nightMode);
  if (nightMode && useApp.getState().lightTheme) setLightTheme(false);
}

export function setNightBrightness(nightBrightness: number) {
  set({ nightBrightness });
  stored.nightBrightness.write(nightBrightness);
}

export function dismissMapHelp() {
  set({ mapHelpVisible: false });
  stored.helpDismissed.write(true);
}

/** Measuring and the go-to panel exclude each other: both want the next click. */
export function toggleMeasuring() {
  if (useApp.getState().measureMode) endMeasuring();
  else set({ measureMode: true, coordinatePicking: false, goToOpen: false });
}

export const endMeasuring = () => set({ measureMode: false, measurePoints: [] });
export const addMeasurePoint = (point: LatLng) =>
  set(({ measurePoints }) => ({ measurePoints: [...measurePoints, point] }));
export const undoMeasurePoint = () =>
  set(({ measurePoints }) => ({ measurePoints: measurePoints.slice(0, -1) }));
export const clearMeasurePoints = () => set({ measurePoints: [] });

export const toggleGoTo = () => set(({ goToOpen }) => ({ goToOpen: !goToOpen, coordinatePicking: false }));
export const closeGoTo = () => set({ goToOpen: false, coordinatePicking: false });
export const startPicking = () => {
  endMeasuring();
  set({ coordinatePicking: true });
};
export const cancelPicking = () => set({ coordinatePicking: false });

/** Shows the picked place and tells the window its coordinates, as the go-to panel writes them. */
export function pickCoordinates({ lat, lng }: LatLng) {
  showPlace(lat, lng);
  cancelPicking();
  window.dispatchEvent(new CustomEvent('coordinate-picked', { detail: hemisphereTexts({ lat, lng }) }));
}

/** Makes the first chart from the answers to the first questions; earlier switches are forgotten. */
export function completeOnboardingWithSettings(profile: OnboardingProfile, settings: OnboardingSettings) {
  const on = Object.fromEntries(settings.overlays.map((key) => [key, true]));
  const { mapCenter, mapZoom } = settings;
  replaceOverlays({ ...DEFAULT_OVERLAY_SETTINGS, ...on });
  set({
    mapCenter,
    mapZoom,
    selectedZoneId: nearestZoneId(mapCenter.lat, mapCenter.lng),
  });
  if (settings.polarIndex >= 0) usePolarSelection.getState().selectPolar(settings.polarIndex);
  useOnboarding.getState().completeOnboarding(profile);
}

/** Into the active route, or into a new one. */
export function addWaypoint(lat: number, lng: number) {
  useUserRoutes.getState().addWaypoint(lat, lng);
  selectTab('route');
}

export function importRoute(name: string, waypoints: readonly UserWaypoint[]) {
  useUserRoutes.getState().importRoute(name, waypoints);
  selectTab('route');
}

const showIsochrones = (on: boolean) => setOverlay('showIsochrone', on);

/** Routes the active route through the weather, and shows how it goes. */
export function computeRouting() {
  const waypoints = activeRoute(useUserRoutes.getState())?.waypoints ?? [];
  const polar = activePolar(usePolarSelection.getState());
  if (!polar) return;
  showIsochrones(true);
  void useIsochroneRouting.getState().compute(waypoints, polar, useGribStack.getState().gribFile);
}

export function clearRouting() {
  showIsochrones(false);
  useIsochroneRouting.getState().clear();
}

/** The routed passage becomes a route of its own, with the same result. */
export function importRoutedPassage(
  name: string,
  waypoints: readonly UserWaypoint[],
  result: IsochroneResult,
) {
  const id = useUserRoutes.getState().importRoute(name, waypoints);
  useIsochroneRouting.getState().transferResult(id, result);
}

export const showAllParetoRoutes = (on: boolean) => set({ showAllParetoRoutes: on });

/** The active route's last result comes back, and with it its fronts. */
export async function showRoutingOf(routeId: string | null) {
  await useIsochroneRouting.getState().showRoute(routeId);
  if (useIsochroneRouting.getState().result) showIsochrones(true);
}

export const setForecastTime = (forecastDay: number, forecastHour: number | null) =>
  set({ forecastDay, forecastHour });
export const setGribTimeStep = (gribTimeStep: number) => set({ gribTimeStep });

/** Everything on the chart goes to that moment, or to the nearest one that the forecast in use has. */
export function selectForecastTime(time: number) {
  const { gribFile } = useGribStack.getState();
  const step = gribFile && nearestGribStep(gribFile, time);
  if (step) setGribTimeStep(gribFile.timeSteps.indexOf(step));
  else set(clockAt(time, Date.now()));
}

/** Keeps the chosen moment when the day changes; a page stays open for days on a boat. */
export function turnClock(now = Date.now()) {
  const clock = useApp.getState();
  const turned = clockAfterMidnight(clock, now);
  if (turned.today === clock.today) return;
  set({ ...turned, month: monthAfterMidnight(clock, now) });
}
