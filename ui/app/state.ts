import * as v from 'valibot';
import { create } from 'zustand';
import { MAP_STYLES, type MapStyle } from '../core/map/baseMaps';
import { storedText, storedValue } from '../core/store/storedValue';

/** The state of the shell itself: base map, theme and night mode. Features don't use it. */
export interface AppState {
  mapStyle: MapStyle;
  mapHelpVisible: boolean;

  lightTheme: boolean;
  nightMode: boolean;
  /** From 0 to 1. */
  nightBrightness: number;
}

const DEFAULT_BRIGHTNESS = 0.45;

const storedFlag = (key: string) => storedValue(key, v.boolean(), false);

export const stored = {
  lightTheme: storedFlag('brivanta-theme-light'),
  /** Empty until the user has chosen one. */
  mapStyle: storedText('brivanta-map-style', v.picklist(['', ...MAP_STYLES]), ''),
  /** The theme's key in earlier versions. */
  lightSidebar: storedFlag('brivanta-sidebar-light'),
  nightMode: storedFlag('brivanta-night-mode'),
  nightBrightness: storedValue('brivanta-night-brightness', v.number(), DEFAULT_BRIGHTNESS),
  helpDismissed: storedFlag('brivanta-map-help-dismissed'),
};

/** The state at a start, restored from the last session. */
export function initialState(): AppState {
  if (stored.lightSidebar.read()) {
    stored.lightTheme.write(true);
    stored.lightSidebar.remove(); // otherwise it would switch the light theme on again at each start
  }
  const lightTheme = stored.lightTheme.read();
  return {
    mapStyle: stored.mapStyle.read() || (lightTheme ? 'osm' : 'dark'),
    mapHelpVisible: !stored.helpDismissed.read(),
    lightTheme,
    nightMode: stored.nightMode.read(),
    nightBrightness: stored.nightBrightness.read() || DEFAULT_BRIGHTNESS,
  };
}

export const useApp = create<AppState>()(() => initialState());
