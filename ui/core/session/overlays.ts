import * as v from 'valibot';
import { create } from 'zustand';
import { onChangeOf } from '../kit/reportFaults';
import { type Stored, storedValue, transientKey, workspaceKey } from '../store/storedValue';

/** The chart's switches and their defaults. The assistant that explains the program uses the same names. */
export const DEFAULT_OVERLAY_SETTINGS = {
  showWindRoses: false,
  showOceanZones: false,
  showCurrents: false,
  showGaleZones: false,
  showSeaMarks: false,
  showForecast: false,
  showHarbours: false,
  showAIS: false,
  showTidalCurrents: false,
  showShomCurrents: false,
  showCmemsCurrents: false,
  showVisibility: false,
  showISS: false,
  showSeaSeek: false, // built-in pilot guide
  showActiveCaptain: false,
  showIsochrone: false,
  showIsobars: false,
  showSynoptic: false,
  showModelSpread: false,
  showNavWarnings: false,
  showNavtex: false,
  showChartBounds: false,
  showBuoyage: false,
  showAMP: false, // marine protected areas
  showWrecks: false,
  showRegulation: false,
  showPorts: false,
  showC2D: false, // tidal streams by the hour from high water
  showPingRegulation: false, // local rules from PING, a French service
  showSplitScreen: false,
  showCrossingReplay: false,
  showSatellite: false,
  showOwnShip: true,
  showLightning: false,
  showComfort: false,
  showCPATCPA: false, // collision watch
  showXTDCorridor: false, // corridor along the route
  showLaylines: false,
  showTideGates: false,
  showDeadReckoning: false,
  showENC: false,
  showSargassum: false,
  showTideHeight: false,
  showShelterRoute: false,
  showOrcas: false,
  showOceanCurrentForecast: false,
  showSeaLevel: false,
  showWaveModelComparison: false,
  showShipDetection: false,
  showEnsembleRouting: false,
  showLeeShore: false,
  showTropicalCyclones: false,
  showSSH: false, // sea surface height
  showChlorophyll: false,
  showCameraPip: false,
  showCoastalApproach: false,
  showWindAgainstCurrent: false,
  showFishingZones: false,
  showTimeZones: false,
  showSeasonal: false,
  showMHW: false, // marine heatwaves
  showClimateIndices: true,
  showGibraltarStrait: false,
  showBarriers: false, // zones that routing avoids
  showGribEstimate: false, // estimated track
};

/** Keys of the switches in `DEFAULT_OVERLAY_SETTINGS`. A new layer needs no entry there: its switch starts off. */
export type OverlayKey = keyof typeof DEFAULT_OVERLAY_SETTINGS;
export type OverlaySettings = Readonly<Record<OverlayKey, boolean> & Record<string, boolean>>;

/** Schema of stored switches. Switches that a newer version has added get their default. */
export const StoredOverlays = v.pipe(
  v.record(v.string(), v.unknown()),
  v.transform((stored): OverlaySettings => {
    const switches = Object.entries(stored).filter(([, on]) => typeof on === 'boolean');
    return { ...DEFAULT_OVERLAY_SETTINGS, ...Object.fromEntries(switches) };
  }),
);

const storedOverlays: Stored<OverlaySettings> = storedValue(
  workspaceKey('brivanta-overlays'),
  StoredOverlays,
  DEFAULT_OVERLAY_SETTINGS,
);

/** Switches that turn an alarm on. They are stored apart, so that no preset or restored backup turns one off. */
const WATCHES = ['showCPATCPA'];
const watchesIn = (overlays: OverlaySettings) =>
  Object.fromEntries(WATCHES.map((key) => [key, overlays[key] === true]));
const storedWatches = storedValue<Record<string, boolean>>(
  transientKey('brivanta-watches'),
  v.record(v.string(), v.boolean()),
  {},
);

/** The stored switches, without those that always start off. */
const overlaysAtStart = (): OverlaySettings => ({
  ...storedOverlays.read(),
  ...storedWatches.read(),
  showIsochrone: false,
  showSplitScreen: false,
  showCrossingReplay: false,
});

/** Which layers are switched on, by the name of their switch. */
export const useOverlays = create<OverlaySettings>()(overlaysAtStart);

/** Restores the stored switches and stores every change from now on. Returns the function that stops this. */
export function keepOverlays(): () => void {
  useOverlays.setState(overlaysAtStart(), true);
  const overlays = useOverlays.getState();
  storedOverlays.write(overlays);
  storedWatches.write(watchesIn(overlays));
  return onChangeOf(useOverlays, (overlays, before) => {
    storedOverlays.write(overlays);
    // Another window may have switched a watch on since. Only a press on its switch turns it off.
    if (WATCHES.some((key) => overlays[key] !== before[key])) storedWatches.write(watchesIn(overlays));
  });
}

/** One listener for each switch. */
const switchedOnListeners = new Map<string, () => void>();

/** Calls `listener` when the sailor switches this layer on. Returns the unsubscribe function. */
export function whenSwitchedOn(key: string, listener: () => void): () => void {
  switchedOnListeners.set(key, listener);
  return () => switchedOnListeners.delete(key);
}

/** For a press on a switch. Unlike `setOverlay`, it calls the listener of `whenSwitchedOn`. */
export function toggleOverlay(key: string) {
  const on = !useOverlays.getState()[key];
  setOverlay(key, on);
  if (on) switchedOnListeners.get(key)?.();
}

export const setOverlay = (key: string, on: boolean) => useOverlays.setState({ [key]: on });

/** Sets all switches, as a preset has them, except those of alarms. */
export const replaceOverlays = (overlays: OverlaySettings) =>
  useOverlays.setState((before) => ({ ...overlays, ...watchesIn(before) }), true);
