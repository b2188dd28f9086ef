/*
 * Writes the limits of an area with one decimal and the letters of the compass directions in place
 * of signs.
 */
import type { Box } from '../../common/sphere';
import { formatLetters, formatNumber } from '../core/i18n/format';

const degrees = (value: number, positive: string, negative: string) =>
  `${formatNumber(Math.abs(value), 1)}°${formatLetters(value < 0 ? negative : positive)}`;

/** An area's limits as text: "42.0°N – 50.0°N · 11.0°W – 2.5°W". */
export function boxText({ south, west, north, east }: Box): string {
  // East can exceed 180 in a box across the date line: 190 becomes −170 and is written as 170.0°W.
  const lng = (value: number) => degrees(value > 180 ? value - 360 : value, 'E', 'W');
  return `${degrees(south, 'N', 'S')} – ${degrees(north, 'N', 'S')} · ${lng(west)} – ${lng(east)}`;
}
