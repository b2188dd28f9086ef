/*
 * Changes the shared store on behalf of the views. Choices that must outlast the session, such as
 * theme and night mode, are also written to storage here; the map's position and the overlays are
 * only set, and the session stores them.
 */
import { useUserRoutes } from '../../planning/useUserRoutes';
import type { MapStyle } from '../map/baseMaps';
import type { OverlaySettings } from '../settings/overlays';
import { clockAfterMidnight, clockNow } from './clock';
import type { SidebarTab } from './sidebarTabs';
import { stored, useApp } from './state';

/**
 * Merges the given fields into the state and leaves the others as they are.
 */
const set = useApp.setState;

export const setMonth = (month: number) => set({ month });
export const setMapStyle = (mapStyle: MapStyle) => set({ mapStyle });
export const setMapCenter = (lat: number, lng: number) => set({ mapCenter: { lat, lng } });
export const setMapZoom = (mapZoom: number) => set({ mapZoom });
export const selectTab = (sidebarTab: SidebarTab) => set({ sidebarTab });
export const openSidebar = () => set({ sidebarOpen: true });
export const closeSidebar = () => set({ sidebarOpen: false });

/** Shows its climate. */
export const selectZone = (selectedZoneId: string) =>
  set({ selectedZoneId, sidebarTab: 'zone', sidebarOpen: true });
/**
 * Leaves the tab selected, which then shows its panel without a zone.
 */
export const clearZone = () => set({ selectedZoneId: null });

/** Flips one switch, with what must come along when it is switched on. */
export function toggleOverlay(key: keyof OverlaySettings) {
  set(({ overlays }) => ({ overlays: withOverlay(overlays, key, !overlays[key]) }));
}

function withOverlay(overlays: OverlaySettings, key: keyof OverlaySettings, on: boolean): OverlaySettings {
  const changed = { ...overlays, [key]: on };
  // Applies only when switching on: turning gale zones off leaves the wind roses as they are.
  if (on && key === 'showGaleZones') changed.showWindRoses = true;
  return changed;
}

export const replaceOverlays = (overlays: OverlaySettings) => set({ overlays });

function setLightTheme(lightTheme: boolean) {
  // The chart follows the theme, so a map style chosen earlier is replaced.
  set({ lightTheme, mapStyle: lightTheme ? 'osm' : 'dark' });
  stored.lightTheme.write(lightTheme ? 'true' : 'false');
}

export const toggleTheme = () => setLightTheme(!useApp.getState().lightTheme);

/** Night is dark: it ends the light theme. */
export function setNightMode(nightMode: boolean) {
  set({ nightMode });
  stored.nightMode.write(nightMode ? 'true' : 'false');
  // Skipped if the theme is dark already, because `setLightTheme` would replace the chosen map
  // style.
  if (nightMode && useApp.getState().lightTheme) setLightTheme(false);
}

export function setNightBrightness(nightBrightness: number) {
  set({ nightBrightness });
  stored.nightBrightness.write(String(nightBrightness));
}

export function dismissMapHelp() {
  set({ mapHelpVisible: false });
  stored.helpDismissed.write('true');
}

export function flyTo(lat: number, lng: number, zoom?: number) {
  // The growing `seq` makes each request distinct, so flying to the same place twice counts as
  // two. The first one gets 1.
  set(({ flyToTarget }) => ({ flyToTarget: { lat, lng, zoom, seq: (flyToTarget?.seq ?? 0) + 1 } }));
}

/** Into the active route, or into a new one. */
export function addWaypoint(lat: number, lng: number) {
  useUserRoutes.getState().addWaypoint(lat, lng);
  selectTab('route');
}

export function createRoute() {
  useUserRoutes.getState().createRoute();
  selectTab('route');
}

/** Keeps the chosen moment when the day changes; a page stays open for days on a boat. */
export function turnClock(now = Date.now()) {
  // The session's timer passes no argument, so `now` is evaluated afresh at each call.
  const clock = useApp.getState();
  const turned = clockAfterMidnight(clock, now);
  // Without a new day nothing is set, and the subscribers aren't woken at each check.
  if (turned.today !== clock.today) set(turned);
}

export const showNow = () => set(clockNow(Date.now()));
