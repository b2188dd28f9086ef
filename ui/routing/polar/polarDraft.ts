import { type Polar, polarSpeed } from './polar';

/** A polar as typed or read from a file. A null is a missing speed. */
export interface PolarDraft extends Omit<Polar, 'speeds'> {
  speeds: (number | null)[][];
}

/** The angle and wind speed of a missing speed. */
export interface Gap {
  twa: number;
  tws: number;
}

/** The missing speeds of a draft. */
export const gapsIn = ({ twa, tws, speeds }: PolarDraft): Gap[] =>
  twa.flatMap((angle, i) =>
    tws.flatMap((wind, j) => (speeds[i]?.[j] == null ? [{ twa: angle, tws: wind }] : [])),
  );

/**
 * Turns zeros into gaps where the boat does sail closer to the wind or in less wind. Some programs write 0 for an
 * unknown speed, and so did earlier versions.
 */
export const withZerosAsGaps = (draft: PolarDraft): PolarDraft => ({
  ...draft,
  speeds: draft.speeds.map((row, i) =>
    row.map((speed, j) => {
      const sails = row.slice(0, j).some(Boolean) || draft.speeds.slice(0, i).some((closer) => closer[j]);
      return speed === 0 && sails ? null : speed;
    }),
  ),
});

/** A known speed in a row or column of the table. `position` is its wind speed or wind angle. */
type Point = [position: number, speed: number];
const isSailing = ([, speed]: Point) => speed > 0;

/** Interpolates between the nearest points on either side; null if one of them is missing. */
function interpolateBetween(points: readonly Point[], position: number): number | null {
  const low = points.findLast(([other]) => other < position);
  const high = points.find(([other]) => other > position);
  return low && high ? low[1] + ((high[1] - low[1]) * (position - low[0])) / (high[0] - low[0]) : null;
}

function nearest<P extends readonly number[]>(points: readonly P[], position: number): P | undefined {
  const distance = ([other = 0]: P) => Math.abs(other - position);
  return points.toSorted((a, b) => distance(a) - distance(b))[0];
}

/** Fills the gaps from the speeds around them; null if there are no speeds. Both axes must ascend. */
export function withGapsFilled(draft: PolarDraft): Polar | null {
  const { twa, tws, speeds } = draft;
  if (!speeds.some((row) => row.some(Boolean))) return null; // nothing but gaps and zeros
  const knownPoints = (axis: readonly number[], speedAt: (i: number) => number | null | undefined) =>
    axis.flatMap((position, i): Point[] => {
      const speed = speedAt(i);
      return speed == null ? [] : [[position, speed]];
    });
  /**
   * Estimates a speed from the same angle in the nearest known wind speed. Assumes that the boat gains or loses the same
   * percentage between the two wind speeds as at the nearest angle with both speeds.
   */
  const inProportion = (angle: number, i: number, wind: number, j: number): number | null => {
    const knownColumns = tws.flatMap((otherWind, column) =>
      speeds[i]?.[column] ? [[otherWind, column]] : [],
    );
    const [, nearestColumn] = nearest(knownColumns, wind) ?? [];
    if (nearestColumn === undefined) return null;
    const comparableRows = twa.flatMap((otherAngle, row) =>
      speeds[row]?.[j] && speeds[row][nearestColumn] ? [[otherAngle, row]] : [],
    );
    const [, comparedRow] = nearest(comparableRows, angle) ?? [];
    if (comparedRow === undefined) return null;
    const speedAt = (row: number, column: number) => speeds[row]?.[column] ?? 0;
    return (speedAt(i, nearestColumn) * speedAt(comparedRow, j)) / speedAt(comparedRow, nearestColumn);
  };
  const fill = (angle: number, i: number, wind: number, j: number): number | null => {
    if (angle === 0) return 0;
    const inRow = knownPoints(tws, (column) => speeds[i]?.[column]);
    const inColumn = knownPoints(twa, (row) => speeds[row]?.[j]);
    const fromAhead: Point[] = inColumn[0]?.[0] === 0 ? inColumn : [[0, 0], ...inColumn];
    // Speeds fall steeply towards the wind, so interpolating from 0 knots at 0° is one of the last resorts.
    return (
      interpolateBetween(inRow.filter(isSailing), wind) ??
      interpolateBetween(inColumn.filter(isSailing), angle) ??
      interpolateBetween(inRow, wind) ??
      inProportion(angle, i, wind, j) ??
      nearest(inRow, wind)?.[1] ??
      interpolateBetween(fromAhead, angle) ??
      nearest(inColumn, angle)?.[1] ??
      null
    );
  };
  const filled = twa.map((angle, i) =>
    tws.map((wind, j) => {
      const speed = speeds[i]?.[j] ?? fill(angle, i, wind, j);
      return speed === null ? null : Math.round(100 * speed) / 100;
    }),
  );
  if (filled.every((row) => row.every((speed) => speed !== null)))
    return { ...draft, speeds: filled as number[][] };
  return withGapsFilled({ ...draft, speeds: filled });
}

/** Sorts both axes in ascending order. Duplicates stay, for the sailor to decide: see `duplicateIn`. */
export function sortedDraft(draft: PolarDraft): PolarDraft {
  const order = (axis: readonly number[]) =>
    axis.map((_, i) => i).sort((a, b) => (axis[a] as number) - (axis[b] as number));
  const [rows, columns] = [order(draft.twa), order(draft.tws)];
  return {
    ...draft,
    twa: rows.map((row) => draft.twa[row] as number),
    tws: columns.map((column) => draft.tws[column] as number),
    speeds: rows.map((row) => columns.map((column) => draft.speeds[row]?.[column] ?? null)),
  };
}

/** Returns a value that occurs twice in a sorted axis. */
export const duplicateIn = (axis: readonly number[]) =>
  axis.find((value, i) => i > 0 && value === axis[i - 1]);

/** Returns a function that looks up a draft's speed, rounded to a tenth; null if the draft has no speeds. */
const speedLookup = (draft: PolarDraft) => {
  const polar = withGapsFilled(draft);
  return (twa: number, tws: number) => polar && Math.round(10 * polarSpeed(polar, twa, tws)) / 10;
};

/** Adds a column for 5 knots more wind, with the speeds that the table gives there. */
export function withAnotherWind(draft: PolarDraft): PolarDraft {
  const sorted = sortedDraft(draft);
  const wind = (sorted.tws.at(-1) ?? 20) + 5;
  const speedAt = speedLookup(sorted);
  return {
    ...sorted,
    tws: [...sorted.tws, wind],
    speeds: sorted.speeds.map((row, i) => [...row, speedAt(sorted.twa[i] as number, wind)]),
  };
}

/**
 * Adds a row beyond the last angle. If the table already ends at 180°, the row goes midway between the two neighbouring angles
 * that lie farthest apart.
 */
export function withAnotherAngle(draft: PolarDraft): PolarDraft {
  const sorted = sortedDraft(draft);
  const { twa, tws, speeds } = sorted;
  const last = twa.at(-1) ?? 150;
  const steps = twa.slice(1).map((angle, i) => angle - (twa[i] as number));
  const widest = steps.indexOf(Math.max(...steps));
  const middle = (twa[widest] as number) + Math.round((steps[widest] as number) / 2);
  const angle = last < 180 ? Math.min(180, last + 15) : middle;
  const row = last < 180 ? twa.length : widest + 1;
  const speedAt = speedLookup(sorted);
  return {
    ...sorted,
    twa: twa.toSpliced(row, 0, angle),
    speeds: speeds.toSpliced(
      row,
      0,
      tws.map((wind) => speedAt(angle, wind)),
    ),
  };
}
