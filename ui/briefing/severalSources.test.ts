import { expect, test } from 'vitest';
import { placeOnLeg } from '../../common/sphere';
import { HOUR_MS } from '../../common/utcTime';
import { checkRouteDanger } from '../ahead/danger/routeDanger';
import { textsIn } from '../core/i18n/texts';
import { judgedDeparture, rejudged } from '../routing/departures/judgedDeparture';
import { reasonText } from '../routing/departures/reasonText';
import { inWeatherOnBoard } from '../routing/departures/weatherOnBoard';
import {
  biscayFile,
  biscayPassage,
  CORUNNA,
  calm,
  RUN,
  storm,
  USHANT,
} from '../routing/passage/biscayForTests';
import { judgedPassage } from '../routing/passage/judgedPassage';
import { judgingForTests } from '../routing/passage/judgingForTests';
import { simulatePassage } from '../routing/passage/simulatePassage';
import { lookUpsIn } from '../routing/passage/weatherOfPassage';
import { sampleDirectRoute } from '../routing/router/directRoute';
import { CRUISER } from '../routing/router/passagesForTests';
import { withWorstHours } from '../routing/router/worstHours';
import { shownComfort } from '../routing/scores';
import { WEATHER_THRESHOLDS } from '../weather/alertThresholds';
import { forecastForTests, type HourForTest } from '../weather/at/forecastForTests';
import { loadedWeatherForWarnings } from '../weather/at/weatherAt';
import { GOOD_COMFORT } from '../weather/comfort';
import type { GribFile } from '../weather/grib/decode/gribFile';
import { mergeGribFiles } from '../weather/grib/files/mergeGribFiles';

// A gale that stands in one source only is told by every view, whatever the others say.

/** A file whose run began some hours before `RUN`. Its forecast hours count from there. */
const fileOfRun = (hoursAgo: number, weather = calm, lastHour = 168): GribFile => {
  const file = biscayFile(weather, lastHour);
  const referenceTime = RUN - hoursAgo * HOUR_MS;
  return { ...file, timeSteps: file.timeSteps.map((step) => ({ ...step, referenceTime })) };
};

const fair = () => ({});
/** In the middle third of the way. */
const inMiddle = (hour: HourForTest) => (part: number) => (Math.abs(part - 0.5) < 0.17 ? hour : {});
const gale = inMiddle({ windKn: 45, gustKn: 60, wavesM: 6 });

interface Case {
  where: string;
  files: GribFile[];
  forecast?: (part: number) => HourForTest;
  verdict: 'CAUTION' | 'WAIT';
  told: string;
}

test.each<Case>([
  {
    where: 'in the gusts of the forecast, beside a new file without gusts',
    files: [fileOfRun(0)],
    forecast: inMiddle({ gustKn: 45 }),
    verdict: 'CAUTION',
    told: 'gusts of 45',
  },
  { where: 'in a file', files: [fileOfRun(0, storm)], forecast: fair, verdict: 'WAIT', told: 'kts of wind' },
  {
    where: 'in the newer of two files',
    files: [fileOfRun(0, storm), fileOfRun(96, calm, 240)],
    verdict: 'WAIT',
    told: 'kts of wind',
  },
  {
    where: 'in the forecast, beside a file that ends before',
    files: [fileOfRun(0, calm, 6)],
    forecast: gale,
    verdict: 'WAIT',
    told: 'kts of wind',
  },
  {
    where: 'in the forecast, beside a file of yesterday',
    files: [fileOfRun(22)],
    forecast: gale,
    verdict: 'WAIT',
    told: 'kts of wind',
  },
])('every view tells a gale that stands only $where', async ({ files, forecast, verdict, told }) => {
  const { merged: file } = await mergeGribFiles(files);
  const points = forecast
    ? Array.from({ length: 31 }, (_, i) =>
        forecastForTests(placeOnLeg(USHANT, CORUNNA, i / 30), RUN, () => forecast(i / 30)),
      )
    : [];
  const onHand = loadedWeatherForWarnings({ file, areas: [], points }, RUN);
  const passageInput = biscayPassage(null, { polar: CRUISER, departureMs: RUN + HOUR_MS, onHand });
  const judging = judgingForTests(RUN);
  const passage = simulatePassage(passageInput);
  const drawn = judgedPassage(passage, judging);

  const weather = lookUpsIn(onHand, null);
  const sailing = { way: [USHANT, CORUNNA], departure: passageInput.departureMs, polar: CRUISER, speedKn: 6 };
  const route = withWorstHours(sampleDirectRoute({ ...sailing, weather, streams: null }), weather);
  const direct = judgedDeparture({ optimizedRoute: route }, passageInput.departureMs, judging);

  const t = textsIn('en');
  for (const judged of [drawn, direct]) {
    expect(judged.verdict).toBe(verdict);
    expect(reasonText(judged, t)).toContain(told);
  }
  for (const told of [route, passage.outcome.optimizedRoute])
    expect(shownComfort(told)).toBeLessThan(GOOD_COMFORT);
  const waypoints = [USHANT, CORUNNA];
  const check = await checkRouteDanger({
    passage,
    waypoints,
    onHand,
    limits: WEATHER_THRESHOLDS,
    cyclones: judging.cyclones,
    nowMs: RUN,
  });
  expect(check.alerts[0]).toMatchObject({ isMetByBoat: true, severity: 'danger' });
});

test('a departure found in fair weather is no GO once a newer forecast on board has a gale on its way', () => {
  const weatherOf = (weather: (part: number) => HourForTest) => {
    const points = Array.from({ length: 31 }, (_, i) =>
      forecastForTests(placeOnLeg(USHANT, CORUNNA, i / 30), RUN, () => weather(i / 30)),
    );
    return { file: null, areas: [], points };
  };
  const departure = RUN + HOUR_MS;
  const weather = lookUpsIn(weatherOf(fair), null);
  const sailing = { way: [USHANT, CORUNNA], departure, polar: CRUISER, speedKn: 6, weather };
  const found = judgedDeparture(
    { optimizedRoute: sampleDirectRoute({ ...sailing, streams: null }) },
    departure,
    judgingForTests(RUN),
  );
  const judgedIn = (newer: (part: number) => HourForTest) =>
    rejudged(
      { ...found, route: found.route && inWeatherOnBoard(found.route, weatherOf(newer)) },
      judgingForTests(RUN),
    );
  expect(judgedIn(fair).verdict).toBe('GO');
  const present = judgedIn(gale);
  expect(present.verdict).toBe('WAIT');
  expect(reasonText(present, textsIn('en'))).toContain('45 kts of wind');
  const breaking = inMiddle({ wavesM: 2.4, periodS: 4.5 });
  expect(judgedIn(breaking)).toMatchObject({
    verdict: 'CAUTION',
    reason: 'breakingSea',
  });
});
