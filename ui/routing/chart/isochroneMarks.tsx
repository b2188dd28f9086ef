import { divIcon } from 'leaflet';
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

/** Words beside a place, each text on a line of its own. */
export const chartLabel = (
  colour: string,
  words: string | readonly string[],
  iconAnchor: [number, number] = [-6, 8],
) =>
  divIcon({
    className: `face ${styles.label}`,
    html: `<span class="scaled" style="--scale:${colour}">${[words].flat().map(escapeHtml).join('<br>')}</span>`,
    iconSize: [0, 0],
    iconAnchor,
  });
