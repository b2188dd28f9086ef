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

/** What a receiver shows when the clock shows a second. */
type Receiver = (clockS: number) => number;
const ahead =
  (seconds: number): Receiver =>
  (clockS) =>
    clockS + seconds;
const right = ahead(1);

test.each<{ when: string; receivers: Receiver[]; told: boolean[] }>([
  { when: 'is three days slow', receivers: [ahead(3 * DAY_S)], told: [false, true] },
  { when: 'is an hour fast', receivers: [ahead(-3600)], told: [false, true] },
  { when: 'is right', receivers: [right], told: [false] },
  { when: 'is set', receivers: [(s) => (s < 120 ? s + 3 * DAY_S : s)], told: [false, true, false] },
  { when: 'can only be compared with a stored time', receivers: [() => -DAY_S], told: [false] },
  { when: 'is right, unlike a stored time', receivers: [() => -DAY_S, right], told: [false] },
  { when: 'is right, unlike an old receiver', receivers: [ahead(-ERA_S)], told: [false] },
  { when: 'is right, unlike a receiver ahead', receivers: [ahead(ERA_S)], told: [false] },
  { when: 'is right, unlike one of two receivers', receivers: [ahead(DAY_S), right], told: [false] },
  {
    when: 'is slow, and two receivers differ',
    receivers: [ahead(3 * DAY_S), ahead(3 * DAY_S + 3600)],
    told: [false, true],
  },
  {
    when: 'is slow, and one of two receivers old',
    receivers: [ahead(DAY_S), ahead(-ERA_S)],
    told: [false, true],
  },
])('when the clock $when, the difference from the GPS is shown: $told', ({ receivers, told }) => {
  stop = compareClockWithGps();
  const shown = [false];
  const send = (clockS: number, receiver: Receiver, i: number) => {
    const value = new Date(CLOCK_MS + 1000 * receiver(clockS)).toISOString();
    const updates = [{ $source: `gps.${i}`, values: [{ path: 'navigation.datetime', value }] }];
    const measuredAt = () => CLOCK_MS + 1000 * clockS;
    publishVesselMessage({ context: 'vessels.self', isOwn: true, updates, measuredAt });
    const isShown = useProblems.getState().problems.length > 0;
    if (isShown !== shown.at(-1)) shown.push(isShown);
  };
  for (let clockS = 0; clockS < 240; clockS++)
    for (const [i, receiver] of receivers.entries())
      for (const fraction of [0, 0.2]) send(clockS + fraction, receiver, i);
  expect(shown).toEqual(told);
});
