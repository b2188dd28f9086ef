/*
 * Checks the refloating plan against a small hand-made tide curve, first for one station, then for
 * several together. Times in the tables are hours after midnight, which the tests multiply by
 * `HOUR`.
 */
import { expect, test } from 'vitest';
import { refloatPlan, refloatPlanBetween } from './refloatPlan';

const STEP_MS = 10 * 60_000;
const HOUR = 6 * STEP_MS;

/** Half-hourly tide heights from midnight on. */
const tide = (...heightsM: number[]) => heightsM.map((heightM, i) => ({ timeMs: (i * HOUR) / 2, heightM }));

/** Low water at 1:30, high water at 4:00, low again at 6:00. */
const heights = tide(2, 1.4, 1, 0.8, 1, 1.6, 2.4, 3, 3.2, 3, 2.4, 1.6, 1, 1.2);

// The boat floats while the tide is at least `margin` metres higher than when she grounded.
test.each([
  { stop: 'on a falling tide', stopped: 0, margin: 0.4, now: 1, refloat: 3, end: 5 },
  { stop: 'on a falling tide, without a margin', stopped: 0, margin: 0, now: 1, refloat: 2.75, end: 5.25 },
  { stop: 'on a rising tide', stopped: 2.5, margin: 0.4, now: 2.6, refloat: 2.75, end: 5.25 },
  { stop: 'on a falling tide, and is afloat again,', stopped: 0, margin: 0.4, now: 4, refloat: 3, end: 5 },
])(
  'a boat that grounded $stop floats from $refloat h to $end h',
  ({ stopped, margin, now, refloat, end }) => {
    // In the first case the tide stood at 2 m, so 2.4 m are needed: reached at 3:00, lost at 5:00.
    // In the third, 1.6 m plus 0.4 m gives 2 m, halfway between the values for 2:30 and 3:00,
    // hence 2.75.
    const plan = refloatPlan(heights, stopped * HOUR, margin, now * HOUR);
    expect((plan?.refloatAt ?? 0) / HOUR).toBeCloseTo(refloat, 3);
    expect((plan?.windowEndAt ?? 0) / HOUR).toBeCloseTo(end, 3);
  },
);

test('a boat that grounded at high water doesn’t float again within the forecast', () => {
  // 3.2 m plus 0.4 m is above the curve's highest value, so it is never crossed.
  const plan = refloatPlan(heights, 4 * HOUR, 0.4, 4.5 * HOUR);
  expect(plan).toMatchObject({ refloatAt: null, windowEndAt: null });
});

test('the plan contains the current tide and the next high water; there is no plan if the tide is unknown now or at the grounding', () => {
  const plan = refloatPlan(heights, 0, 0.3, HOUR * 2.25);
  expect(plan).toMatchObject({ currentHeightM: 1.3, requiredHeightM: 2.3, isRising: true });
  // A precision of -3 allows a difference of less than 500 ms.
  expect(plan?.nextHighTide?.timeMs).toBeCloseTo(4 * HOUR, -3);
  // The curve ends at 6:30, so the height at 8:00 is unknown.
  expect(refloatPlan(heights, HOUR, 0.3, 8 * HOUR)).toBeNull();
  expect(refloatPlan([], 0, 0.3, 0)).toBeNull();
});

test.each([
  { gauges: 'all gauges', curves: [heights, heights], refloat: 3, isCertain: true },
  {
    gauges: 'the nearest gauge only',
    curves: [heights, tide(2, 1.4, 1, 1.4, 2, 2.2, 2.2, 2)],
    refloat: 3,
    isCertain: false,
  },
  {
    gauges: 'another gauge only',
    curves: [tide(2, 1.4, 1, 1.4, 2, 2.2, 2.2, 2), heights],
    refloat: 3,
    isCertain: false,
  },
])(
  'where the tide is high enough at $gauges, floating is certain: $isCertain',
  ({ curves, refloat, isCertain }) => {
    // Needed are 2.4 m. The shorter curve peaks at 2.2 m, so the time comes from the other one,
    // whichever is first.
    const plan = refloatPlanBetween(curves, 0, 0.4, HOUR);
    expect((plan?.refloatAt ?? 0) / HOUR).toBeCloseTo(refloat, 3);
    expect(plan?.isCertain).toBe(isCertain);
  },
);
