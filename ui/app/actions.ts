import type { MapStyle } from '../core/map/baseMaps';
import { DEFAULT_OVERLAY_SETTINGS, replaceOverlays } from '../core/session/overlays';
import { setChartPlace } from '../core/session/useChartPlace';
import type { OnboardingProfile, OnboardingSettings } from './onboarding/profile';
import { useOnboarding } from './onboarding/useOnboarding';
import { stored, useApp } from './state';

const set = useApp.setState;

export function setMapStyle(mapStyle: MapStyle) {
  set({ mapStyle });
  stored.mapStyle.write(mapStyle);
}

function setLightTheme(lightTheme: boolean) {
  set({ lightTheme });
  setMapStyle(lightTheme ? 'osm' : 'dark');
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

/** The polars load when they are needed. */
const selectPolar = async (index: number) =>
  (await import('../routing/polar/usePolarSelection')).usePolarSelection.getState().selectPolar(index);

/** Makes the first chart from the answers to the first questions; earlier switches are forgotten. */
export function completeOnboardingWithSettings(profile: OnboardingProfile, settings: OnboardingSettings) {
  const on = Object.fromEntries(settings.overlays.map((key) => [key, true]));
  replaceOverlays({ ...DEFAULT_OVERLAY_SETTINGS, ...on });
  setChartPlace(settings.mapCenter, settings.mapZoom);
  if (settings.polarIndex >= 0) void selectPolar(settings.polarIndex);
  useOnboarding.getState().completeOnboarding(profile);
}
