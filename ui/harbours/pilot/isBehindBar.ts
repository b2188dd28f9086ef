import { haversineNm, type LatLng } from '../../../common/sphere';
import { SEASEEK_POIS } from './seaSeekPois';

const BARS = SEASEEK_POIS.filter(({ hasBar }) => hasBar);

/** Harbours this close to one with a bar are taken to lie behind the same bar. */
const SAME_BAR_NM = 3;

/**
 * Whether the entrance to a harbour breaks in an onshore sea, as far as the built-in list knows. Where it returns false, the entrance can
 * break too.
 */
export const isBehindBar = ({ lat, lng }: LatLng): boolean =>
  BARS.some(
    (bar) =>
      Math.abs(bar.lat - lat) * 60 <= SAME_BAR_NM && haversineNm(bar.lat, bar.lng, lat, lng) <= SAME_BAR_NM,
  );
