import type { Box } from '../../../common/sphere';

/** A wish to see a place. The same place wished for twice has two numbers. */
export interface FlyToTarget {
  lat: number;
  lng: number;
  zoom?: number;
  /** All of this is wished for. Its middle is the place. */
  area?: Box;
  /** The chart moves only when some of the area is hidden, and comes no closer. */
  ifHidden?: boolean;
  /** Ends the flight where it is. */
  signal?: AbortSignal | undefined;
  seq: number;
}
