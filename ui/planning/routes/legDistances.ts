import { type LatLng, middleOf } from '../../../common/sphere';
import { formatLegNm } from '../../core/i18n/format';
import { type SafeLeg, sailedLeg, sailedLegNm } from '../passage/useSafeLegs';

/** Legs that are shorter on the chart have no room for their distance. */
export const MIN_LABELLED_LEG_PX = 64;

/** What is written at the middle of a leg's way, round land where it is led round it. */
export interface LegDistance extends LatLng {
  text: string;
  from: LatLng;
  to: LatLng;
}

/** How far each leg of a route is to sail. */
export const legDistances = (waypoints: readonly LatLng[], safeLegs: readonly SafeLeg[]): LegDistance[] =>
  waypoints.slice(1).map((to, i) => {
    const from = waypoints[i] as LatLng;
    const way = sailedLeg(from, to, safeLegs[i]);
    return { ...middleOf([from, ...way]), text: formatLegNm(sailedLegNm(from, to, safeLegs[i])), from, to };
  });
