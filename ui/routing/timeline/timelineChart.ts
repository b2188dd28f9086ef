import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { ComfortMark, PassageTimeline, TimelinePart } from './passageTimeline';
import type { TideOnPassage } from './useTidesOnPassage';

export const TIMELINE_CHART_HEIGHT = 168;
/** Room for the rows' units. */
export const TIMELINE_CHART_PAD_LEFT = 28;
export const TIMELINE_CHART_PAD_RIGHT = 12;

/** The rows from top to bottom. */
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

/** The higher a bar the worse, so that nobody needs its colour. */
const HEIGHTS: Record<ComfortMark, number> = {
  good: 0.35,
  unsure: 0.35,
  moderate: 0.65,
  rough: 1,
  unknown: 1,
};

const CELL_PX = 44;
const TIDE_PX = 60;
/** Of small text, on average. */
const LETTER_PX = 6.5;
const NAMES_APART_PX = 10;
/** Closer together, the marks of an imported track would hide what they stand on. */
const MARKS_APART_PX = 5;
const LONGEST_NAME = 12;
const TICKS_H = [1, 2, 3, 6, 12, 24, 48, 96, 192];

const shortened = (name: string) =>
  name.length > LONGEST_NAME ? `${name.slice(0, LONGEST_NAME - 1)}…` : name;

interface Placed {
  x: number;
  text: string;
}

/** Which of some texts have room beside each other; the first and the last always do. */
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

export interface TimelineCell {
  x: number;
  /** The hour of the strongest wind and that of the highest sea; null when one isn't known all the time. */
  wind: TimelinePart | null;
  sea: TimelinePart | null;
}

/** The shapes of the passage against time, in pixels. */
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
  const standsApart = ({ x: at }: Placed, i: number) =>
    [waypoints[i - 1], waypoints[i + 1]].every((next) => !next || Math.abs(next.x - at) >= MARKS_APART_PX);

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

  /** Neighbouring harbours have the same high water: the one where the boat is then speaks for it. */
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
  const stepMs = (TICKS_H.find((hours) => hours * pxPerHour > CELL_PX) ?? 384) * HOUR_MS;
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
    /** Those that have room for a mark. */
    waypoints: waypoints.flatMap((waypoint, index) => {
      const isNamed = hasName[index] === true;
      return isNamed || standsApart(waypoint, index) ? [{ ...waypoint, index, hasName: isNamed }] : [];
    }),
  };
}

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
