/*
 * Checks the text of the GPX and CSV exports, without writing files.
 */
import { expect, test } from 'vitest';
import type { LogEntry } from './logbook';
import { logbookCsv, logbookGpx } from './logbookFiles';
import { logEntry } from './logEntryForTests';

const entry = (sessionId: string, changes: Partial<LogEntry> = {}) =>
  logEntry({ heading: 271.6, speedKts: 10, pressure: 1013.2, sessionId, ...changes });

test('each crossing is a separate track segment, and speeds are in metres per second', () => {
  // Like the entries of `logDarkVessel`, it has no crossing and no speed.
  const detectedShip = entry('a', { sessionId: undefined, source: 'ship-detection', speedKts: null });
  const last = entry('b', { speedKts: null });
  // The second ship was detected between the crossings "a" and "b", and gets a segment too.
  const gpx = logbookGpx([entry('a'), detectedShip, entry('a', { speedKts: 0 }), detectedShip, last]);
  const segments = gpx.split('<trkseg>').slice(1);
  // Splitting gives one piece more than there are points. The first segment has three, because a
  // ship detected within crossing "a" doesn't break it.
  expect(segments.map((segment) => segment.split('<trkpt ').length - 1)).toEqual([3, 1, 1]);
  expect(gpx.match(/<speed>.*/g)).toEqual(['<speed>5.14</speed>']); // a speed of 0 is left out
  expect(gpx).toContain('<trkpt lat="48.500000" lon="-5.000000">');
});

test('in the CSV file unknown values are empty and quotes are doubled', () => {
  const [, line] = logbookCsv([entry('a', { note: 'the "Étoile"', depth: 12 })]).split('\n');
  // The heading 271.6 is rounded to 272, the two wind columns are empty, and a missing source is
  // written as gps.
  expect(line).toBe('2026-06-12T10:00:00.000Z,48.500000,-5.000000,272,10.0,,,1013,12.0,gps,"the ""Étoile"""');
  const [, forecast] = logbookCsv([entry('a', { windSpeed: 40, windFrom: 'forecast' })]).split('\n');
  // The note marks the wind as forecast, as the column alone doesn't tell.
  expect(forecast).toMatch(/,40,,1013,,gps,"wind: forecast"$/);
});
