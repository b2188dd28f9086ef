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
import { logbook as texts } from '../texts';
import type { ReplayColorMode } from './useCrossingReplay';

const MISSING = '#94a3b8';
export const GOLD = '#eab308';
export const PLANNED = '#94a3b8';

/** Where each colour begins, from above. */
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

export function replayPointColor({ windSpeed, speedKts, pressure }: LogEntry, mode: ReplayColorMode): string {
  const value = { wind: windSpeed, speed: speedKts, pressure }[mode];
  return SCALES[mode].find(([from]) => value !== null && value >= from)?.[1] ?? MISSING;
}

/** Legs on one line: what lies outside the chart's window is left out by the line. */
const MOST_LEGS = 100;

/** The track from one entry to another, a line for each stretch of one colour; what is played stands out. */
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
    const [entry, next] = [entries[i], entries[i + 1]];
    if (!entry || !next) break;
    const colour = replayPointColor(entry, mode);
    const line = lines.at(-1);
    if (line?.colour === colour && line.path.length <= MOST_LEGS) line.path.push(next);
    else lines.push({ path: [entry, next], colour, ...look });
  }
  return lines;
}

const TRAIL_LEGS = 15;

/** The last legs before the boat, narrower and clearer towards it. */
export function trailLines(entries: readonly LogEntry[], index: number): ChartLine[] {
  if (index < 2) return [];
  const count = Math.min(TRAIL_LEGS, index);
  return Array.from({ length: count }, (_, k) => {
    const t = k / count;
    const path = entries.slice(index - count + k, index - count + k + 2);
    return { path, colour: GOLD, width: 6 - 4 * t, opacity: 0.15 + 0.2 * t };
  });
}

const EARTH_NM = 21_600;

/** Every so many entries, of which none stands nearer to the one before than that on the chart. */
export function spaced(entries: readonly LogEntry[], every: number, px: number, zoom: number): LogEntry[] {
  const nmPerPx = EARTH_NM / (256 * 2 ** zoom);
  let last: LogEntry | undefined;
  return entries.filter((entry, i) => {
    if (i % every !== 0) return false;
    const least = px * nmPerPx * Math.cos(entry.lat * RAD);
    if (last && haversineNm(last.lat, last.lng, entry.lat, entry.lng) < least) return false;
    last = entry;
    return true;
  });
}

/** An arrow that flies with the wind, with its knots beside it. */
export function drawWind(context: CanvasRenderingContext2D, { windDir, windSpeed }: LogEntry) {
  if (windDir === null || windSpeed === null) return;
  context.save();
  drawArrow(context, { towards: windDir + 180, lengthPx: 26, colour: '#60a5fa' });
  context.restore();
  writeOnChart(context, windSpeed.toFixed(0), 12, 16);
}

/** The recorded wind around the boat; nothing is known of another one nearby. */
const FIELD_STEP_DEG = 0.08;

export function fieldAround(entry: LogEntry): LogEntry[] {
  if (entry.windDir === null || entry.windSpeed === null) return [];
  const across = FIELD_STEP_DEG / Math.max(0.01, Math.cos(entry.lat * RAD));
  const steps = [-1, 0, 1];
  return steps.flatMap((row) =>
    steps.flatMap((column) =>
      row === 0 && column === 0
        ? []
        : {
            ...entry,
            lat: entry.lat + row * FIELD_STEP_DEG,
            lng: foldLongitude(entry.lng + column * across),
          },
    ),
  );
}

export function replayPointTooltipHtml(entry: LogEntry) {
  const { timestamp, speedKts, windSpeed, windDir, windFrom, pressure, pressureFrom } = entry;
  const t = textsIn(contentLanguage());
  const origin = (from: typeof windFrom) => (from ? ` (${t(texts[from])})` : '');
  const at = localTime(Date.parse(timestamp), {
    day: 'numeric',
    month: 'short',
    hour: '2-digit',
    minute: '2-digit',
  });
  return [
    `<b>${at}</b>`,
    speedKts !== null && `SOG: ${formatNumber(speedKts, 1)} kts`,
    windSpeed !== null && `Wind: ${windSpeed.toFixed(0)} kts${origin(windFrom)}`,
    windDir !== null && `Dir: ${windDir.toFixed(0)}°`,
    pressure !== null && `Pres: ${pressure.toFixed(0)} hPa${origin(pressureFrom)}`,
  ]
    .filter(Boolean)
    .join('<br>');
}
