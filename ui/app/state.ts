import * as v from 'valibot';
import { create } from 'zustand';
import { MAP_STYLES, type MapStyle } from '../core/map/baseMaps';
import { storedText, storedValue } from '../core/store/storedValue';

/** What belongs to the window alone. Only the shell reads it. */
export interface AppState {
  mapStyle: MapStyle;
  mapHelpVisible: boolean;

  lightTheme: boolean;
  nightMode: boolean;
  /** From 0 to 1. */
  nightBrightness: number;
}

const FIRST_BRIGHTNESS = 0.45;

const storedFlag = (key: string) => storedValue(key, v.boolean(), false);

export const stored = {
  lightTheme: storedFlag('brivanta-theme-light'),
  /** Empty until one was chosen. */
  mapStyle: storedText('brivanta-map-style', v.picklist(['', ...MAP_STYLES]), ''),
  /** The theme's key in earlier versions. */
  lightSidebar: storedFlag('brivanta-sidebar-light'),
  nightMode: storedFlag('brivanta-night-mode'),
  nightBrightness: storedValue('brivanta-night-brightness', v.number(), FIRST_BRIGHTNESS),
  helpDismissed: storedFlag('brivanta-map-help-dismissed'),
};

/** The state of a new window: the last session's choices. */
export function initialState(): AppState {
  const lightTheme = stored.lightTheme.read() || stored.lightSidebar.read();
  return {
    mapStyle: stored.mapStyle.read() || (lightTheme ? 'osm' : 'dark'),
    mapHelpVisible: !stored.helpDismissed.read(),
    lightTheme,
    nightMode: stored.nightMode.read(),
    nightBrightness: stored.nightBrightness.read() || FIRST_BRIGHTNESS,
  };
}

export const useApp = create<AppState>()(() => initialState());
