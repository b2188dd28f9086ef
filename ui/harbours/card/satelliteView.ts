import * as v from 'valibot';
import type { LatLng } from '../../../common/sphere';
import { service } from '../../core/net/services';
import { cachedValue } from '../../core/store/storedValue';

/** Distance from the centre of a picture to its edges. */
const HALF_DEG = 0.005;
/** Maximum number of places in `shownPlaces`. */
const SAT_SHOWN_LIMIT = 400;

/** Returns the address of a satellite picture centred on a place. The service worker caches it for offline use. */
export function satImageExportUrl({ lat, lng }: LatLng): string {
  const box = [lng - HALF_DEG, lat - HALF_DEG, lng + HALF_DEG, lat + HALF_DEG].map((edge) => edge.toFixed(6));
  return `${service('worldImagery').url}?bbox=${box}&bboxSR=4326&size=400,260&format=jpg&f=image`;
}

/** Places whose satellite view was opened before: their cards show it at once. */
const shownPlaces = cachedValue('brivanta-satshown', v.array(v.string()), []);

const keyOf = ({ lat, lng }: LatLng) => `${lat.toFixed(4)}_${lng.toFixed(4)}`;

export const wasSatelliteShown = (place: LatLng) => shownPlaces.read().includes(keyOf(place));

export function markSatelliteShown(place: LatLng) {
  const otherKeys = shownPlaces.read().filter((key) => key !== keyOf(place));
  shownPlaces.write([...otherKeys, keyOf(place)].slice(-SAT_SHOWN_LIMIT));
}
