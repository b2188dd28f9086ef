import type { Box } from '../../../common/sphere';

/** A request to move the chart to a place or an area. */
export interface FlyToTarget {
  lat: number;
  lng: number;
  zoom?: number;
  /** The area to show as a whole; `lat` and `lng` are its centre. */
  area?: Box;
  /** Moves the chart only if some of the area is hidden, and never zooms in. */
  ifHidden?: boolean;
  /** The place is the chart's own centre at an earlier time: it becomes the centre again, with exactly this zoom. */
  isReturn?: boolean;
  /** Stops the chart on the way when aborted. */
  signal?: AbortSignal | undefined;
  /** Increases with each request, so that the same place can be requested again. */
  seq: number;
}
