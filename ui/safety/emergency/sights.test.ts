/*
 * Checks the sun sights, the compass check and the magnetic field against known values or against
 * a second way of computing them. Noon sights and the equation of time are compared with almanac
 * figures, while the day length goes the other way round: `riseAndSet` finds the times for a known
 * latitude, and `latitudeFromDayLength` must lead back to it. Times are epoch milliseconds in UTC
 * throughout.
 */
import { expect, test } from 'vitest';
import { computeMagneticField } from '../../geo/magneticField';
import { computeSunTimes } from '../../geo/time/sun';
import {
  lastTimeAt,
  latitudeFromDayLength,
  latitudeFromNoonAltitude,
  latitudePerMinute,
  longitudeFromNoonTime,
} from './sights';
import { compassCheck, computeSunData, geographicRangeNm, localNoon, offTrackDistanceNm } from './sunData';

/**
 * Without the "Z" a date with a time would be read in the computer's own time zone.
 */
const utcMs = (text: string) => Date.parse(`${text}Z`);

// Declinations from the Nautical Almanac: 23°26.1′N, 10°47′S, 6°16′N, 23°25′S.
test.each([
  { noon: '2026-06-21T12:00', altitude: 68.4, isSouth: true, lat: 45.0 },
  { noon: '2026-02-20T12:14', altitude: 44.2, isSouth: true, lat: 35.0 },
  { noon: '2026-04-05T18:00', altitude: 61.1, isSouth: false, lat: -22.6 },
  { noon: '2026-12-24T12:00', altitude: 80.0, isSouth: false, lat: -33.4 },
])('a noon altitude of $altitude° at $noon gives the latitude $lat°', ({ noon, altitude, isSouth, lat }) => {
  // For the first row, 90 − 68.4 = 21.6° from the zenith plus 23.4° of declination gives 45.0°.
  // The 99 stands in for null and is too far from any expected latitude to pass.
  expect(Math.abs((latitudeFromNoonAltitude(altitude, utcMs(noon), isSouth) ?? 99) - lat)).toBeLessThan(0.1);
});

test('an impossible noon altitude gives no latitude', () => {
  // 85° from the zenith plus 23.4° of declination would be latitude 108.4°, beyond the pole.
  expect(latitudeFromNoonAltitude(5, utcMs('2026-06-21T12:00'), true)).toBeNull();
});

test('the length of the day in whole minutes gives the latitude, to within the error of a minute', () => {
  // Four of the days lie 11 to 13 days from an equinox, where the day length changes least with
  // latitude and rounding hurts most.
  for (const day of ['2026-04-02', '2026-06-21', '2026-09-11', '2026-10-04', '2026-12-24', '2027-03-09']) {
    const noon = utcMs(`${day}T12:00`);
    // Stops at 60° because `riseAndSet` needs a sun that rises and sets on all these days.
    for (let lat = -60; lat <= 60; lat += 10) {
      const [rise = 0, set = 0] = riseAndSet(lat, noon);
      const hours = Math.round((set - rise) / 60_000) / 60; // whole minutes, as in an almanac
      const latitude = latitudeFromDayLength(hours, noon) ?? 99;
      // Rounding shifts the length by up to half a minute, so the error of a full minute is a
      // sufficient limit.
      expect(Math.abs(latitude - lat), `${lat}° on ${day}`).toBeLessThanOrEqual(
        latitudePerMinute(hours, noon),
      );
    }
  }
  expect(latitudeFromDayLength(12.1, utcMs('2026-09-20T12:00'))).toBeNull(); // near the equinox it is the same everywhere
});

/** Times of sunrise and sunset, by bisection of the sun's altitude. */
function riseAndSet(lat: number, noon: number): number[] {
  // Side −1 searches the twelve hours before noon for sunrise, side 1 those after it for sunset.
  // `up` stays at a time with the sun above the horizon and `down` at one with it below, so the
  // crossing remains between them.
  return [-1, 1].map((side) => {
    let up = noon;
    let down = noon + side * 12 * 3_600_000;
    // Twelve hours shrink to less than a second in 16 halvings.
    while (Math.abs(up - down) > 1000) {
      const half = (up + down) / 2;
      // At -0.833° the sun's upper edge is on the horizon.
      if (computeSunData(lat, 0, half).sunAltitude > -0.833) up = half;
      else down = half;
    }
    return up;
  });
}

