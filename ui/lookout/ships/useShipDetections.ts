import { create } from 'zustand';
import type { DetectionHealth } from '../../../common/shipDetection';
import type { LatLng } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';
import { type Camera, loadCamera } from '../camera/cameraConfig';
import type { Detection } from '../camera/detectionService';
import type { AisMatch } from './compareWithAis';

export interface SeenShip extends Detection {
  ais: AisMatch | null;
  /** Seen for certain, and no transponder tells of it. */
  isDark: boolean;
}

export const shipColour = ({ isDark }: Pick<SeenShip, 'isDark'>) => (isDark ? '#ef4444' : '#60a5fa');

/** What the camera saw at one moment. */
export interface Sight {
  ships: readonly SeenShip[];
  /** Where the boat was, and headed; null while unknown. */
  from: LatLng | null;
  heading: number | null;
  /** Why the ships have no bearing; null while they have. */
  noBearings: Text | null;
  /** Why of no ship can be said that it has no transponder; null while they are compared. */
  notCompared: Text | null;
}

interface ShipDetections {
  /** The sailor has switched the lookout on. */
  running: boolean;
  /** Null while the program doesn't answer, undefined until it was asked. */
  health: DetectionHealth | null | undefined;
  /** Null while nobody looks, or nothing can be seen: that is no empty sea. */
  sight: Sight | null;
  /** The sailor's camera; null until one is set up. */
  camera: Camera | null;
  /** The drawn picture that stands in for it. */
  demonstration: string | null;
  /** A tone tells of each new ship without a transponder. */
  hasSound: boolean;
  /** How many of them there were since the lookout was switched on. */
  darkCount: number;
}

/** Of the drawn picture. */
export const DEMONSTRATED_ANGLE_DEG = 90;

/** The camera's lookout. It goes on whatever is shown. */
export const useShipDetections = create<ShipDetections>()(() => ({
  running: false,
  health: undefined,
  sight: null,
  camera: loadCamera(),
  demonstration: null,
  hasSound: false,
  darkCount: 0,
}));
