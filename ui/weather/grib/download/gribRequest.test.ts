/*
 * Checks the arithmetic and the text of forecast requests made over slow links. Sizes are followed
 * from the grid to bytes, then to time and cost on a satellite link. The e-mail requests are
 * compared as whole strings, so a change of order, rounding or separators fails here.
 */
import { expect, test } from 'vitest';
import {
  budget,
  buildSailDocsRequest,
  estimateGribSize,
  estimateLinkTransfer,
  GRIB_BUDGET_PRESETS,
  type GribBudgetPreset,
  SAILDOCS_PRESETS,
} from './gribRequest';

const atlantic = { south: 40, west: -20, north: 50, east: -10 };

// Estimated: six fields with 12 bits for each point and step, plus 15 percent.
test.each([
  {
    id: 'offshore',
    gridPoints: 289,
    forecastSteps: 21,
    estimatedBytes: 62_815,
    label: '3m30s',
    costUsd: 0.48,
  },
  {
    id: 'coastal',
    gridPoints: 2401,
    forecastSteps: 17,
    estimatedBytes: 422_456,
    label: '23m29s',
    costUsd: 3.22,
  },
])(
  'the $id forecast takes $label and costs $costUsd dollars over Iridium',
  ({ id, label, costUsd, ...size }) => {
    // For "offshore", 289 points × 21 steps × 6 fields × 1.5 bytes × 1.15 is 62,814.15, rounded up
    // to 62,815. At 300 bytes a second that takes 210 seconds, rounded up again.
    const estimate = estimateGribSize(
      atlantic,
      GRIB_BUDGET_PRESETS.find((p) => p.id === id) as GribBudgetPreset,
    );
    expect(estimate).toMatchObject(size);
    expect(estimateLinkTransfer(estimate.estimatedBytes, 'iridium_go')).toMatchObject({ label, costUsd });
  },
);

// Parts of a label that are zero are left out, as in "1h". Exactly an hour is still only slow.
test.each([
  { seconds: 60, label: '1m', warning: null },
  { seconds: 601, label: '10m1s', warning: budget.warnSlow },
  { seconds: 3600, label: '1h', warning: budget.warnSlow },
  { seconds: 3661, label: '1h1m', warning: budget.warnTooLarge },
])('a transfer of $seconds seconds is shown as "$label"', ({ seconds, label, warning }) => {
  // This link transfers 300 bytes a second.
  expect(estimateLinkTransfer(seconds * 300, 'iridium_go')).toMatchObject({ seconds, label, warning });
});

test.each([
  {
    why: 'whole degrees around the route',
    box: { south: -12.3, west: -61.2, north: 14.8, east: -20.1 },
    text: '13S,15N,62W,20W',
  },
  {
    why: 'a box across 180 degrees',
    box: { south: -19, west: 178, north: -17, east: 183 },
    text: '19S,17S,178E,177W',
  },
])('a request by e-mail contains $why', ({ box, text }) => {
  // Edges are rounded outwards, so -12.3 becomes 13S and 14.8 becomes 15N. East 183 is written as
  // 177W.
  expect(buildSailDocsRequest(box)).toBe(
    `send GFS:${text}|0.5,0.5|0,3,6,9,12,15,18,21,24,30,36,42,48,60,72,96,120,144,168|WIND,PRESS,WAVES`,
  );
});

test('a request to the ocean model names no parameter', () => {
  // If the preset were missing, the empty request would fall back to the defaults and the
  // comparison would fail.
  const { request } = SAILDOCS_PRESETS.find(({ id }) => id === 'currents') ?? {};
  expect(buildSailDocsRequest(atlantic, request ?? {})).toBe(
    'send RTOFS:40N,50N,20W,10W|0.25,0.25|0,6,12,24,48,72,96,120',
  );
});
