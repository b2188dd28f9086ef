import { readFileSync } from 'node:fs';
import { expect, test, vi } from 'vitest';
import { polygonContains } from '../../../common/polygonContains';
import { formatUtcOffset } from '../../core/i18n/clock';
import {
  loadTimeZonePolygons,
  localTimeAtOffset,
  NAUTICAL_TIME_ZONES,
  timeZoneOffsetColor,
  timeZoneOffsetMinutes,
} from './timeZones';

test.each([
  [0, 'UTC', '#8b5cf6'],
  [5.5, 'UTC+5:30', '#fbbf24'],
  [-3.5, 'UTC-3:30', '#0ea5e9'],
  [12, 'UTC+12', '#ef4444'],
  [-12, 'UTC-12', '#ef4444'],
])('an offset of %d hours is labelled %s', (hours, text, colour) => {
  expect(formatUtcOffset(hours * 60)).toBe(text);
  expect(timeZoneOffsetColor(hours)).toBe(colour);
});

test('the nautical zones beside 180° are half as wide, and local times wrap around at midnight', () => {
  expect(NAUTICAL_TIME_ZONES[0]).toEqual({ offsetHours: -12, label: 'UTC-12', west: -180, east: -172.5 });
  const late = Date.parse('2026-06-12T23:40Z');
  expect([localTimeAtOffset(1, late), localTimeAtOffset(-12, late)]).toEqual(['00:40', '11:40']);
  expect(timeZoneOffsetMinutes('Nowhere/Land', late)).toBe(0);
});

test('the built-in boundaries contain the cities of their zones', async () => {
  const file = readFileSync('ui/page/public/timezones/timezones.json', 'utf8');
  vi.stubGlobal('fetch', async () => new Response(file));
  const areas = (await loadTimeZonePolygons()) ?? [];
  const zoneAt = (lat: number, lng: number) =>
    areas.find(({ rings }) => polygonContains(rings, [lng, lat]))?.tzid;
  expect(zoneAt(48.85, 2.35)).toBe('Europe/Paris');
  expect(zoneAt(-33.87, 151.2)).toBe('Australia/Sydney');
  expect(zoneAt(64.7, 177.5)).toBe('Asia/Anadyr');
  expect(zoneAt(45, -35)).toBeUndefined();
});
