import { readFileSync } from 'node:fs';
import { beforeAll, expect, test, vi } from 'vitest';
import { utcOffsetHours } from '../../../common/utcOffset';
import { formatUtcOffsetHours, timeZoneAt } from './timeZoneAt';
import { loadTimeZonePolygons, type TimeZoneArea } from './timeZones';

let areas: readonly TimeZoneArea[];
beforeAll(async () => {
  const file = readFileSync('ui/page/public/timezones/timezones.json', 'utf8');
  vi.stubGlobal('fetch', async () => new Response(file));
  areas = (await loadTimeZonePolygons()) ?? [];
});

test.each([
  { place: 'Brest in summer', at: [48.39, -4.49], day: '2025-07-01', offset: '+02:00' },
  { place: 'Brest in winter', at: [48.39, -4.49], day: '2025-12-01', offset: '+01:00' },
  { place: "St. John's", at: [47.56, -52.7], day: '2025-12-01', offset: '-03:30' },
  { place: 'the Chatham Islands', at: [-43.95, 183.45], day: '2025-07-01', offset: '+12:45' },
  { place: 'Pago Pago', at: [-14.28, -170.69], day: '2025-07-01', offset: '-11:00' },
  { place: 'Grand Turk', at: [21.46, -71.15], day: '2025-12-01', offset: '-05:00' },
  { place: 'Sarandë', at: [39.87, 20], day: '2025-07-01', offset: '+02:00' },
  { place: 'Ayvalık', at: [39.31, 26.69], day: '2025-12-01', offset: '+03:00' },
  // At sea the offset follows from the longitude: an hour for each 15°.
  { place: 'the Atlantic', at: [45, -30], day: '2025-07-01', offset: '-02:00' },
  { place: 'the Bay of Biscay', at: [46.5, -5], day: '2025-07-01', offset: '+00:00' },
  { place: 'the sea south of Ireland', at: [49.3, -8.2], day: '2025-07-01', offset: '-01:00' },
  { place: 'the sea east of Tonga', at: [-20.6, -172.4], day: '2025-07-01', offset: '-11:00' },
])('the UTC offset at $place on $day is $offset', ({ at: [lat = 0, lng = 0], day, offset }) => {
  expect(formatUtcOffsetHours(utcOffsetHours(timeZoneAt(areas, lat, lng), new Date(day)))).toBe(offset);
});
