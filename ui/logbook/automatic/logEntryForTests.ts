import type { LogEntry } from './logbook';

/** Returns a log entry in which nothing but time and position is known, with some values changed. */
export const logEntry = (changes: Partial<LogEntry> = {}): LogEntry => ({
  id: '',
  timestamp: '2026-06-12T10:00:00.000Z',
  lat: 48.5,
  lng: -5,
  heading: null,
  speedKts: null,
  windSpeed: null,
  windDir: null,
  pressure: null,
  note: '',
  ...changes,
});
