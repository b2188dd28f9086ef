import { RAD } from '../../../common/angles';
import { foldLongitude, haversineNm } from '../../../common/sphere';
import { localTime } from '../../core/i18n/clock';
import { formatNumber } from '../../core/i18n/format';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { writeOnChart } from '../../core/map/canvas/chartText';
import type { ChartLine } from '../../core/map/canvas/paintLines';
import { drawArrow } from '../../core/map/canvas/shapes';
import type { LogEntry } from '../automatic/logbook';
import { sourceSuffix } from '../automatic/sourceSuffix';
import type { ReplayColorMode } from './useCrossingReplay';

/** Colour of entries that lack the value. */
const MISSING_COLOUR = '#94a3b8';
export const GOLD = '#eab308';
/** Colour of the planned route. */
export const PLANNED = '#94a3b8';

/** Colours with their lowest value, highest first. */
type Scale = readonly (readonly [from: number, colour: string])[];

const SCALES: Record<ReplayColorMode, Scale> = {
  wind: [
    [40, '#f87171'],
    [30, '#fb923c'],
    [20, '#facc15'],
    [10, '#34d399'],
    [Number.NEGATIVE_INFINITY, '#60a5fa'],
  ],
  speed: [
    [8, '#22d3ee'],
    [5, '#34d399'],
    [3, '#facc15'],
    [Number.NEGATIVE_INFINITY, '#f87171'],
  ],
  pressure: [
    [1020, '#facc15'],
    [1010, '#34d399'],
    [1000, '#60a5fa'],
    [Number.NEGATIVE_INFINITY, '#c084fc'],
  ],
};

/** Returns the colour of an entry by its wind, speed or pressure. */
export function replayPointColor({ windSpeed, speedKts, pressure }: LogEntry, mode: ReplayColorMode): string {
  const value = { wind: windSpeed, speed: speedKts, pressure }[mode];
  return SCALES[mode].find(([from]) => value !== null && value >= from)?.[1] ?? MISSING_COLOUR;
}

/** Maximum number of legs in one line. Lines outside the chart's window are skipped as a whole, so short ones draw faster. */
const MAX_LEGS = 100;

/** Returns the track between two entries as lines of one colour each. The played part is stronger. */
export function trackLines(
  entries: readonly LogEntry[],
  from: number,
  to: number,
  mode: ReplayColorMode,
  isPlayed: boolean,
): ChartLine[] {
  const look = isPlayed ? { width: 3, opacity: 0.85, isCased: true } : { width: 3, opacity: 0.25 };
  const lines: (ChartLine & { path: LogEntry[] })[] = [];
  for (let i = from; i < to; i++) {
    const entry = entries[i];
    const next = entries[i + 1];
    if (!entry || !next) break;
    const colour = replayPointColor(entry, mode);
    const line = lines.at(-1);
    if (line?.colour === colour && line.path.length <= MAX_LEGS) line.path.push(next);
    else lines.push({ path: [entry, next], colour, ...look });
  }
  return lines;
}

const TRAIL_LEGS = 15;

/** Returns the trail behind the boat: its last legs, narrower and more opaque towards the boat. */
export function trailLines(entries: readonly LogEntry[], index: number): ChartLine[] {
  if (index < 2) return [];
  const count = Math.min(TRAIL_LEGS, index);
  return Array.from({ length: count }, (_, k) => {
    const t = k / count;
    const path = entries.slice(index - count + k, index - count + k + 2);
    return { path, colour: GOLD, width: 6 - 4 * t, opacity: 0.15 + 0.2 * t };
  });
}

const EQUATOR_NM = 21_600;

/** Returns every `interval`-th entry, without those nearer than `minDistancePx` to the previous one on the chart. */
export function thinOut(
  entries: readonly LogEntry[],
  interval: number,
  minDistancePx: number,
  zoom: number,
): LogEntry[] {
  const nmPerPx = EQUATOR_NM / (256 * 2 ** zoom);
  let lastKept: LogEntry | undefined;
  return entries.filter((entry, i) => {
    if (i % interval !== 0) return false;
    const minDistanceNm = minDistancePx * nmPerPx * Math.cos(entry.lat * RAD);
    if (lastKept && haversineNm(lastKept.lat, lastKept.lng, entry.lat, entry.lng) < minDistanceNm)
      return false;
    lastKept = entry;
    return true;
  });
}

/** Draws an arrow in the direction in which the wind blows, with its speed. */
export function drawWind(context: CanvasRenderingContext2D, { windDir, windSpeed }: LogEntry) {
  if (windDir === null || windSpeed === null) return;
  context.save();
  drawArrow(context, { towards: windDir + 180, lengthPx: 26, colour: '#60a5fa' });
  context.restore();
  writeOnChart(context, windSpeed.toFixed(0), 12, 16);
}

const FIELD_STEP_DEG = 0.08;

/** Returns eight copies of an entry in a square around it, which show its wind as a field. */
export function windFieldAround(entry: LogEntry): LogEntry[] {
  if (entry.windDir === null || entry.windSpeed === null) return [];
  const lngStepDeg = FIELD_STEP_DEG / Math.max(0.01, Math.cos(entry.lat * RAD));
  const steps = [-1, 0, 1];
  return steps.flatMap((row) =>
    steps.flatMap((column) =>
      row === 0 && column === 0
        ? []
        : {
            ...entry,
            lat: entry.lat + row * FIELD_STEP_DEG,
            lng: foldLongitude(entry.lng + column * lngStepDeg),
          },
    ),
  );
}

/** Returns an entry's values as HTML. */
export function replayPointTooltipHtml(entry: LogEntry) {
  const { timestamp, speedKts, windSpeed, windDir, windFrom, pressure, pressureFrom } = entry;
  const t = textsIn(contentLanguage());
  const timeText = localTime(Date.parse(timestamp), {
    day: 'numeric',
    month: 'short',
    hour: '2-digit',
    minute: '2-digit',
  });
  return [
    `<b>${timeText}</b>`,
    speedKts !== null && `SOG: ${formatNumber(speedKts, 1)} kts`,
    windSpeed !== null && `Wind: ${windSpeed.toFixed(0)} kts${sourceSuffix(windFrom, t)}`,
    windDir !== null && `Dir: ${windDir.toFixed(0)}°`,
    pressure !== null && `Pres: ${pressure.toFixed(0)} hPa${sourceSuffix(pressureFrom, t)}`,
  ]
    .filter(Boolean)
    .join('<br>');
}
