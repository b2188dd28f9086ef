import type { Text } from '../core/i18n/texts';
import { useDeviceRefusal } from '../onboard/ship/watchDevice';
import { useInstruments } from '../onboard/signalk/useInstruments';
import { anchorAlarm } from './texts';

/** Why neither the instruments nor this device give a position, and what to do about it. Null if the device may still give one. */
export function useNoPositionReason(): Text | null {
  const isRefused = useDeviceRefusal((s) => s.isRefused);
  const isConnected = useInstruments((s) => s.status === 'connected');
  if (isConnected) return anchorAlarm.noFix;
  if (!isSecureContext) return anchorAlarm.notSecure;
  return isRefused ? anchorAlarm.refused : null;
}
