import type { MapStyle } from '../core/map/baseMaps';
import { DEFAULT_OVERLAY_SETTINGS, replaceOverlays } from '../core/session/overlays';
import { setChartPlace } from '../core/session/useChartPlace';
import { keepInSight } from '../core/session/useFlyTo';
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

/** Turns the red night mode on or off. It needs the dark theme, so it ends the light one. */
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

/** Selects a built-in polar. The code for polars is loaded only now. */
const selectPolar = async (index: number) =>
  (await import('../routing/polar/usePolarSelection')).usePolarSelection.getState().selectPolar(index);

/** Sets up layers, position and polar from the answers given at the first start. Earlier layer switches are reset. */
export function completeOnboardingWithSettings(profile: OnboardingProfile, settings: OnboardingSettings) {
  const on = Object.fromEntries(settings.overlays.map((key) => [key, true]));
  replaceOverlays({ ...DEFAULT_OVERLAY_SETTINGS, ...on });
  setChartPlace(settings.mapCenter, settings.mapZoom);
  keepInSight(settings.coasts);
  if (settings.polarIndex >= 0) void selectPolar(settings.polarIndex);
  useOnboarding.getState().completeOnboarding(profile);
}
