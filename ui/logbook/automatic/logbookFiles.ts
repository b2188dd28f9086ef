import { KNOTS_PER_MPS } from '../../../common/units';
import { saveFile } from '../../core/kit/saveFile';
import type { LogEntry } from './logbook';

const COLUMNS =
  'timestamp,lat,lng,heading,speed_kts,wind_speed_kts,wind_dir,pressure_hpa,depth_m,source,note';

/** Returns the note, followed by the sources of wind and pressure, which have no column. */
const remarks = ({ note, windFrom, pressureFrom }: LogEntry) =>
  [note, windFrom && `wind: ${windFrom}`, pressureFrom && `pressure: ${pressureFrom}`]
    .filter(Boolean)
    .join('; ')
    .replaceAll('"', '""');

const numberText = (value: number | null | undefined, decimals: number) => value?.toFixed(decimals) ?? '';

export function logbookCsv(entries: readonly LogEntry[]): string {
  const lines = entries.map((entry) =>
    [
      entry.timestamp,
      ...[entry.lat, entry.lng].map((degrees) => degrees.toFixed(6)),
      numberText(entry.heading, 0),
      numberText(entry.speedKts, 1),
      ...[entry.windSpeed, entry.windDir, entry.pressure].map((value) => numberText(value, 0)),
      numberText(entry.depth, 1),
      entry.source ?? 'gps',
      `"${remarks(entry)}"`,
    ].join(),
  );
  return [COLUMNS, ...lines].join('\n');
}

/**
 * Returns the id of each entry's crossing. The entry for a ship that the camera has detected is stored without one: it belongs to
 * a crossing if it lies between two entries of that crossing.
 */
function sessionIdsOf(entries: readonly LogEntry[]): (string | undefined)[] {
  const nextIds = entries.map(({ sessionId }) => sessionId);
  for (let i = nextIds.length - 2; i >= 0; i--) nextIds[i] ??= nextIds[i + 1];
  let lastId: string | undefined;
  return entries.map(({ sessionId }, i) => {
    lastId = sessionId ?? lastId;
    return lastId === nextIds[i] ? lastId : undefined;
  });
}

/**
 * Returns the track as GPX, with a segment for each crossing. So no line joins the end of one to the start of the next.
 */
export function logbookGpx(entries: readonly LogEntry[]): string {
  const sessionIds = sessionIdsOf(entries);
  const points = ({ lat, lng, timestamp, speedKts, source }: LogEntry, i: number) => {
    const isNewCrossing = i > 0 && sessionIds[i] !== sessionIds[i - 1];
    return [
      ...(isNewCrossing ? ['    </trkseg>', '    <trkseg>'] : []),
      `      <trkpt lat="${lat.toFixed(6)}" lon="${lng.toFixed(6)}">`,
      `        <time>${timestamp}</time>`,
      ...(source === 'reckoning' ? ['        <fix>none</fix>'] : []),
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
