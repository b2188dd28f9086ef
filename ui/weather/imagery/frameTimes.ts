import { SaxesParser } from 'saxes';
import * as v from 'valibot';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';

/** ISO 8601 durations of days and less: "P1D", "PT10M", "PT1H30M". */
const PERIOD = /^P(?:(\d+)D)?(?:T(?:(\d+)H)?(?:(\d+)M)?(?:(\d+)(?:\.\d+)?S)?)?$/i;
const UNITS_MS = [DAY_MS, HOUR_MS, HOUR_MS / 60, 1000];

function periodMs(text: string): number {
  const parts = PERIOD.exec(text)?.slice(1) ?? [];
  return parts.reduce((sum, part, i) => sum + Number(part ?? 0) * (UNITS_MS[i] as number), 0);
}

/** The last times of an ISO interval with a period, at most `maxCount`. */
function expandIsoInterval([start = '', end = '', period = '']: string[], maxCount: number): number[] {
  const from = Date.parse(start);
  const to = Date.parse(end);
  const step = periodMs(period);
  if (!(to >= from) || step === 0) return [];
  const last = Math.floor((to - from) / step);
  const first = Math.max(0, last + 1 - maxCount);
  return Array.from({ length: last + 1 - first }, (_, i) => from + (first + i) * step);
}

/** Parses the time dimension of a web map service: single times and intervals. Returns the last ones, oldest first. */
export function lastTimes(dimension: string, maxCount: number): number[] {
  const times = dimension.split(',').flatMap((entry) => {
    const parts = entry.trim().split('/');
    return parts.length > 1 ? expandIsoInterval(parts, maxCount) : Date.parse(entry.trim());
  });
  const validTimes = times.filter((time) => !Number.isNaN(time)).sort((a, b) => a - b);
  return [...new Set(validTimes)].slice(-maxCount);
}

/** A service's capabilities document can have megabytes. It is parsed in pieces, until the layer is found. */
const PIECE_LENGTH = 65_536;

/** The time dimension of a layer in a web map service's capabilities; null if it has none. */
export function timeDimension(capabilities: string, layerName: string): string | null {
  const parser = new SaxesParser();
  const path: string[] = [];
  /** Nesting depth of the layer's elements, once it is found. */
  let depth = 0;
  let text = '';
  let dimension: string | null = null;
  let isOver = false;
  let isTime = false;
  parser.on('error', () => {
    isOver = true;
  });
  parser.on('opentag', ({ name, attributes }) => {
    path.push(name);
    text = '';
    isTime = depth > 0 && name === 'Dimension' && attributes.name === 'time';
  });
  parser.on('text', (piece) => {
    text += piece;
  });
  parser.on('closetag', ({ name }) => {
    path.pop();
    if (isTime && dimension === null) dimension = text.trim();
    isTime = false;
    if (depth === 0 && name === 'Name' && path.at(-1) === 'Layer' && text.trim() === layerName)
      depth = path.length;
    isOver ||= dimension !== null || path.length < depth;
  });
  for (let offset = 0; offset < capabilities.length && !isOver; offset += PIECE_LENGTH)
    parser.write(capabilities.slice(offset, offset + PIECE_LENGTH));
  return dimension;
}

/** The radar service's list of frames: their paths by time, oldest first. */
export const RadarIndex = v.pipe(
  v.object({
    host: v.pipe(v.string(), v.regex(/^https?:\/\//)),
    radar: v.object({
      past: v.array(v.object({ time: v.number(), path: v.pipe(v.string(), v.startsWith('/')) })),
    }),
  }),
  v.transform(({ host, radar: { past } }) =>
    past.length === 0
      ? null
      : { host, paths: new Map(past.map(({ time, path }) => [time * 1000, path] as const)) },
  ),
);
export type RadarIndex = NonNullable<v.InferOutput<typeof RadarIndex>>;
