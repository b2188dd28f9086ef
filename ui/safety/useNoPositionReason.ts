import type { Text } from '../core/i18n/texts';
import { useDeviceRefusal } from '../onboard/ship/watchDevice';
import { anchorAlarm } from './texts';

/** Why this device will give no position, and what to do about it. Null if it may still give one. */
export function useNoPositionReason(): Text | null {
  const isRefused = useDeviceRefusal((s) => s.isRefused);
  if (!isSecureContext) return anchorAlarm.notSecure;
  return isRefused ? anchorAlarm.refused : null;
}
