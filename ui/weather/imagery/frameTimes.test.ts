/*
 * Checks how the times of a web map service are read: first the expansion of lists and intervals
 * into single times, then the search for a layer's time dimension in whole capabilities documents.
 */
import { expect, test } from 'vitest';
import { eumetview, nowcoast } from '../../../tools/standins/services/imagery';
import { lastTimes, timeDimension } from './frameTimes';

// In the second case 65 minutes hold 6 whole steps of 10, so the last time is 01:00 and not the
// end, 01:05. The interval from 06:00 to 06:00 still gives one time, its start.
test.each([
  { why: 'a list', text: '2026-12-20T00:00:00Z, 2026-12-20T01:00:00Z', times: ['20T00:00', '20T01:00'] },
  {
    why: 'an interval that ends between two steps',
    text: '2026-12-20T00:00:00Z/2026-12-20T01:05:00Z/PT10M',
    times: ['20T00:40', '20T00:50', '20T01:00'],
  },
  {
    why: 'an interval in steps of a day',
    text: '2026-12-18T12:00:00.000Z/2026-12-20T12:00:00.000Z/P1D',
    times: ['18T12:00', '19T12:00', '20T12:00'],
  },
  {
    why: 'intervals with a gap between them',
    text: '2026-12-20T00:00Z/2026-12-20T00:30Z/PT30M,2026-12-20T06:00Z/2026-12-20T06:00Z/PT1H30M',
    times: ['20T00:00', '20T00:30', '20T06:00'],
  },
  { why: 'an interval with a step of 0', text: '2026-12-20T00:00Z/2026-12-20T01:00Z/PT0M', times: [] },
  { why: 'an empty text', text: '', times: [] },
])('reads the last times, at most three, from $why', ({ text, times }) => {
  // Characters 8 to 15 of the ISO text are the day, hour and minute: "2026-12-20T00:40:00.000Z"
  // becomes "20T00:40".
  const lastThree = lastTimes(text, 3).map((time) => new Date(time).toISOString().slice(8, 16));
  expect(lastThree).toEqual(times);
});

const capabilitiesRequest = {
  path: '',
  query: new URLSearchParams('request=GetCapabilities'),
  body: '',
  gaps: 0,
  address: '',
};

test("finds a layer's own times, and none for an unknown layer", () => {
  const [noaa, europe] = [nowcoast, eumetview].map((service) =>
    String(service.answer(capabilitiesRequest).body),
  );
  expect(timeDimension(noaa ?? '', 'global_sea_surface_temperature')).toMatch(/^\S+\/P1D$/);
  expect(timeDimension(europe ?? '', 'msg_fes:rgb_airmass')).toMatch(/^\S+\/PT15M$/);
  expect(timeDimension(noaa ?? '', 'raster')).toBeNull(); // a style's name
  // The mismatched closing tag makes the parser report an error, which ends the search without a
  // result.
  expect(timeDimension('<html><p>Busy</html>', 'raster')).toBeNull();
});
