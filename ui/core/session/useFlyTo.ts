import { create } from 'zustand';
import { boxAround, type LatLng } from '../../../common/sphere';
import type { FlyToTarget } from '../map/flyToTarget';

interface FlyTo {
  /** The latest place or area to show. */
  target: FlyToTarget | null;
  /** The place that the sailor last chose from a list, in a new record each time: subscribe to react to the choice. */
  chosen: LatLng | null;
}

/** Requests to move the chart. The chart follows them; other features make them with the functions below. */
export const useFlyTo = create<FlyTo>()(() => ({ target: null, chosen: null }));

/** Moves the chart to a place. Aborting `signal` stops it on the way. */
export function showPlace(lat: number, lng: number, zoom?: number, signal?: AbortSignal) {
  useFlyTo.setState(({ target }) => ({ target: { lat, lng, zoom, signal, seq: (target?.seq ?? 0) + 1 } }));
}

/** Moves the chart back to where it was, also if it has to zoom out. */
export const returnTo = ({ lat, lng, zoom }: LatLng & { zoom: number }) =>
  useFlyTo.setState(({ target }) => ({
    target: { lat, lng, zoom, isReturn: true, seq: (target?.seq ?? 0) + 1 },
  }));

/** Moves and zooms the chart so that it shows all of a path or an area. */
export const showWay = (path: readonly LatLng[]) => showArea(path, false);

/** Shows a sea with so many degrees to each side of its middle: `showPlace` never zooms out, so it could show bare water. */
export const showSea = (lat: number, lng: number, reachDeg: number) =>
  showWay([
    { lat: lat - reachDeg, lng: lng - reachDeg },
    { lat: lat + reachDeg, lng: lng + reachDeg },
  ]);

/** Like `showWay`, but only if some of the path is outside the chart or covered by a panel, and never zooms in. */
export const keepInSight = (path: readonly LatLng[]) => showArea(path, true);

function showArea(path: readonly LatLng[], ifHidden: boolean) {
  const area = boxAround(path);
  if (!area) return;
  const lat = (area.south + area.north) / 2;
  const lng = (area.west + area.east) / 2;
  useFlyTo.setState(({ target }) => ({ target: { lat, lng, area, ifHidden, seq: (target?.seq ?? 0) + 1 } }));
}

/**
 * Moves the chart to a place chosen from a list. If it lies on the routed passage, the chart's time becomes that of the boat's
 * arrival there.
 */
export function flyTo(lat: number, lng: number, zoom?: number, signal?: AbortSignal) {
  showPlace(lat, lng, zoom, signal);
  useFlyTo.setState({ chosen: { lat, lng } });
}
