import { KNOTS_PER_MPS } from '../../../common/units';
import { saveFile } from '../../core/kit/saveFile';
import type { LogEntry } from './logbook';

const COLUMNS =
  'timestamp,lat,lng,heading,speed_kts,wind_speed_kts,wind_dir,pressure_hpa,depth_m,source,note';

/** The columns have no place for where a wind comes from. */
const remarks = ({ note, windFrom }: LogEntry) =>
  [note, windFrom && `wind: ${windFrom}`].filter(Boolean).join('; ').replaceAll('"', '""');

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

/** A segment for each crossing: between two of them the boat didn't sail in a straight line. */
export function logbookGpx(entries: readonly LogEntry[]): string {
  let crossing = entries[0]?.sessionId;
  const points = ({ lat, lng, timestamp, speedKts, sessionId = crossing }: LogEntry) => {
    const isNext = crossing !== undefined && sessionId !== crossing;
    crossing = sessionId;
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
