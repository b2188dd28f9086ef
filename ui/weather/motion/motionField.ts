import { RAD } from '../../../common/angles';
import type { LatLng } from '../../../common/sphere';
import { type Frame, latInFrame, lngInFrame } from '../../core/map/canvas/mercator';

/** What moves at a place: the way it goes, in degrees, and how much there is of it, in knots or metres. */
export interface Flow {
  towards: number;
  amount: number;
}

/** What moves over a piece of the chart, worked out once for each view. Cells stand in rows from the north. */
export interface MotionField {
  columns: number;
  rows: number;
  /** Pixels in a 60th of a second. */
  right: Float32Array;
  down: Float32Array;
  amounts: Float32Array;
  /** The cells where something moves. */
  live: Uint32Array;
}

/** Cell size at which no steps are seen. */
export const CELL_PX = 8;

/** `flowAt` answers null where nothing is known, or nothing is to be drawn. */
export function motionField(
  frame: Frame,
  flowAt: (at: LatLng) => Flow | null,
  pxPerUnit: number,
): MotionField {
  const columns = Math.ceil(frame.width / CELL_PX);
  const rows = Math.ceil(frame.height / CELL_PX);
  const size = columns * rows;
  const field = {
    columns,
    rows,
    right: new Float32Array(size),
    down: new Float32Array(size),
    amounts: new Float32Array(size),
  };
  const live: number[] = [];
  for (let row = 0, cell = 0; row < rows; row++) {
    const lat = latInFrame(frame, (row + 0.5) * CELL_PX);
    for (let column = 0; column < columns; column++, cell++) {
      const flow = flowAt({ lat, lng: lngInFrame(frame, (column + 0.5) * CELL_PX) });
      if (!flow) continue;
      const px = flow.amount * pxPerUnit;
      field.right[cell] = Math.sin(flow.towards * RAD) * px;
      field.down[cell] = -Math.cos(flow.towards * RAD) * px;
      field.amounts[cell] = flow.amount;
      live.push(cell);
    }
  }
  return { ...field, live: Uint32Array.from(live) };
}
