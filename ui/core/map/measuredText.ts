import { haversineNm, initialBearingDeg, type LatLng } from '../../../common/sphere';
import { formatBearing3, formatNumber } from '../i18n/format';

/** Bearing and distance between two points: "045° · 12.30 nm". */
export function measuredText(from: LatLng, to: LatLng): string {
  const bearing = initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
  const nm = haversineNm(from.lat, from.lng, to.lat, to.lng);
  return `${formatBearing3(bearing)} · ${formatNumber(nm, 2)} NM`;
}
