import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { biscayPassage, CORUNNA, RUN, USHANT } from '../../routing/passage/biscayForTests';
import { passageWithoutFix, reckonedPlaceOf } from './passageWithoutFix';

const NOW = RUN + 20 * HOUR_MS;
const BISCAY = { lat: 46, lng: -7 };
/** A dead-reckoned position. `blindNm` is how far the boat may have sailed unobserved, at ten knots. */
const reckonedAt = (place: { lat: number; lng: number }, fixMs: number, blindNm = 0) => ({
  ...place,
  at: NOW,
  steeredAt: NOW,
  speedKn: 6,
  blindNm,
  fix: { ...USHANT, at: fixMs },
});

test.each([
  { situation: 'a fix seven hours ago: starts at the dead-reckoned position', place: BISCAY, fixMs: NOW - 7 * HOUR_MS, planned: RUN, from: BISCAY },
  { situation: 'a fix a month ago: starts at the planned position', place: BISCAY, fixMs: RUN - 720 * HOUR_MS, blindNm: 7200, planned: RUN, hours: 20 },
  { situation: 'a fix in harbour before the planned departure: starts at the planned position', place: USHANT, fixMs: RUN - HOUR_MS, planned: RUN, hours: 20 },
  { situation: 'a fix in harbour after the planned departure: none', place: USHANT, fixMs: RUN + HOUR_MS, planned: RUN },
  { situation: 'no planned departure: none', place: USHANT, fixMs: RUN, planned: null },
  { situation: 'a planned arrival in the past: none', place: USHANT, fixMs: RUN - 240 * HOUR_MS, planned: RUN - 200 * HOUR_MS },
])('remaining passage with $situation', ({ place, fixMs, blindNm, planned, from, hours }) => {
  const reckonedPlace = reckonedPlaceOf(reckonedAt(place, fixMs, blindNm), NOW);
  const passage = passageWithoutFix(biscayPassage(null), reckonedPlace, planned, NOW);
  const start = passage?.passageInput.legs[0]?.[0];
  if (from) expect([start, passage?.fixMs]).toEqual([from, fixMs]);
  else if (hours) {
    // 120 of the 306 miles from Ushant to Corunna, at 6 knots
    expect(start?.lat).toBeCloseTo(USHANT.lat + (hours * 6 * (CORUNNA.lat - USHANT.lat)) / 306, 1);
    expect(passage?.fixMs).toBeNull();
  } else expect(passage).toBeNull();
}); // biome-ignore format: a table
