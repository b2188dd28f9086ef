/*
 * Follows a person through a tide in a real narrows: the mean current from currentAtMark goes into
 * computeDriftDatum, and the distance from the mark is compared after 3 and after 12.4 hours.
 */
import { expect, test } from 'vitest';
import { haversineMeters } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { computeDriftDatum } from './drift';
import { currentAtMark } from './weatherAtMark';

test('after the tide has turned the person drifts back towards the mark, and the search area keeps growing', () => {
  /** The narrows of Brest. The program has its tidal streams built in. */
  const goulet = { lat: 48.361, lng: -4.52 };
  const fellAt = Date.parse('2026-12-23T12:00:00Z');
  const after = (hours: number) => {
    const current = currentAtMark(goulet, fellAt, fellAt + hours * HOUR_MS) ?? { upToKn: 3 };
    // Without wind the current alone moves the person, so a stream that has turned can bring him
    // back.
    const wind = { speedKn: 0, fromDeg: 0 };
    const drift = computeDriftDatum(goulet, hours * 3600, { category: 'piwUnknown', wind, current });
    const { datumLat, datumLng, semiMinorM } = drift;
    return { awayM: haversineMeters(goulet.lat, goulet.lng, datumLat, datumLng), semiMinorM };
  };
  const out = after(3);
  const back = after(12.4); // a whole tide
  expect(out.awayM).toBeGreaterThan(10_000);
  expect(back.awayM).toBeLessThan(4000);
  expect(back.semiMinorM).toBeGreaterThan(out.semiMinorM);
});
