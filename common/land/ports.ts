import harbours from '../../data/harbours.json';
import type { LatLng } from '../sphere';

const keyOf = ({ lat, lng }: LatLng) => `${lat.toFixed(4)} ${lng.toFixed(4)}`;

const ports = new Set<string>();
for (const { lat, lng, town } of harbours as readonly (LatLng & { town?: number[] })[]) {
  ports.add(keyOf({ lat, lng }));
  if (town) ports.add(keyOf({ lat: town[0] as number, lng: town[1] as number }));
}

/**
 * Whether a position is that of a built-in harbour. It can lie far from open water: up a river, or in the middle of its town, where many
 * harbours had their position when older routes were saved.
 */
export const isPort = (place: LatLng) => ports.has(keyOf(place));
