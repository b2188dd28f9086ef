import { expect, test } from 'vitest';
import { placeOnLeg } from '../../../common/sphere';
import { textsIn } from '../../core/i18n/texts';
import { forecastForTests, type HourForTest } from '../../weather/at/forecastForTests';
import { loadedWeatherForWarnings } from '../../weather/at/weatherAt';
import { reasonText } from '../departures/reasonText';
import { defaultIsochroneConfig } from '../isochroneConfig';
import { CRUISER } from '../router/passagesForTests';
import { biscayFile, biscayPassage, CORUNNA, calm, RUN, USHANT } from './biscayForTests';
import { judgedPassage, type PassageJudging } from './judgedPassage';
import { judgingForTests } from './judgingForTests';
import { simulatePassage } from './simulatePassage';

test.each<[string, HourForTest, string | undefined]>([
  ['with a whole forecast', {}, undefined],
  ['without waves for two hours', { wavesM: null }, 'seaUnknown'],
  ['without gusts for two hours', { gustKn: null }, 'gustUnknown'],
])('the verdict on a passage %s is the same whichever hours they are', (_, missing, reason) => {
  for (const first of [10, 11, 12]) {
    const points = Array.from({ length: 31 }, (_, i) =>
      forecastForTests(placeOnLeg(USHANT, CORUNNA, i / 30), RUN, (hour) =>
        hour === first || hour === first + 1 ? missing : {},
      ),
    );
    const onHand = { file: null, areas: [], points };
    const passage = simulatePassage(biscayPassage(null, { polar: CRUISER, onHand }));
    expect(judgedPassage(passage, judgingForTests(RUN)).reason).toBe(reason);
  }
});

test('hours without wind in the middle of a forecast are a WAIT as on a computed way, whichever they are', () => {
  for (const first of [9, 10, 11, 12]) {
    const points = Array.from({ length: 31 }, (_, i) => {
      const forecast = forecastForTests(placeOnLeg(USHANT, CORUNNA, i / 30), RUN);
      const known = forecast.hours.filter((_, hour) => hour < first || hour >= first + 3);
      return { ...forecast, hours: known };
    });
    const onHand = { file: null, areas: [], points };
    const passage = simulatePassage(biscayPassage(null, { polar: CRUISER, onHand }));
    expect(judgedPassage(passage, judgingForTests(RUN))).toMatchObject({
      verdict: 'WAIT',
      reason: 'windUnknown',
    });
  }
});

test.each([1015, 1008])('a falling pressure is told whole, though a file says a steady %i hPa', (hPa) => {
  const points = Array.from({ length: 31 }, (_, i) =>
    forecastForTests(placeOnLeg(USHANT, CORUNNA, i / 30), RUN, (hour) => ({ hPa: hour < 20 ? 1018 : 1005 })),
  );
  const calmFile = biscayFile(calm, 120);
  const timeSteps = calmFile.timeSteps.map((step) => ({
    ...step,
    fields: { ...step.fields, pressure: new Float32Array(17 * 17).fill(hPa) },
  }));
  const onHand = loadedWeatherForWarnings({ file: { ...calmFile, timeSteps }, areas: [], points }, RUN);
  const { route } = judgedPassage(simulatePassage(biscayPassage(null, { onHand })), judgingForTests(RUN));
  expect(route?.dangers?.pressureFall).toMatchObject({ fall: 13 });
});

test('a sea above the sailor’s "Never" limit is a WAIT on his own route as on a computed one, but not for a boat at sea', () => {
  const onHand = { file: biscayFile(() => ({ windKn: 20, wavesM: 4.5 }), 120), areas: [], points: [] };
  const judgedWith = (maxWaveM: number, isUnderWay = false) => {
    const never = { ...defaultIsochroneConfig().safetyLimits, maxWaveM };
    return judgedPassage(
      simulatePassage(biscayPassage(null, { onHand, isUnderWay })),
      judgingForTests(RUN, { never }),
    );
  };
  expect(judgedWith(4).verdict).toBe('WAIT');
  expect(reasonText(judgedWith(4), textsIn('en'))).toMatch(
    /^Beyond your “Never” limits · 20 kts of wind, 4.5 m/,
  );
  expect(judgedWith(5).verdict).toBe('CAUTION');
  expect(judgedWith(4, true).verdict).toBe('CAUTION');
});

test('a gale that lasts to the end of a forecast of twelve hours is a WAIT for who reaches it an hour later', () => {
  const file = biscayFile(({ lat }) => ({ windKn: lat > 46.2 && lat < 47 ? 50 : 8, wavesM: 1 }), 12);
  expect(judgedPassage(simulatePassage(biscayPassage(file)), judgingForTests(RUN)).verdict).toBe('WAIT');
});

test('a route through a forbidden zone, or in a forecast whose ensemble disagrees, is no GO', () => {
  const points = Array.from({ length: 31 }, (_, i) =>
    forecastForTests(placeOnLeg(USHANT, CORUNNA, i / 30), RUN),
  );
  const passage = simulatePassage(
    biscayPassage(null, { polar: CRUISER, onHand: { file: null, areas: [], points } }),
  );
  const told = (change: Parameters<typeof judgingForTests>[1]) => {
    const judged = judgedPassage(passage, judgingForTests(RUN, change));
    return `${judged.verdict} ${reasonText(judged, textsIn('en'))}`;
  };
  const zoneAt = (lng: number, enabled = true) => ({
    enabled,
    points: [45, 46].flatMap((lat) => [
      { lat, lng: lat === 45 ? lng : lng + 1 },
      { lat, lng: lat === 45 ? lng + 1 : lng },
    ]),
  });
  expect(told({ zones: [zoneAt(-20), zoneAt(-7.5)] })).toBe(
    'CAUTION The route leads through your forbidden zone 2',
  );
  expect(told({ zones: [zoneAt(-20), zoneAt(-7.5, false)] })).toBe('GO ');
  expect(told({ isUnsure: true })).toMatch('CAUTION Other runs of the forecast differ');
});

