/*
 * Turns a bearing into text for display, with two dashes for null.
 */
import { normalizeAngle360 } from '../../../common/angles';
import { compass16 } from '../../../common/compass';
import { formatLetters } from '../../core/i18n/format';

/** "005° N" */
export function formatBearing16(degrees: number | null): string {
  if (degrees === null) return '--';
  // Rounding first lets 359.6 wrap to 000°.
  const whole = normalizeAngle360(Math.round(degrees));
  return `${String(whole).padStart(3, '0')}° ${formatLetters(compass16(whole))}`;
}
