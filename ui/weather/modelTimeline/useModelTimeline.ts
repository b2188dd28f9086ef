import { useMemo } from 'react';
import * as v from 'valibot';
import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import { foldOpenPanel } from '../../core/session/chartPanels';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { storedValue } from '../../core/store/storedValue';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';

/** Names of the wind models by the forecast service's ids. */
export const TIMELINE_MODEL_LABELS: Readonly<Record<string, string>> = {
  meteofrance_arome_france: 'AROME HD',
  meteofrance_arpege_europe: 'ARPEGE-EU',
  icon_eu: 'ICON-EU',
  ecmwf_ifs025: 'ECMWF',
  gfs_seamless: 'GFS',
  ukmo_seamless: 'UKMO',
};

export const DEFAULT_TIMELINE_MODELS: readonly string[] = [
  'meteofrance_arome_france',
  'icon_eu',
  'ecmwf_ifs025',
  'gfs_seamless',
  'meteofrance_arpege_europe',
  'ukmo_seamless',
];

const savedModels = storedValue<readonly string[]>(
  'brivanta-timeline-active-models',
  v.array(v.string()),
  DEFAULT_TIMELINE_MODELS,
);

interface ModelTimeline {
  isOpen: boolean;
  /** The place that the sailor has chosen; null to follow the boat or the route. */
  customPoint: LatLng | null;
  /** The chosen models, in the order of their rows. */
  activeModels: readonly string[];
}

/** Store of the timeline below the chart, which compares the forecasts of several weather models for one place. */
export const useModelTimeline = create<ModelTimeline>()(() => ({
  isOpen: false,
  customPoint: null,
  activeModels: savedModels.read(),
}));

export const closeTimeline = () => useModelTimeline.setState({ isOpen: false });

export function toggleTimeline() {
  const isOpen = !useModelTimeline.getState().isOpen;
  useModelTimeline.setState({ isOpen });
  if (isOpen) foldOpenPanel();
}

export const setTimelinePoint = (customPoint: LatLng | null) => useModelTimeline.setState({ customPoint });

export function setActiveModels(activeModels: readonly string[]) {
  useModelTimeline.setState({ activeModels });
  savedModels.write(activeModels);
}

/** Rounds to about a mile, so that a moving boat doesn't cause a new request each second. */
const roundToMile = (degrees: number) => Math.round(degrees * 50) / 50;

interface TimelinePlace extends LatLng {
  source: 'point' | 'boat' | 'route';
  /** Name of the waypoint. */
  name?: string | undefined;
}

/** The timeline's place: the chosen one, else the boat, else the start of the active route. */
export function useTimelinePlace(): TimelinePlace | null {
  const custom = useModelTimeline((s) => s.customPoint);
  const boatLat = useBoat((s) => roundToMile(positionNow(s, Date.now())?.lat ?? Number.NaN));
  const boatLng = useBoat((s) => roundToMile(positionNow(s, Date.now())?.lng ?? Number.NaN));
  const start = useUserRoutes((s) => activeRoute(s)?.waypoints[0] ?? null);
  return useMemo(() => {
    if (custom) return { ...custom, source: 'point' };
    if (!Number.isNaN(boatLat)) return { lat: boatLat, lng: boatLng, source: 'boat' };
    return start && { lat: start.lat, lng: start.lng, name: start.name, source: 'route' };
  }, [custom, boatLat, boatLng, start]);
}
