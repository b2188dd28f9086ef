import * as v from 'valibot';
import { create } from 'zustand';
import { onChangeOf } from '../kit/reportFaults';
import { type Stored, storedValue, transientKey, workspaceKey } from '../store/storedValue';

/** Every switch of the chart, and whether it starts switched on. The names are also spoken by the assistant. */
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
  showSeaSeek: false,
  showActiveCaptain: false,
  showIsochrone: false,
  showIsobars: false,
  showSynoptic: false,
  showModelSpread: false,
  showNavWarnings: false,
  showNavtex: false,
  showChartBounds: false,
  showBuoyage: false,
  showAMP: false,
  showWrecks: false,
  showRegulation: false,
  showPorts: false,
  showC2D: false,
  showPingRegulation: false,
  showSplitScreen: false,
  showCrossingReplay: false,
  showSatellite: false,
  showOwnShip: true,
  showLightning: false,
  showComfort: false,
  showCPATCPA: false,
  showXTDCorridor: false,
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
  showSSH: false,
  showChlorophyll: false,
  showCameraPip: false,
  showCoastalApproach: false,
  showWindAgainstCurrent: false,
  showFishingZones: false,
  showTimeZones: false,
  showSeasonal: false,
  showMHW: false,
  showClimateIndices: true,
  showGibraltarStrait: false,
  showBarriers: false,
  showGribEstimate: false,
};

/** The switches that this program has always known; a new layer's switch needs no row here, and starts switched off. */
export type OverlayKey = keyof typeof DEFAULT_OVERLAY_SETTINGS;
export type OverlaySettings = Readonly<Record<OverlayKey, boolean> & Record<string, boolean>>;

/** A stored record, laid over the defaults so that newer switches have a value. */
export const StoredOverlays = v.pipe(
  v.record(v.string(), v.unknown()),
  v.transform((stored): OverlaySettings => {
    const sound = Object.entries(stored).filter(([, on]) => typeof on === 'boolean');
    return { ...DEFAULT_OVERLAY_SETTINGS, ...Object.fromEntries(sound) };
  }),
);

const kept: Stored<OverlaySettings> = storedValue(
  workspaceKey('brivanta-overlays'),
  StoredOverlays,
  DEFAULT_OVERLAY_SETTINGS,
);

/** The switches of what watches over the boat. A preset or a backup changes layers, and no watch. */
const WATCHES = ['showCPATCPA'];
const watchesIn = (overlays: OverlaySettings) =>
  Object.fromEntries(WATCHES.map((key) => [key, overlays[key] === true]));
const keptWatches = storedValue<Record<string, boolean>>(
  transientKey('brivanta-watches'),
  v.record(v.string(), v.boolean()),
  {},
);

/** What only belongs to the moment stays off at the next start. */
const atStart = (): OverlaySettings => ({
  ...kept.read(),
  ...keptWatches.read(),
  showIsochrone: false,
  showSplitScreen: false,
  showCrossingReplay: false,
});

/** Which layers are switched on, by the name of their switch. */
export const useOverlays = create<OverlaySettings>()(atStart);

/** Brings the switches back as they were left, and keeps them. */
export function keepOverlays(): () => void {
  const keep = (overlays: OverlaySettings) => {
    kept.write(overlays);
    keptWatches.write(watchesIn(overlays));
  };
  useOverlays.setState(atStart(), true);
  keep(useOverlays.getState());
  return onChangeOf(useOverlays, keep);
}

const followers = new Map<string, () => void>();

/**
 * Subscribes to a switch being switched on by the sailor, for what must come along. Returns the unsubscribe function.
 */
export function whenSwitchedOn(key: string, follow: () => void): () => void {
  followers.set(key, follow);
  return () => followers.delete(key);
}

/** The sailor's press on a switch. */
export function toggleOverlay(key: string) {
  const on = !useOverlays.getState()[key];
  setOverlay(key, on);
  if (on) followers.get(key)?.();
}

export const setOverlay = (key: string, on: boolean) => useOverlays.setState({ [key]: on });

/** All layers at once, as a preset has them. What watches goes on. */
export const replaceOverlays = (overlays: OverlaySettings) =>
  useOverlays.setState((before) => ({ ...overlays, ...watchesIn(before) }), true);
