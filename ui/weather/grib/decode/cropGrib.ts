/*
 * Cuts a time step down to the part of its grid inside a box. Rows and columns are chosen by their
 * coordinates, then each field is copied node by node in that order, and the grid is rewritten to
 * match. The given step isn't changed.
 */
import { type Box, foldLongitude, unwrapLongitude } from '../../../../common/sphere';
import type { GribField, GribTimeStep } from './gribFile';

/** The columns of a grid that are within a box, from west to east. */
function columnsWithin({ grid }: GribTimeStep, { west, east }: Box): number[] {
  const { columns, firstLng, lngStep } = grid;
  // Half a step of tolerance absorbs rounding. With steps of 1°, 360 columns go round but 359
  // don't; of 361 columns the last repeats the first and is left out below.
  const goesRound = columns * lngStep > 360 - lngStep / 2;
  const middle = (west + east) / 2;
  const columnsWithLng = Array.from(
    { length: goesRound ? Math.round(360 / lngStep) : columns },
    (_, column) => ({
      column,
      lng: unwrapLongitude(firstLng + column * lngStep, middle),
    }),
  );
  const within = columnsWithLng.filter(({ lng }) => lng >= west - 1e-6 && lng <= east + 1e-6);
  // In a grid from 0° to 359°, a box from -10° to 10° takes columns 350 to 359 and then 0 to 10.
  return within.sort((a, b) => a.lng - b.lng).map(({ column }) => column);
}

/** Crops a time step to the nodes within a box; null when there are none. */
export function cropTimeStepToBounds(step: GribTimeStep, bounds: Box): GribTimeStep | null {
  const { grid } = step;
  const latOf = (row: number) => grid.firstLat + row * grid.latStep;
  const rows = Array.from({ length: grid.rows }, (_, row) => row).filter(
    (row) => latOf(row) >= bounds.south - 1e-6 && latOf(row) <= bounds.north + 1e-6,
  );
  const columns = columnsWithin(step, bounds);
  const firstRow = rows[0];
  const firstColumn = columns[0];
  if (firstRow === undefined || firstColumn === undefined) return null;
  // Values lie row by row, so the index needs the width of the full grid, not of the crop.
  const crop = (values: Float32Array) => {
    const cropped = new Float32Array(rows.length * columns.length);
    let node = 0;
    for (const row of rows) {
      for (const column of columns) cropped[node++] = values[row * grid.columns + column] as number;
    }
    return cropped;
  };
  const fields = Object.entries(step.fields).map(([field, values]) => [field as GribField, crop(values)]);
  return {
    ...step,
    grid: {
      ...grid,
      rows: rows.length,
      columns: columns.length,
      firstLat: latOf(firstRow),
      firstLng: foldLongitude(grid.firstLng + firstColumn * grid.lngStep),
    },
    fields: Object.fromEntries(fields),
  };
}
