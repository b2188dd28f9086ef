import { checksumOf } from '../../../common/checksumOf';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { type NamedPosition, pointNames } from './pointNames';

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };

/** Escapes a text for XML and drops control characters, which XML can't hold at all. */
export function escapeXml(text: string): string {
  const allowed = text.replace(/[^\t\n\r\u{20}-\u{D7FF}\u{E000}-\u{FFFD}\u{10000}-\u{10FFFF}]/gu, '');
  return allowed.replace(/[&<>"]/g, (sign) => ENTITIES[sign] ?? sign);
}

/** "Biscay by the west" becomes "biscay-by-the-west.gpx". */
export function routeFileName(name: string, extension: string): string {
  return `${name.replace(/\s+/g, '-').toLowerCase()}.${extension}`;
}

/** A GPX 1.1 file with one route. That of a computed passage is also in it as this program has it (`sharedPassage`). */
export function gpxRouteFile(
  name: string,
  waypoints: readonly NamedPosition[],
  time: Date,
  passage?: string,
): string {
  const title = escapeXml(name);
  const names = pointNames(waypoints);
  const checksum = gpxChecksum(
    name,
    waypoints.map((waypoint, i) => ({ ...waypoint, name: names[i] as string })),
  );
  const points = waypoints.flatMap((waypoint, i) => [
    `    <rtept ${gpxPosition(waypoint)}>`,
    `      <name>${escapeXml(names[i] as string)}</name>`,
    ...(waypoint.note ? [`      <desc>${escapeXml(waypoint.note)}</desc>`] : []),
    '    </rtept>',
  ]);
  return [
    '<?xml version="1.0" encoding="UTF-8"?>',
    '<gpx version="1.1" creator="Brivanta" xmlns="http://www.topografix.com/GPX/1/1">',
    '  <metadata>',
    `    <name>${title}</name>`,
    `    <time>${time.toISOString()}</time>`,
    '  </metadata>',
    '  <rte>',
    `    <name>${title}</name>`,
    ...(passage
      ? [
          '    <extensions>',
          `      <brivanta:passage xmlns:brivanta="urn:brivanta" of="${checksum}">${escapeXml(passage)}</brivanta:passage>`,
          '    </extensions>',
        ]
      : []),
    ...points,
    '  </rte>',
    '</gpx>',
  ].join('\n');
}

/**
 * A longitude with six decimals, for a route file. Rounded before it is folded to the range from -180 to 180, since GPX allows
 * -180 but not 180.
 */
export const fileLongitude = (lng: number) => foldLongitude(Number(lng.toFixed(6))).toFixed(6);

export const gpxPosition = ({ lat, lng }: LatLng) => `lat="${lat.toFixed(6)}" lon="${fileLongitude(lng)}"`;

/** Shows whether another program has changed a route in its file: its name, or the place, name or note of a point. */
export const gpxChecksum = (name: string, points: readonly NamedPosition[]) =>
  checksumOf(
    [name, ...points.flatMap((point) => [gpxPosition(point), point.name ?? '', point.note ?? ''])]
      .map((text) => escapeXml(text).replace(/\s+/g, ' ').trim())
      .join('\n'),
  );
