import { create } from 'zustand';
import type { DetectionHealth } from '../../../common/shipDetection';
import type { LatLng } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';
import { type Camera, loadCamera } from '../camera/cameraConfig';
import type { Detection } from '../camera/detectionService';
import type { AisMatch } from './compareWithAis';

/** A ship that the camera sees, with its AIS target. */
export interface SeenShip extends Detection {
  ais: AisMatch | null;
  /** A "dark vessel": it is certainly a ship, and certainly has no AIS. */
  isDark: boolean;
}

export const shipColour = ({ isDark }: Pick<SeenShip, 'isDark'>) => (isDark ? '#ef4444' : '#60a5fa');

/** Result of a search for ships in the camera's image. */
export interface Sight {
  ships: readonly SeenShip[];
  /** The boat's position at that time; null if unknown. */
  boatPosition: LatLng | null;
  /** The boat's heading at that time; null if unknown. */
  heading: number | null;
  /** Why the ships have no true bearing; null when they have one. */
  noBearings: Text | null;
  /** Why the ships can't be compared with AIS; null when they are. */
  notCompared: Text | null;
}

interface ShipDetections {
  /** The sailor has switched the lookout on. */
  running: boolean;
  /**
   * State of the detection program and the camera; null when the program doesn't respond, undefined before the first request.
   */
  health: DetectionHealth | null | undefined;
  /** Null while the camera is off or can't see. An empty sea is a sight without ships. */
  sight: Sight | null;
  /** The sailor's camera; null until one is set up. */
  camera: Camera | null;
  /** The drawn image that replaces the camera's; null while no demonstration runs. */
  demonstration: string | null;
  /** Whether a tone sounds for each new ship without AIS. */
  hasSound: boolean;
  /** Number of ships without AIS since the lookout was switched on. */
  darkCount: number;
}

/** Angle of view of the drawn image. */
export const DEMONSTRATED_ANGLE_DEG = 90;

/** The ships that the camera sees, and the state of its lookout. */
export const useShipDetections = create<ShipDetections>()(() => ({
  running: false,
  health: undefined,
  sight: null,
  camera: loadCamera(),
  demonstration: null,
  hasSound: false,
  darkCount: 0,
}));
