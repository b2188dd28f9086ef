import { create } from 'zustand';
import { boxAround, type LatLng } from '../../../common/sphere';
import type { FlyToTarget } from '../map/flyToTarget';

interface FlyTo {
  /** Where the chart was last sent. */
  target: FlyToTarget | null;
  /** The place that the sailor last chose from a list; a new record each time. What else follows it subscribes to this. */
  chosen: LatLng | null;
}

export const useFlyTo = create<FlyTo>()(() => ({ target: null, chosen: null }));

/** The chart goes there, and everything else stays as it is. `signal` ends the flight. */
export function showPlace(lat: number, lng: number, zoom?: number, signal?: AbortSignal) {
  useFlyTo.setState(({ target }) => ({ target: { lat, lng, zoom, signal, seq: (target?.seq ?? 0) + 1 } }));
}

/** The chart shows all of a way or an area, if it doesn't already. */
export const showWay = (path: readonly LatLng[]) => showArea(path, false);

/** What lies there comes out from under a panel, or back onto the chart. */
export const keepInSight = (path: readonly LatLng[]) => showArea(path, true);

function showArea(path: readonly LatLng[], ifHidden: boolean) {
  const area = boxAround(path);
  if (!area) return;
  const lat = (area.south + area.north) / 2;
  const lng = (area.west + area.east) / 2;
  useFlyTo.setState(({ target }) => ({ target: { lat, lng, area, ifHidden, seq: (target?.seq ?? 0) + 1 } }));
}

/** For lists of places along a way: the chart's time follows to when a computed passage is there. */
export function flyTo(lat: number, lng: number, zoom?: number, signal?: AbortSignal) {
  showPlace(lat, lng, zoom, signal);
  useFlyTo.setState({ chosen: { lat, lng } });
}