test.each([
  { under: 'a fixed bridge', way: [56.46, -5.42, 56.453, -5.36], says: 'CAUTION Connel bridge: fixed, 14 m' },
  { under: 'a bridge that opens', way: [43.79, 15.644, 43.808, 15.635], says: 'GO ' },
] as const)('a way under $under is judged: $says', ({ way: [lat1, lng1, lat2, lng2], says }) => {
  const leg = [
    { lat: lat1, lng: lng1 },
    { lat: lat2, lng: lng2 },
  ];
  const points = leg.map((place) => forecastForTests(place, RUN));
  const passage = simulatePassage(
    biscayPassage(null, { legs: [leg], polar: CRUISER, onHand: { file: null, areas: [], points } }),
  );
  const judged = judgedPassage(passage, judgingForTests(RUN));
  expect(`${judged.verdict} ${reasonText(judged, textsIn('en'))}`).toBe(says);
});

test('a leg over a bank is no GO, and the verdict names the bank', () => {
  const [from, to] = [USHANT, CORUNNA];
  const danger = { name: 'the Goodwin Sands', kind: 'sand' } as const;
  const points = Array.from({ length: 31 }, (_, i) => forecastForTests(placeOnLeg(from, to, i / 30), RUN));
  const passage = simulatePassage(
    biscayPassage(null, { polar: CRUISER, onHand: { file: null, areas: [], points } }),
  );
  const affected = [{ legIndex: 0, from, to, stretches: [{ from: 0.4, to: 0.5, danger }] }];
  const judged = judgedPassage(passage, judgingForTests(RUN, { closed: { affected, isChecking: false } }));
  expect(`${judged.verdict} ${reasonText(judged, textsIn('fr'))}`).toBe(
    'CAUTION La route traverse Goodwin Sands (banc de sable)',
  );
});

test('under way to a waypoint on a reef is no GO, though the way is led round land', () => {
  const way = [
    { lat: 51.35, lng: 1.65 },
    { lat: 51.2403, lng: 1.5795 },
  ];
  const onHand = { file: null, areas: [], points: way.map((place) => forecastForTests(place, RUN)) };
  const change = { legs: [way], isUnderWay: true, polar: CRUISER, onHand };
  const judged = judgedPassage(simulatePassage(biscayPassage(null, change)), judgingForTests(RUN));
  expect(`${judged.verdict} ${reasonText(judged, textsIn('en'))}`).toMatch(/^CAUTION .*the Goodwin Sands/);
});

const legsRunning = { affected: [], isChecking: true };
const legsFailed = { affected: [], isChecking: false, hasFailed: true };
const closedLegs = {
  affected: [{ legIndex: 0, from: USHANT, to: CORUNNA, stretches: [] }],
  isChecking: false,
};
/** The boat meets it early, and the wind after it isn't known. */
const galeThenNothing = (hour: number): HourForTest | null => (hour < 12 ? { windKn: 50, wavesM: 6 } : null);

test.each<[string, (hour: number) => HourForTest | null, Partial<PassageJudging>, string]>([
  ['good weather while legs are checked', () => ({}), { closed: legsRunning }, 'CHECKING'],
  ['good weather while that takes too long', () => ({}), { closed: legsRunning, isOverdue: true }, 'CAUTION'],
  ['good weather on a way round a tidal race', () => ({}), { goesRoundStream: true }, 'CAUTION'],
  ['good weather while more is read', () => ({}), { awaits: 'start' }, 'CHECKING'],
  ['good weather while it is renewed', () => ({}), { awaits: 'forecast' }, 'GO'],
  ['no weather while it is fetched', () => null, { awaits: 'forecast' }, 'CHECKING'],
  ['no weather while that takes long', () => null, { awaits: 'forecast', isOverdue: true }, 'CHECKING'],
  ['no weather after that has failed', () => null, {}, 'WAIT'],
  ['an unknown sea while it is fetched', () => ({ wavesM: null }), { awaits: 'forecast' }, 'CHECKING'],
  ['an unknown sea after that has failed', () => ({ wavesM: null }), {}, 'CAUTION'],
  ['good weather after the check of the legs has failed', () => ({}), { closed: legsFailed }, 'CAUTION'],
  [
    'a way over land while weather is renewed',
    () => ({}),
    { closed: closedLegs, awaits: 'forecast' },
    'CAUTION',
  ],
  ['a gale while legs are checked', () => ({ windKn: 50 }), { closed: legsRunning }, 'WAIT'],
  ['a gale while the rest is fetched', galeThenNothing, { awaits: 'forecast', closed: legsRunning }, 'WAIT'],
])('%s', (_, hourOf, change, verdict) => {
  const points = Array.from({ length: 31 }, (_, i) => {
    const forecast = forecastForTests(placeOnLeg(USHANT, CORUNNA, i / 30), RUN, (hour) => hourOf(hour) ?? {});
    return { ...forecast, hours: forecast.hours.filter((_, hour) => hourOf(hour)) };
  });
  const onHand = { file: null, areas: [], points };
  const passage = simulatePassage(biscayPassage(null, { polar: CRUISER, onHand }));
  expect(judgedPassage(passage, judgingForTests(RUN, change)).verdict).toBe(verdict);
});