test.each([
  // Equation of time from an almanac: +16.4 min on 3 November, −14.2 min on 11 February.
  { noon: '2026-11-03T12:00', lng: -4.1 },
  { noon: '2026-02-11T12:00', lng: 3.6 },
  { noon: '2026-11-03T23:58', lng: 176.4 },
])('a sun that is highest at $noon UTC gives the longitude $lng°', ({ noon, lng }) => {
  // On 3 November, (12 − 16.4 / 60 − 12) × 15 = −4.1°. The last row comes to −183.6° and must be
  // folded to 176.4°.
  expect(Math.abs(longitudeFromNoonTime(utcMs(noon)) - lng)).toBeLessThan(0.06);
});

test('local noon is the last one, or the next if it is less than two hours away', () => {
  const noon = localNoon(-150, utcMs('2026-06-21T23:00'));
  // Longitude −150° puts noon ten hours after 12:00 UTC, and the equation of time adds about two
  // minutes.
  expect(Math.abs(noon - utcMs('2026-06-21T22:02'))).toBeLessThan(60_000);
  expect(localNoon(-150, utcMs('2026-06-22T19:00')) - noon).toBeLessThan(60_000); // the next is three hours away
  // An hour before the next noon the result moves on by a day of 86,400,000 ms; the lower limit
  // allows for solar days that aren't exactly 24 hours.
  expect(localNoon(-150, utcMs('2026-06-22T21:00')) - noon).toBeGreaterThan(86_000_000);
});

test('an observed time that is later than now was yesterday', () => {
  expect(lastTimeAt(23.5, utcMs('2026-06-22T01:00'))).toBe(utcMs('2026-06-21T23:30'));
});

test('the compass check gives error and deviation while the sun is up', () => {
  // South at local noon; the compass reads 188°, the variation is 2° E.
  const noon = localNoon(0, utcMs('2026-12-24T12:30'));
  // The reading of 188° is 8° above the true 180°. With 2° of east variation the magnetic bearing
  // is 178°, which leaves 10° of deviation.
  const check = compassCheck(45, 0, noon, 188, 2);
  expect(check?.sunTrueBearing).toBeCloseTo(180, 0);
  expect(check?.compassError).toBeCloseTo(8, 0);
  expect(check?.deviation).toBeCloseTo(10, 0);
  // Twelve hours after noon the sun is down, so there is nothing to compare the compass with.
  expect(compassCheck(45, 0, noon + 12 * 3_600_000, 188, 2)).toBeNull();
});

test('sunrise bearing, amplitude, visible range and distance off track are computed; near the pole in summer there is no sunrise', () => {
  const { sunriseAzimuth, amplitude } = computeSunData(60, 0, utcMs('2026-06-21T12:00'));
  // This is the bearing of the upper edge on the horizon, at −0.833°. For an altitude of 0° it
  // would be 37.3°.
  expect(sunriseAzimuth).toBeCloseTo(34.8, 1);
  expect(amplitude).toBeCloseTo(55.2, 1);
  // The sun doesn't set there on this day, so the bearing is null while the day length is a full
  // 24 hours.
  expect(computeSunData(80, 0, utcMs('2026-06-21T12:00')).sunriseAzimuth).toBeNull();
  expect(computeSunTimes(80, 0, new Date('2026-06-21T12:00Z'), 0).dayLengthHours).toBe(24);
  expect(geographicRangeNm(2.5, 30)).toBeCloseTo(14.96, 2);
  // 100 × sin 6° = 10.45: the distance is positive for an error to either side.
  expect(offTrackDistanceNm(100, -6)).toBeCloseTo(10.45, 2);
});

test.each([
  { lat: 80, lng: 0, on: '2025-01-01T00:00', declination: 1.28, inclination: 83.21, total: 55_178.5 },
  { lat: 0, lng: 120, on: '2025-01-01T00:00', declination: -0.16, inclination: -14.93, total: 41_064.3 },
  { lat: 48, lng: -5, on: '2025-07-01T00:00', declination: -0.31, inclination: 63.2, total: 47_826 },
])('the magnetic field at $lat°, $lng°', ({ lat, lng, on, declination, inclination, total }) => {
  const field = computeMagneticField(lat, lng, utcMs(on));
  expect(field.declination).toBeCloseTo(declination, 2);
  // The negative inclination in the second row means that the field points upwards there.
  expect(field.inclination).toBeCloseTo(inclination, 1);
  expect(Math.abs(field.total - total)).toBeLessThan(1);
});
