import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { ComfortMark, PassageTimeline, TimelinePart } from './passageTimeline';
import type { TideOnPassage } from './useTidesOnPassage';

export const TIMELINE_CHART_HEIGHT = 168;
/** Space for the units on the left. */
export const TIMELINE_CHART_PAD_LEFT = 28;
export const TIMELINE_CHART_PAD_RIGHT = 12;

/** Vertical positions of the rows, in pixels. */
export const ROWS = {
  names: 12,
  marks: 22,
  comfort: { top: 32, bottom: 62 },
  sun: { top: 66, bottom: 76 },
  wind: 94,
  sea: 112,
  tides: 134,
  ticks: 146,
  clock: 162,
};

/** Height of the comfort bars, 0 to 1. Higher means worse, so that the marks can be told apart without colour. */
const HEIGHTS: Record<ComfortMark, number> = {
  good: 0.35,
  unsure: 0.35,
  moderate: 0.65,
  rough: 1,
  unknown: 1,
};

/** Width of a column with wind and sea. */
const CELL_PX = 44;
/** Minimum distance between two tides. */
const TIDE_PX = 60;
/** Average width of a letter. */
const LETTER_PX = 6.5;
const NAMES_APART_PX = 10;
/** Minimum distance between waypoint marks. An imported track can have hundreds. */
const MARKS_APART_PX = 5;
const MAX_NAME_LENGTH = 12;
/** Possible steps of the time axis. */
const TICK_STEPS_HOURS = [1, 2, 3, 6, 12, 24, 48, 96, 192];

const shortened = (name: string) =>
  name.length > MAX_NAME_LENGTH ? `${name.slice(0, MAX_NAME_LENGTH - 1)}…` : name;

interface Placed {
  x: number;
  text: string;
}

/** Tells for each label whether it fits beside its neighbours. The first and the last always do. */
function labelsWithRoom(labels: readonly Placed[]): boolean[] {
  const half = ({ text }: Placed) => (text.length * LETTER_PX) / 2;
  const last = labels.at(-1);
  let lastPlaced = labels[0];
  return labels.map((label, i) => {
    if (i === 0 || label === last) return true;
    const hasRoom = [lastPlaced, last].every(
      (neighbour) =>
        !neighbour || Math.abs(label.x - neighbour.x) > half(label) + half(neighbour) + NAMES_APART_PX,
    );
    if (hasRoom) lastPlaced = label;
    return hasRoom;
  });
}

/** A column of the rows for wind and sea. */
export interface TimelineCell {
  x: number;
  /** The part with the strongest wind; null if the wind is partly unknown. */
  wind: TimelinePart | null;
  /** The part with the highest waves; null if the sea is partly unknown. */
  sea: TimelinePart | null;
}

/** Computes the shapes of the timeline chart, in pixels. */
export function timelineChart(
  { parts, legs, departureMs, arrivalMs }: PassageTimeline,
  names: readonly string[],
  tides: readonly TideOnPassage[],
  width: number,
) {
  const [left, right] = [TIMELINE_CHART_PAD_LEFT, Math.max(100, width - TIMELINE_CHART_PAD_RIGHT)];
  const durationMs = arrivalMs - departureMs;
  const x = (timeMs: number) =>
    left + Math.min(1, Math.max(0, (timeMs - departureMs) / durationMs)) * (right - left);

  const { top, bottom } = ROWS.comfort;
  const bars: { x: number; y: number; width: number; height: number; mark: ComfortMark }[] = [];
  for (const { fromMs, toMs, mark } of parts) {
    const last = bars.at(-1);
    const height = HEIGHTS[mark] * (bottom - top);
    if (last?.mark === mark) last.width = x(toMs) - last.x;
    else bars.push({ x: x(fromMs), y: bottom - height, width: x(toMs) - x(fromMs), height, mark });
  }

  const waypoints = [departureMs, ...legs.map((leg) => leg.arrivalMs)].map((timeMs, i) => {
    return { x: x(timeMs), text: shortened(names[i] ?? '') };
  });
  const hasName = labelsWithRoom(waypoints);
  const standsApart = ({ x: position }: Placed, i: number) =>
    [waypoints[i - 1], waypoints[i + 1]].every(
      (next) => !next || Math.abs(next.x - position) >= MARKS_APART_PX,
    );

  const count = Math.max(1, Math.min(parts.length, Math.floor((right - left) / CELL_PX)));
  const cells = Array.from({ length: count }, (_, i): TimelineCell => {
    const [fromMs, toMs] = [i, i + 1].map((cell) => departureMs + (cell * durationMs) / count) as [
      number,
      number,
    ];
    const cellParts = parts.filter((part) => part.fromMs < toMs && part.toMs > fromMs);
    return {
      x: x((fromMs + toMs) / 2),
      wind: worstOf(cellParts, ({ weather }) => weather.wind?.value.speed),
      sea: worstOf(cellParts, ({ weather }) => weather.sea?.value.height),
    };
  });

  /**
   * Neighbouring harbours have the same tides. If two would overlap, the one is kept whose time is closer to the boat's
   * stay there.
   */
  function nearestTides(): TideOnPassage[] {
    const reachedMs = [departureMs, ...legs.map((leg) => leg.arrivalMs)];
    const offMs = ({ timeMs, waypointIndex }: TideOnPassage) =>
      Math.abs(timeMs - (reachedMs[waypointIndex] ?? 0));
    const shown: TideOnPassage[] = [];
    for (const tide of [...tides].sort((a, b) => offMs(a) - offMs(b))) {
      const isOnPassage = tide.timeMs >= departureMs && tide.timeMs <= arrivalMs;
      const hasRoom = shown.every(({ timeMs }) => Math.abs(x(timeMs) - x(tide.timeMs)) > TIDE_PX);
      if (isOnPassage && hasRoom) shown.push(tide);
    }
    return shown;
  }

  const pxPerHour = ((right - left) * HOUR_MS) / durationMs;
  const stepMs = (TICK_STEPS_HOURS.find((hours) => hours * pxPerHour > CELL_PX) ?? 384) * HOUR_MS;
  const ticks: { x: number; timeMs: number; isDay: boolean }[] = [];
  for (let timeMs = Math.ceil(departureMs / stepMs) * stepMs; timeMs <= arrivalMs; timeMs += stepMs)
    if (x(timeMs) - left > CELL_PX && right - x(timeMs) > CELL_PX)
      ticks.push({ x: x(timeMs), timeMs, isDay: timeMs % DAY_MS === 0 });

  return {
    left,
    right,
    x,
    bars,
    cells,
    ticks,
    tides: nearestTides().map((tide) => ({
      ...tide,
      x: Math.min(right - CELL_PX / 2, Math.max(left + CELL_PX / 2, x(tide.timeMs))),
    })),
    legs: legs.map((leg) => ({ x: x(leg.departureMs), width: x(leg.arrivalMs) - x(leg.departureMs) })),
    /** Waypoints for whose mark there is space. */
    waypoints: waypoints.flatMap((waypoint, index) => {
      const isNamed = hasName[index] === true;
      return isNamed || standsApart(waypoint, index) ? [{ ...waypoint, index, hasName: isNamed }] : [];
    }),
  };
}

/** The part with the highest value; null if a value is unknown. */
function worstOf(
  parts: readonly TimelinePart[],
  valueIn: (part: TimelinePart) => number | undefined,
): TimelinePart | null {
  let worst: TimelinePart | null = null;
  for (const part of parts) {
    const value = valueIn(part);
    if (value === undefined) return null;
    if (!worst || value > (valueIn(worst) ?? 0)) worst = part;
  }
  return worst;
}
