/*
 * Computes course and length of a leg separately, then joins them into one text, leaving number
 * formats to the formatters.
 */
import { type LatLng, legCourseDeg, legLengthNm } from '../../../common/sphere';
import { formatBearing3, formatNumber } from '../i18n/format';

/** Bearing and distance between two points: "045° · 12.30 nm". */
export function measuredText(from: LatLng, to: LatLng): string {
  const bearing = legCourseDeg(from, to);
  const nm = legLengthNm(from, to);
  return `${formatBearing3(bearing)} · ${formatNumber(nm, 2)} NM`;
}
