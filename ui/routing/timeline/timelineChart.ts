import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { ComfortMark, PassageTimeline, TimelinePart } from './passageTimeline';
import type { TideOnPassage } from './useTidesOnPassage';

/** Height in pixels of the timeline, a diagram of a passage's comfort, weather and tides against time. */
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

/**
 * Height of the comfort bars, 0 to 1. Higher means less comfort, so that the bars can be read without their colours. Bars for
 * "unknown" are hatched.
 */
const HEIGHTS: Record<ComfortMark, number> = {
  good: 0.35,
  unsure: 0.35,
  moderate: 0.65,
  rough: 1,
  unknown: 1,
};

/** Minimum width of a column with wind and waves. */
const CELL_PX = 44;
/** Maximum width of a tide's label: "▲ ≈2.4–4.6m". */
const TIDE_PX = 84;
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

interface PlacedLabel {
  x: number;
  text: string;
}

/** Returns for each label whether it fits beside its neighbours. The first and the last always do. */
function labelsWithRoom(labels: readonly PlacedLabel[]): boolean[] {
  const half = ({ text }: PlacedLabel) => (text.length * LETTER_PX) / 2;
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

/** A column of the rows for wind and waves. */
export interface TimelineCell {
  x: number;
  /** The part with the strongest wind; null if the wind is partly unknown. */
  wind: TimelinePart | null;
  /** The part with the highest waves; null if the waves are partly unknown. */
  sea: TimelinePart | null;
}

/** The time axis: its ends in pixels, and the position of a time. Times outside the passage are moved to its ends. */
interface TimeScale {
  left: number;
  right: number;
  x: (timeMs: number) => number;
}

function timeScale({ departureMs, arrivalMs }: PassageTimeline, width: number): TimeScale {
  const left = TIMELINE_CHART_PAD_LEFT;
  const right = Math.max(100, width - TIMELINE_CHART_PAD_RIGHT);
  const fractionAt = (timeMs: number) => (timeMs - departureMs) / (arrivalMs - departureMs);
  return {
    left,
    right,
    x: (timeMs) => left + Math.min(1, Math.max(0, fractionAt(timeMs))) * (right - left),
  };
}

/** Computes the shapes of the diagram, in pixels. */
export function timelineChart(
  timeline: PassageTimeline,
  names: readonly string[],
  tides: readonly TideOnPassage[],
  width: number,
) {
  const scale = timeScale(timeline, width);
  const { left, right, x } = scale;
  return {
    ...scale,
    bars: comfortBars(timeline, scale),
    cells: weatherCells(timeline, scale),
    ticks: timeTicks(timeline, scale),
    tides: nearestTides(tides, timeline, scale).map((tide) => ({
      ...tide,
      x: Math.min(right - TIDE_PX / 2, Math.max(left + TIDE_PX / 2, x(tide.timeMs))),
    })),
    legs: timeline.legs.map(({ departureMs, arrivalMs }) => ({
      x: x(departureMs),
      width: x(arrivalMs) - x(departureMs),
    })),
    waypoints: waypointMarks(timeline, names, scale),
  };
}

/** Departure, and the arrival at each further waypoint. */
const waypointTimes = ({ departureMs, legs }: PassageTimeline) => [
  departureMs,
  ...legs.map((leg) => leg.arrivalMs),
];

/** One bar for each stretch with the same comfort mark. */
function comfortBars({ parts }: PassageTimeline, { x }: TimeScale) {
  const { top, bottom } = ROWS.comfort;
  const bars: { x: number; y: number; width: number; height: number; mark: ComfortMark }[] = [];
  for (const { fromMs, toMs, mark } of parts) {
    const last = bars.at(-1);
    const height = HEIGHTS[mark] * (bottom - top);
    if (last?.mark === mark) last.width = x(toMs) - last.x;
    else bars.push({ x: x(fromMs), y: bottom - height, width: x(toMs) - x(fromMs), height, mark });
  }
  return bars;
}

/** Columns of equal width with the worst weather of their time. */
function weatherCells({ parts, departureMs, arrivalMs }: PassageTimeline, { left, right, x }: TimeScale) {
  const count = Math.max(1, Math.min(parts.length, Math.floor((right - left) / CELL_PX)));
  const cellMs = (arrivalMs - departureMs) / count;
  return Array.from({ length: count }, (_, i): TimelineCell => {
    const fromMs = departureMs + i * cellMs;
    const toMs = fromMs + cellMs;
    const cellParts = parts.filter((part) => part.fromMs < toMs && part.toMs > fromMs);
    return {
      x: x((fromMs + toMs) / 2),
      wind: worstOf(cellParts, ({ weather }) => weather.wind?.value.speed),
      sea: worstOf(cellParts, ({ weather }) => weather.sea?.value.height),
    };
  });
}

/**
 * The ticks of the time axis. Those near its ends are left out, because the times of departure and arrival are written
 * there.
 */
function timeTicks({ departureMs, arrivalMs }: PassageTimeline, { left, right, x }: TimeScale) {
  const pxPerHour = ((right - left) * HOUR_MS) / (arrivalMs - departureMs);
  const stepMs = (TICK_STEPS_HOURS.find((hours) => hours * pxPerHour > CELL_PX) ?? 384) * HOUR_MS;
  const ticks: { x: number; timeMs: number; isDay: boolean }[] = [];
  for (let timeMs = Math.ceil(departureMs / stepMs) * stepMs; timeMs <= arrivalMs; timeMs += stepMs)
    if (x(timeMs) - left > CELL_PX && right - x(timeMs) > CELL_PX)
      ticks.push({ x: x(timeMs), timeMs, isDay: timeMs % DAY_MS === 0 });
  return ticks;
}

/**
 * The high and low waters whose labels have space. Neighbouring harbours have nearly the same tides. If two labels would
 * overlap, the tide is kept that is closer to the time when the boat is in its harbour.
 */
function nearestTides(
  tides: readonly TideOnPassage[],
  timeline: PassageTimeline,
  { x }: TimeScale,
): TideOnPassage[] {
  const waypointMs = waypointTimes(timeline);
  const distanceMs = ({ timeMs, waypointIndex }: TideOnPassage) =>
    Math.abs(timeMs - (waypointMs[waypointIndex] ?? 0));
  const placedTides: TideOnPassage[] = [];
  for (const tide of [...tides].sort((a, b) => distanceMs(a) - distanceMs(b))) {
    const isOnPassage = tide.timeMs >= timeline.departureMs && tide.timeMs <= timeline.arrivalMs;
    const hasRoom = placedTides.every(({ timeMs }) => Math.abs(x(timeMs) - x(tide.timeMs)) > TIDE_PX);
    if (isOnPassage && hasRoom) placedTides.push(tide);
  }
  return placedTides;
}

/** The waypoints for whose mark there is space, and whether there is space for the name, too. */
function waypointMarks(timeline: PassageTimeline, names: readonly string[], { x }: TimeScale) {
  const waypoints = waypointTimes(timeline).map((timeMs, i) => ({
    x: x(timeMs),
    text: shortened(names[i] ?? ''),
  }));
  const hasRoomForName = labelsWithRoom(waypoints);
  return waypoints.flatMap((waypoint, index) => {
    const hasName = hasRoomForName[index] === true;
    const hasRoomForMark = [waypoints[index - 1], waypoints[index + 1]].every(
      (neighbour) => !neighbour || Math.abs(neighbour.x - waypoint.x) >= MARKS_APART_PX,
    );
    return hasName || hasRoomForMark ? [{ ...waypoint, index, hasName }] : [];
  });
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
