import * as v from 'valibot';
import { create } from 'zustand';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { storedValue } from '../store/storedValue';

/** Where the chart looks. */
interface ChartPlace {
  center: LatLng;
  zoom: number;
}

const FIRST: ChartPlace = { center: { lat: 48, lng: -5 }, zoom: 3 };

const NumberOrNull = v.fallback(v.nullable(v.number()), null);
const kept = storedValue(
  'brivanta-map-view',
  v.object({ lat: NumberOrNull, lng: NumberOrNull, zoom: NumberOrNull }),
  { lat: null, lng: null, zoom: null },
);

function keptPlace(): ChartPlace {
  const { lat, lng, zoom } = kept.read();
  return { center: lat !== null && lng !== null ? { lat, lng } : FIRST.center, zoom: zoom ?? FIRST.zoom };
}

export const useChartPlace = create<ChartPlace>()(keptPlace);

export const setChartPlace = ({ lat, lng }: LatLng, zoom: number) =>
  useChartPlace.setState({ center: { lat, lng: foldLongitude(lng) }, zoom });

const PAUSE_MS = 500;

/** Keeps the place for the next start, once the chart has come to rest. */
export function keepChartPlace(): () => void {
  const write = () => {
    const { center, zoom } = useChartPlace.getState();
    kept.write({ ...center, zoom });
  };
  let pause: ReturnType<typeof setTimeout> | undefined;
  const unsubscribe = useChartPlace.subscribe(() => {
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
