/*
 * Checks which spells of good weather are offered to a boat in harbour when trouble waits at
 * another hour or farther along the way. A test describes the weather by hour or by place,
 * windowsAmong feeds it to both the harbour hours and the simulated passages, and hourOf turns the
 * results into hours after RUN. The expected hours rest on hourly forecasts and on departures
 * judged at steps of six hours.
 */
import { expect, test } from 'vitest';
import { placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import type { MeasuredWeather } from '../../onboard/instruments/useMeasuredWeather';
import { biscayPassage, CORUNNA, RUN, USHANT } from '../../routing/passage/biscayForTests';
import { judgedPassage } from '../../routing/passage/judgedPassage';
import { cycloneAt, judgingForTests, noCyclones } from '../../routing/passage/judgingForTests';
import { simulatePassage } from '../../routing/passage/simulatePassage';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { forecastForTests, forecastsAlong, type HourForTest } from '../../weather/at/forecastForTests';
import { hourlyWeather, type LoadedWeather } from '../../weather/at/weatherAt';
import { alertsOfVerdict } from './predictiveAlerts';
import { isPraiseworthy, windowsToLeave } from './windowsToLeave';

/** Returns the weather of an hour, counted from the start of the forecast. */
type HourAt = NonNullable<Parameters<typeof forecastForTests>[2]>;

const windowsIn = (hourAt: HourAt) => windowsAmong(forecastsAlong([USHANT, CORUNNA], RUN, hourAt));

/** Departure windows at Ushant for a passage of two days to A Coruña. */
function windowsAmong(
  points: readonly ForecastPoint[],
  measured: MeasuredWeather | null = null,
  cyclones = noCyclones(RUN),
) {
  // The points are the only source of weather, and the same object serves the harbour and the
  // passage, so both see one forecast.
  const onHand: LoadedWeather = { file: null, areas: [], points };
  const passageInput = biscayPassage(null, { onHand });
  return windowsToLeave({
    hours: hourlyWeather(onHand, USHANT, RUN, 160),
    passageInput,
    judging: judgingForTests(RUN, { measured, cyclones }),
  });
}

const hourOf = (timeMs: number) => (timeMs - RUN) / HOUR_MS;

test('fair hours in harbour before a gale are no departure window for a long passage; the window begins after the gale', async () => {
  // The gale fills hours 12 to 39, so hour 40 is the first fair one again.
  const windows = await windowsIn((hour) => ({ windKn: hour >= 12 && hour < 40 ? 45 : 12 }));
  expect(windows.departureWindows.map(({ startMs }) => hourOf(startMs))).toEqual([40]);
  expect(windows.departureWindows[0]?.departure.verdict).not.toBe('WAIT');
  expect(windows.weatherWindows.map(({ startMs }) => hourOf(startMs))).toEqual([40]);
  // The twelve fair hours before the gale are rejected, and the last of the 160 hours of the forecast is number 159.
  expect(windows).toMatchObject({ rejectedCount: 1, knownUntilMs: RUN + 159 * HOUR_MS });
});

test('fair weather in harbour with a gale farther on the way is a window only from when she can leave', async () => {
  // Point 0 is Ushant and point 10 is A Coruña. The gale covers points 4 to 7 up to hour 71, while
  // the harbour stays fair throughout.
  const points = Array.from({ length: 11 }, (_, i) =>
    forecastForTests(placeOnLeg(USHANT, CORUNNA, i / 10), RUN, (hour) => ({
      windKn: i > 3 && i < 8 && hour < 72 ? 45 : 12,
    })),
  );
  const { departureWindows, weatherWindows, rejectedCount } = await windowsAmong(points);
  for (const [window, ...others] of [departureWindows, weatherWindows]) {
    expect(others).toEqual([]);
    expect(window?.departure.verdict).not.toBe('WAIT');
    // This also fails for an empty list: the time 0 then stands in for the start and lies long
    // before RUN.
    expect(hourOf(window?.startMs ?? 0)).toBeGreaterThan(40);
  }
  // The harbour hours are one fair stretch, but they are divided where the departures stop being a
  // WAIT. The first part is the rejected spell.
  expect(rejectedCount).toBe(1);
});

test('while the boat measures a gale that was not forecast, good weather is announced for twelve hours later, not for now', async () => {
  const fair = forecastsAlong([USHANT, CORUNNA], RUN, () => ({ windKn: 14, gustKn: 18 }));
  const gale = { lat: USHANT.lat, lng: USHANT.lng, windKn: 45, fallHpa: 0 };
  // The first row is the control: with nothing measured, the same forecast gives windows from hour
  // 0. With the gale measured, hours 0 to 12 aren't believed, and the spell begins at hour 13.
  for (const [measured, hour] of [
    [null, 0],
    [gale, 13],
  ] as const) {
    const { departureWindows, weatherWindows } = await windowsAmong(fair, measured);
    // One entry comes from each of the two lists, so both must hold exactly one window.
    expect([...departureWindows, ...weatherWindows].map(({ startMs }) => hourOf(startMs))).toEqual([
      hour,
      hour,
    ]);
  }
});

test('in fair weather a window ends before the first departure that comes too near to a cyclone, which is named', async () => {
  const fair = forecastsAlong([USHANT, CORUNNA], RUN);
  // An hour takes the greater threat of the departures around it. Hour 30 has its own departure
  // and stays clear, but hour 31 lies between those of 30 and 36 and takes the threat of 36, so
  // the first window ends at 30.
  const { departureWindows, intoCyclone } = await windowsAmong(
    fair,
    null,
    cycloneAt({ lat: 46, lng: -13 }, 100),
  );
  // Departures are judged every six hours: that of hour 36 is the first that meets the cyclone.
  expect(departureWindows.map(({ endMs, departure }) => [hourOf(endMs), departure.verdict])).toEqual([
    [30, 'GO'],
    [159, 'CAUTION'],
  ]);
  expect(hourOf(intoCyclone?.departureTime.getTime() ?? 0)).toBe(36);
});

test('a gale that stands on the way in every hour of the forecast ends no sooner: no departure is told as a window', async () => {
  const points = [0, 0.25, 0.5, 0.75, 1].map((part) =>
    forecastForTests(placeOnLeg(USHANT, CORUNNA, part), RUN, () => ({ windKn: part === 0.5 ? 50 : 12 })),
  );
  // Late departures run out of forecast before they reach the gale halfway. They must not pass for
  // good ones just because their gale is unknown.
  const windows = await windowsAmong(points);
  expect(windows).toMatchObject({ departureWindows: [], weatherWindows: [] });
});

test('a forecast that ends in a gale before the arrival of every departure makes the later ones no better; the alert is at the gale', async () => {
  const gale = placeOnLeg(USHANT, CORUNNA, 0.7);
  // Only point 7 has the gale, at the place held in gale, and the forecast covers just 30 hours of
  // a passage of two days.
  const points = Array.from({ length: 11 }, (_, i) =>
    forecastForTests(
      placeOnLeg(USHANT, CORUNNA, i / 10),
      RUN,
      () => ({ windKn: i === 7 ? 50 : 12, gustKn: i === 7 ? 60 : 15 }),
      { hours: 30 },
    ),
  );
  expect(await windowsAmong(points)).toMatchObject({ departureWindows: [], weatherWindows: [] });
  const passage = simulatePassage(biscayPassage(null, { onHand: { file: null, areas: [], points } }));
  const [alert] = alertsOfVerdict(passage, judgedPassage(passage, judgingForTests(RUN)), WEATHER_THRESHOLDS);
  expect(alert).toMatchObject({ danger: 'rough', severity: 'danger' });
  // With 0 digits, the latitude may differ by less than half a degree.
  expect(alert?.lat).toBeCloseTo(gale.lat, 0);
});

// Bad weather known on the way removes the window. A value that is merely unknown there keeps it
// in the list but forbids praise.
test.each<{ at: string; hourAt: HourForTest; windows: number; isPraised?: boolean }>([
  { at: 'fair', hourAt: {}, windows: 1, isPraised: true },
  { at: 'a high sea', hourAt: { wavesM: 7, periodS: 12 }, windows: 0 },
  { at: 'an unknown sea', hourAt: { wavesM: null }, windows: 1, isPraised: false },
  { at: 'unknown gusts', hourAt: { gustKn: null }, windows: 1, isPraised: false },
  { at: 'an unknown pressure', hourAt: { hPa: null }, windows: 1, isPraised: false },
])('windows before a forecast that ends on the way, with $at there: $windows', async (row) => {
  // The row changes only points 3 to 7, so the harbour itself stays fair and known. For the other
  // points the spread of false adds nothing.
  const points = Array.from({ length: 11 }, (_, i) =>
    forecastForTests(
      placeOnLeg(USHANT, CORUNNA, i / 10),
      RUN,
      () => ({ windKn: 14, gustKn: 18, ...(i > 2 && i < 8 && row.hourAt) }),
      { hours: 30 },
    ),
  );
  const { weatherWindows } = await windowsAmong(points);
  expect(weatherWindows).toHaveLength(row.windows);
  // A row without isPraised expects no windows, hence an empty list.
  expect(weatherWindows.map(isPraiseworthy)).toEqual(row.isPraised === undefined ? [] : [row.isPraised]);
});

test('without a forecast of the waves there is no departure window, and no hour counts as known', async () => {
  const windows = await windowsIn(() => ({ wavesM: null }));
  // Here the sea is unknown in harbour too, so no spell is found in the first place. That is why
  // none counts as rejected, unlike a spell whose departures are all a WAIT.
  expect(windows).toMatchObject({
    departureWindows: [],
    weatherWindows: [],
    rejectedCount: 0,
    knownUntilMs: null,
  });
});
