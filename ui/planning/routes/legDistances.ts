import { type LatLng, middleOf } from '../../../common/sphere';
import { formatLegNm } from '../../core/i18n/format';
import { type SafeLeg, sailedLeg, sailedLegNm } from '../passage/useSafeLegs';

/** Legs that are shorter on the chart have no room for a label. */
export const MIN_LABELLED_LEG_PX = 64;

/** The label with a leg's distance, placed at the middle of its way. */
export interface LegDistance extends LatLng {
  /** Formatted when it is read: a route can have thousands of legs, few of them with room for a label. */
  readonly text: string;
  from: LatLng;
  to: LatLng;
}

/** Returns a distance label for each leg of a route, measured along the way round land if the leg has one. */
export const legDistances = (waypoints: readonly LatLng[], safeLegs: readonly SafeLeg[]): LegDistance[] =>
  waypoints.slice(1).map((to, i) => {
    const from = waypoints[i] as LatLng;
    const [start = from, ...rest] = sailedLeg(from, to, safeLegs[i]);
    return {
      ...middleOf([start, ...rest]),
      from,
      to,
      get text() {
        return formatLegNm(sailedLegNm(from, to, safeLegs[i]));
      },
    };
  });
