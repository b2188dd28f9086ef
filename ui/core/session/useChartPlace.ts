import * as v from 'valibot';
import { create } from 'zustand';
import { type Box, foldLongitude, type LatLng } from '../../../common/sphere';
import { onChangeOf } from '../kit/reportFaults';
import { storedValue, workspaceKey } from '../store/storedValue';

/** Where the chart looks. */
export interface ChartPlace {
  center: LatLng;
  zoom: number;
  /** All that it shows; null until it has been drawn. */
  view: Box | null;
}

const FIRST = { center: { lat: 48, lng: -5 }, zoom: 3 };

/** Null for anything else: the chart would look for a place far outside the world without end. */
const between = (min: number, max: number) =>
  v.fallback(v.nullable(v.pipe(v.number(), v.minValue(min), v.maxValue(max))), null);

const kept = storedValue(
  workspaceKey('brivanta-map-view'),
  v.object({ lat: between(-90, 90), lng: between(-180, 180), zoom: between(0, 19) }),
  { lat: null, lng: null, zoom: null },
);

function keptPlace(): ChartPlace {
  const { lat, lng, zoom } = kept.read();
  const center = lat !== null && lng !== null ? { lat, lng } : FIRST.center;
  return { center, zoom: zoom ?? FIRST.zoom, view: null };
}

export const useChartPlace = create<ChartPlace>()(keptPlace);

export const setChartPlace = ({ lat, lng }: LatLng, zoom: number, view: Box | null = null) =>
  useChartPlace.setState({ center: { lat, lng: foldLongitude(lng) }, zoom, view });

const PAUSE_MS = 500;

/** Keeps the place for the next start, once the chart has come to rest. */
export function keepChartPlace(): () => void {
  const write = () => {
    const { center, zoom } = useChartPlace.getState();
    kept.write({ ...center, zoom });
  };
  let pause: ReturnType<typeof setTimeout> | undefined;
  const unsubscribe = onChangeOf(useChartPlace, () => {
    clearTimeout(pause);
    pause = setTimeout(write, PAUSE_MS);
  });
  // A move just before the window closes counts too.
  window.addEventListener('pagehide', write);
  return () => {
    unsubscribe();
    clearTimeout(pause);
    window.removeEventListener('pagehide', write);
  };
}
