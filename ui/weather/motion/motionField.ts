import { RAD } from '../../../common/angles';
import type { LatLng } from '../../../common/sphere';
import { type Frame, latInFrame, lngInFrame } from '../../core/map/canvas/mercator';

/** The movement at a place: its direction in degrees, and the wind in knots or the wave height in metres. */
export interface Flow {
  towards: number;
  amount: number;
}

/** The movement over a part of the chart, computed once for each view. Cells are in rows from the north. */
export interface MotionField {
  columns: number;
  rows: number;
  /** Velocity in pixels per 1/60 s. */
  right: Float32Array;
  down: Float32Array;
  amounts: Float32Array;
  /** Indices of the cells with any movement. */
  live: Uint32Array;
}

/** Width and height of a cell: small enough that cells aren't visible. */
export const CELL_PX = 8;

/** Computes the movement for each cell of a frame. `flowAt` returns null where nothing is drawn. */
export function motionField(
  frame: Frame,
  flowAt: (place: LatLng) => Flow | null,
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
