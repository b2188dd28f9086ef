import { create } from 'zustand';
import type { FlyToTarget } from '../map/flyToTarget';

/** The place that the chart was last sent to. */
export const useFlyTo = create<{ target: FlyToTarget | null }>()(() => ({ target: null }));

/** Every list that can show a place on the chart calls this. */
export function flyTo(lat: number, lng: number, zoom?: number) {
  useFlyTo.setState(({ target }) => ({ target: { lat, lng, zoom, seq: (target?.seq ?? 0) + 1 } }));
}
