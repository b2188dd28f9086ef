import { KNOTS_PER_MPS } from '../../../common/units';
import { saveFile } from '../../core/kit/saveFile';
import type { LogEntry } from './logbook';

const COLUMNS =
  'timestamp,lat,lng,heading,speed_kts,wind_speed_kts,wind_dir,pressure_hpa,depth_m,source,note';

/** The columns have no place for where a wind or a pressure comes from. */
const remarks = ({ note, windFrom, pressureFrom }: LogEntry) =>
  [note, windFrom && `wind: ${windFrom}`, pressureFrom && `pressure: ${pressureFrom}`]
    .filter(Boolean)
    .join('; ')
    .replaceAll('"', '""');

const figure = (value: number | null | undefined, decimals: number) => value?.toFixed(decimals) ?? '';

export function logbookCsv(entries: readonly LogEntry[]): string {
  const lines = entries.map((entry) =>
    [
      entry.timestamp,
      ...[entry.lat, entry.lng].map((degrees) => degrees.toFixed(6)),
      figure(entry.heading, 0),
      figure(entry.speedKts, 1),
      ...[entry.windSpeed, entry.windDir, entry.pressure].map((value) => figure(value, 0)),
      figure(entry.depth, 1),
      entry.source ?? 'gps',
      `"${remarks(entry)}"`,
    ].join(),
  );
  return [COLUMNS, ...lines].join('\n');
}

/**
 * The crossing in which each entry lies. A ship that the camera saw names none: it lies in one when those before and after
 * it do.
 */
function crossingsOf(entries: readonly LogEntry[]): (string | undefined)[] {
  const next = entries.map(({ sessionId }) => sessionId);
  for (let i = next.length - 2; i >= 0; i--) next[i] ??= next[i + 1];
  let last: string | undefined;
  return entries.map(({ sessionId }, i) => {
    last = sessionId ?? last;
    return last === next[i] ? last : undefined;
  });
}

/** A segment for each crossing: between two of them the boat didn't sail in a straight line. */
export function logbookGpx(entries: readonly LogEntry[]): string {
  const crossings = crossingsOf(entries);
  const points = ({ lat, lng, timestamp, speedKts }: LogEntry, i: number) => {
    const isNext = i > 0 && crossings[i] !== crossings[i - 1];
    return [
      ...(isNext ? ['    </trkseg>', '    <trkseg>'] : []),
      `      <trkpt lat="${lat.toFixed(6)}" lon="${lng.toFixed(6)}">`,
      `        <time>${timestamp}</time>`,
      ...(speedKts ? [`        <speed>${(speedKts / KNOTS_PER_MPS).toFixed(2)}</speed>`] : []),
      '      </trkpt>',
    ];
  };
  return [
    '<?xml version="1.0" encoding="UTF-8"?>',
    '<gpx version="1.1" creator="Brivanta" xmlns="http://www.topografix.com/GPX/1/1">',
    '  <trk>',
    '    <name>Brivanta Logbook</name>',
    '    <trkseg>',
    ...entries.flatMap(points),
    '    </trkseg>',
    '  </trk>',
    '</gpx>',
  ].join('\n');
}

const fileName = (kind: string) => `logbook-${new Date().toISOString().slice(0, 10)}.${kind}`;

export const exportLogbookCsv = (entries: readonly LogEntry[]) =>
  saveFile(fileName('csv'), 'text/csv', logbookCsv(entries));

export const exportLogbookGpx = (entries: readonly LogEntry[]) =>
  saveFile(fileName('gpx'), 'application/gpx+xml', logbookGpx(entries));
