import { useMemo } from 'react';
import { readSetting, SETTINGS_STORAGE_KEYS, typedNumber, useSetting } from './settings';

/** Assumed until the sailor has entered the boat's own. */
const ASSUMED_DRAUGHT_M = 2;

export interface Draught {
  draughtM: number;
  /** The sailor hasn't entered a draught. */
  isAssumed: boolean;
}

function draughtOf(setting: string): Draught {
  const draughtM = typedNumber(setting, 'm');
  return { draughtM: draughtM ?? ASSUMED_DRAUGHT_M, isAssumed: draughtM === null };
}

export function useDraught(): Draught {
  const setting = useSetting(SETTINGS_STORAGE_KEYS.keelDepth);
  return useMemo(() => draughtOf(setting), [setting]);
}

export const readDraught = () => draughtOf(readSetting(SETTINGS_STORAGE_KEYS.keelDepth, ''));
