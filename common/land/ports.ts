import harbours from '../../data/harbours.json';
import type { LatLng } from '../sphere';

const keyOf = ({ lat, lng }: LatLng) => `${lat.toFixed(4)} ${lng.toFixed(4)}`;

const ports = new Set(harbours.map(keyOf));

/** Whether a position is that of a built-in harbour. It can lie far from open water: up a river, or in the middle of its town. */
export const isPort = (place: LatLng) => ports.has(keyOf(place));
