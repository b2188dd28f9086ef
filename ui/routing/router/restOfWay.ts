import { type LatLng, pathLengthNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Moment } from '../isochroneResult';

/** When the boat is at the next places of her way, if she sails on from `from` at the planned speed. */
export const atPlannedSpeed = (from: Moment, places: readonly LatLng[], speedKn: number): Moment[] =>
  places.map(({ lat, lng }, i) => {
    const nm = pathLengthNm([from, ...places.slice(0, i + 1)]);
    return { lat, lng, time: from.time + (nm / speedKn) * HOUR_MS, boatSpeed: speedKn };
  });
