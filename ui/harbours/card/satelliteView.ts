import * as v from 'valibot';
import type { LatLng } from '../../../common/sphere';
import { service } from '../../core/net/services';
import { cachedValue } from '../../core/store/storedValue';

/** Half the side of what a picture shows. */
const HALF_DEG = 0.005;
const SAT_SHOWN_LIMIT = 400;

/** A square of the world seen from above, with the place in its middle. The interceptor keeps it for when there is no network. */
export function satImageExportUrl({ lat, lng }: LatLng): string {
  const box = [lng - HALF_DEG, lat - HALF_DEG, lng + HALF_DEG, lat + HALF_DEG].map((edge) => edge.toFixed(6));
  return `${service('worldImagery').url}?bbox=${box}&bboxSR=4326&size=400,260&format=jpg&f=image`;
}

/** The places whose picture the sailor has asked for: it opens with them from then on. */
const shown = cachedValue('brivanta-satshown', v.array(v.string()), []);

const keyOf = ({ lat, lng }: LatLng) => `${lat.toFixed(4)}_${lng.toFixed(4)}`;

export const wasSatelliteShown = (at: LatLng) => shown.read().includes(keyOf(at));

export function markSatelliteShown(at: LatLng) {
  const others = shown.read().filter((key) => key !== keyOf(at));
  shown.write([...others, keyOf(at)].slice(-SAT_SHOWN_LIMIT));
}
