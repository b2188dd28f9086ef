import * as v from 'valibot';
import { create } from 'zustand';
import { type Box, foldLongitude, type LatLng } from '../../../common/sphere';
import { onChangeOf } from '../kit/reportFaults';
import { storedValue, workspaceKey } from '../store/storedValue';

/** The part of the world that the chart shows. */
export interface ChartPlace {
  center: LatLng;
  zoom: number;
  /** The visible area; null until the chart has been drawn. */
  view: Box | null;
}

const DEFAULT_PLACE = { center: { lat: 48, lng: -5 }, zoom: 3 };

/** A number in this range, else null: Leaflet loops forever on a position far outside the world. */
const between = (min: number, max: number) =>
  v.fallback(v.nullable(v.pipe(v.number(), v.minValue(min), v.maxValue(max))), null);

const storedPlace = storedValue(
  workspaceKey('brivanta-map-view'),
  v.object({ lat: between(-90, 90), lng: between(-180, 180), zoom: between(0, 19) }),
  { lat: null, lng: null, zoom: null },
);

function placeAtStart(): ChartPlace {
  const { lat, lng, zoom } = storedPlace.read();
  const center = lat !== null && lng !== null ? { lat, lng } : DEFAULT_PLACE.center;
  return { center, zoom: zoom ?? DEFAULT_PLACE.zoom, view: null };
}

export const useChartPlace = create<ChartPlace>()(placeAtStart);

/** Called by the chart when it has moved. To move the chart, call `showPlace`. */
export const setChartPlace = ({ lat, lng }: LatLng, zoom: number, view: Box | null = null) =>
  useChartPlace.setState({ center: { lat, lng: foldLongitude(lng) }, zoom, view });

const DEBOUNCE_MS = 500;

/** Stores the chart's place for the next start, debounced. Returns the function that stops this. */
export function keepChartPlace(): () => void {
  const write = () => {
    const { center, zoom } = useChartPlace.getState();
    storedPlace.write({ ...center, zoom });
  };
  let timer: ReturnType<typeof setTimeout> | undefined;
  const unsubscribe = onChangeOf(useChartPlace, () => {
    clearTimeout(timer);
    timer = setTimeout(write, DEBOUNCE_MS);
  });
  // The window may close during the debounce.
  window.addEventListener('pagehide', write);
  return () => {
    unsubscribe();
    clearTimeout(timer);
    window.removeEventListener('pagehide', write);
  };
}
