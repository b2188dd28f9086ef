import * as v from 'valibot';
import { type Stored, storedValue } from '../store/storedValue';

/** Every switch of the chart, and whether it starts switched on. The names are also spoken by the assistant. */
export const DEFAULT_OVERLAY_SETTINGS = {
  showWindRoses: true,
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

export type OverlayKey = keyof typeof DEFAULT_OVERLAY_SETTINGS;
export type OverlaySettings = Readonly<Record<OverlayKey, boolean>>;

/** A stored record, laid over the defaults so that newer switches have a value. Unknown ones are carried along. */
export const StoredOverlays = v.pipe(
  v.record(v.string(), v.unknown()),
  v.transform((stored): OverlaySettings => {
    const sound = Object.entries(stored).filter(
      ([key, on]) => typeof on === 'boolean' || !(key in DEFAULT_OVERLAY_SETTINGS),
    );
    return { ...DEFAULT_OVERLAY_SETTINGS, ...Object.fromEntries(sound) };
  }),
);

export const overlayStore: Stored<OverlaySettings> = storedValue(
  'brivanta-overlays',
  StoredOverlays,
  DEFAULT_OVERLAY_SETTINGS,
);

/** The switches at start. Isochrones show when a routing result is kept; what was only passing stays off. */
export function overlaysAtStart(hasRoutingResult: boolean): OverlaySettings {
  return {
    ...overlayStore.read(),
    showIsochrone: hasRoutingResult,
    showSplitScreen: false,
    showCrossingReplay: false,
  };
}
