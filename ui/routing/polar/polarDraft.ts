import { type Polar, polarSpeed } from './polar';

/** A polar as typed or read from a file: null is a gap, not a boat that stands still. */
export interface PolarDraft extends Omit<Polar, 'speeds'> {
  speeds: (number | null)[][];
}

export interface Gap {
  twa: number;
  tws: number;
}

export const gapsIn = ({ twa, tws, speeds }: PolarDraft): Gap[] =>
  twa.flatMap((angle, i) =>
    tws.flatMap((wind, j) => (speeds[i]?.[j] == null ? [{ twa: angle, tws: wind }] : [])),
  );

/**
 * With gaps where a boat stops that sails closer to the wind, or in less of it. Some programs write 0 for a speed that they
 * don't know, and earlier versions stored it so.
 */
export const withoutStops = (draft: PolarDraft): PolarDraft => ({
  ...draft,
  speeds: draft.speeds.map((row, i) =>
    row.map((speed, j) => {
      const sails = row.slice(0, j).some(Boolean) || draft.speeds.slice(0, i).some((closer) => closer[j]);
      return speed === 0 && sails ? null : speed;
    }),
  ),
});

type Point = [at: number, speed: number];
const isSailing = ([, speed]: Point) => speed > 0;

/** The speed between the nearest known ones on either side; null unless there are both. */
function between(points: readonly Point[], at: number): number | null {
  const low = points.findLast(([place]) => place < at);
  const high = points.find(([place]) => place > at);
  return low && high ? low[1] + ((high[1] - low[1]) * (at - low[0])) / (high[0] - low[0]) : null;
}

function nearest<P extends readonly number[]>(points: readonly P[], at: number): P | undefined {
  const distance = ([place = 0]: P) => Math.abs(place - at);
  return points.toSorted((a, b) => distance(a) - distance(b))[0];
}

/** Each gap filled from the speeds around it; null when there are none. Both axes must rise. */
export function filledPolar(draft: PolarDraft): Polar | null {
  const { twa, tws, speeds } = draft;
  if (!speeds.some((row) => row.some(Boolean))) return null; // nothing but gaps and zeros
  const knownOf = (axis: readonly number[], speedAt: (i: number) => number | null | undefined) =>
    axis.flatMap((at, i): Point[] => {
      const speed = speedAt(i);
      return speed == null ? [] : [[at, speed]];
    });
  /** As much faster or slower than at the next angle as she is in the next wind. */
  const inProportion = (angle: number, i: number, wind: number, j: number): number | null => {
    const [, known = 0, column = 0] =
      nearest(
        tws.flatMap((at, k) => (speeds[i]?.[k] ? [[at, speeds[i][k], k]] : [])),
        wind,
      ) ?? [];
    const [, here = 0, there = 0] =
      nearest(
        twa.flatMap((at, k) => {
          const [one, other] = [speeds[k]?.[j], speeds[k]?.[column]];
          return one && other ? [[at, one, other]] : [];
        }),
        angle,
      ) ?? [];
    return known && here ? (known * here) / there : null;
  };
  const fill = (angle: number, i: number, wind: number, j: number): number | null => {
    if (angle === 0) return 0; // nobody sails straight into the wind
    const inRow = knownOf(tws, (column) => speeds[i]?.[column]);
    const inColumn = knownOf(twa, (row) => speeds[row]?.[j]);
    const fromAhead: Point[] = inColumn[0]?.[0] === 0 ? inColumn : [[0, 0], ...inColumn];
    // Speeds fall steeply towards the bow: a straight line from there is the last resort.
    return (
      between(inRow.filter(isSailing), wind) ??
      between(inColumn.filter(isSailing), angle) ??
      between(inRow, wind) ??
      inProportion(angle, i, wind, j) ??
      nearest(inRow, wind)?.[1] ??
      between(fromAhead, angle) ??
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
  return filledPolar({ ...draft, speeds: filled });
}

/** Both axes rising. Whoever has an angle or a wind twice must decide between them. */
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

/** A value that stands in a rising axis twice. */
export const twiceIn = (axis: readonly number[]) => axis.find((value, i) => i > 0 && value === axis[i - 1]);

/** What its own table says there; a gap where it says nothing. */
const speedIn = (draft: PolarDraft) => {
  const polar = filledPolar(draft);
  return (twa: number, tws: number) => polar && Math.round(10 * polarSpeed(polar, twa, tws)) / 10;
};

export function withAnotherWind(draft: PolarDraft): PolarDraft {
  const sorted = sortedDraft(draft);
  const wind = (sorted.tws.at(-1) ?? 20) + 5;
  const speedAt = speedIn(sorted);
  return {
    ...sorted,
    tws: [...sorted.tws, wind],
    speeds: sorted.speeds.map((row, i) => [...row, speedAt(sorted.twa[i] as number, wind)]),
  };
}

/** Beyond the last one; where the table reaches the stern, in the middle of its widest step. */
export function withAnotherAngle(draft: PolarDraft): PolarDraft {
  const sorted = sortedDraft(draft);
  const { twa, tws, speeds } = sorted;
  const last = twa.at(-1) ?? 150;
  const steps = twa.slice(1).map((angle, i) => angle - (twa[i] as number));
  const widest = steps.indexOf(Math.max(...steps));
  const middle = (twa[widest] as number) + Math.round((steps[widest] as number) / 2);
  const angle = last < 180 ? Math.min(180, last + 15) : middle;
  const row = last < 180 ? twa.length : widest + 1;
  const speedAt = speedIn(sorted);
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
