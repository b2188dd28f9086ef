import { Bounds, divIcon, type Map as LeafletMap } from 'leaflet';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import { escapeHtml } from '../../core/map/markup';
import type { IsochroneResult } from '../isochroneResult';
import styles from '../routing.module.css';

export type Place = (at: LatLng) => [number, number];

/** Everything on the copy of the Earth that the chart shows. */
export function placeNear({ directRoute: { points } }: IsochroneResult, centreLng: number): Place {
  const middle = unwrapLongitude(points[Math.floor(points.length / 2)]?.lng ?? 0, centreLng);
  return ({ lat, lng }) => [lat, unwrapLongitude(lng, middle)];
}

type Pixels = [number, number];

const LETTER_PX = 7;
const LINE_PX = 16;
const BESIDE: Pixels = [-6, 8];

/** Tells whether there is room for something on the chart, and takes it: what matters most asks first. */
export function chartRoom(map: LeafletMap) {
  const taken: Bounds[] = [];
  const take = (at: Pixels, size: Pixels, anchor: Pixels): boolean => {
    const corner = map.project(at).subtract(anchor);
    const box = new Bounds(corner, corner.add(size));
    if (taken.some((other) => other.overlaps(box))) return false;
    taken.push(box);
    return true;
  };
  return {
    take,
    /** For a `chartLabel` of one line. */
    takeLabel: (at: Pixels, text: string, anchor = BESIDE) =>
      take(at, [LETTER_PX * text.length + 8, LINE_PX], anchor),
  };
}
export type ChartRoom = ReturnType<typeof chartRoom>;

/** Words beside a place, each text on a line of its own. */
export const chartLabel = (colour: string, words: string | readonly string[], iconAnchor: Pixels = BESIDE) =>
  divIcon({
    className: `face ${styles.label}`,
    html: `<span class="scaled" style="--scale:${colour}">${[words].flat().map(escapeHtml).join('<br>')}</span>`,
    iconSize: [0, 0],
    iconAnchor,
  });
