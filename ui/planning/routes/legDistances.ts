import { type LatLng, middleOf } from '../../../common/sphere';
import { formatLegNm } from '../../core/i18n/format';
import { type SafeLeg, sailedLeg, sailedLegNm } from '../passage/useSafeLegs';

/** Legs that are shorter on the chart have no room for a label. */
export const MIN_LABELLED_LEG_PX = 64;

/** The label with a leg's distance, placed at the middle of its way. */
export interface LegDistance extends LatLng {
  text: string;
  from: LatLng;
  to: LatLng;
}

/** Returns a distance label for each leg of a route, measured along the way round land if the leg has one. */
export const legDistances = (waypoints: readonly LatLng[], safeLegs: readonly SafeLeg[]): LegDistance[] =>
  waypoints.slice(1).map((to, i) => {
    const from = waypoints[i] as LatLng;
    const way = sailedLeg(from, to, safeLegs[i]);
    return { ...middleOf([from, ...way]), text: formatLegNm(sailedLegNm(from, to, safeLegs[i])), from, to };
  });
