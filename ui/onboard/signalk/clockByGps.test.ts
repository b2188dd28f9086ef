import { afterEach, expect, test } from 'vitest';
import { useProblems } from '../../core/store/problems';
import { compareClockWithGps } from './clockByGps';
import { publishVesselMessage } from './vesselMessages';

const CLOCK_MS = Date.parse('2026-12-28T10:00:00Z');
const DAY_S = 86_400;
const ERA_S = 1024 * 7 * DAY_S;

let stop: () => void;
afterEach(() => {
  stop();
  useProblems.setState({ problems: [] });
});

test.each<{ when: string; gpsAheadS: number[]; isTold: boolean }>([
  { when: 'is three days slow', gpsAheadS: [3 * DAY_S, 3 * DAY_S + 1], isTold: true },
  { when: 'is an hour fast', gpsAheadS: [-3600, -3599], isTold: true },
  { when: 'is right', gpsAheadS: [1, 2], isTold: false },
  { when: 'was set', gpsAheadS: [3 * DAY_S, 3 * DAY_S + 1, 1, 2], isTold: false },
  { when: 'can only be compared with a stored time', gpsAheadS: [-DAY_S, -DAY_S], isTold: false },
  { when: 'is right, unlike a stored time', gpsAheadS: [-DAY_S, 1, 2], isTold: false },
  {
    when: 'is right, unlike an old receiver',
    gpsAheadS: [-ERA_S, 1 - ERA_S],
    isTold: false,
  },
  { when: 'is right, unlike a receiver ahead', gpsAheadS: [ERA_S, ERA_S + 1], isTold: false },
  {
    when: 'is slow, and one of two receivers old',
    gpsAheadS: [DAY_S, -ERA_S, DAY_S + 1],
    isTold: true,
  },
])('when the clock $when, the difference from the GPS is shown: $isTold', ({ gpsAheadS, isTold }) => {
  stop = compareClockWithGps();
  for (const second of gpsAheadS) {
    const value = new Date(CLOCK_MS + 1000 * second).toISOString();
    const updates = [{ values: [{ path: 'navigation.datetime', value }] }];
    publishVesselMessage({ context: 'vessels.self', isOwn: true, updates, measuredAt: () => CLOCK_MS });
  }
  expect(useProblems.getState().problems).toHaveLength(isTold ? 1 : 0);
});
