import { expect, test } from 'vitest';
import { placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import { biscayPassage, CORUNNA, RUN, USHANT } from '../../routing/passage/biscayForTests';
import { judgingForTests } from '../../routing/passage/judgingForTests';
import { forecastForTests } from '../../weather/at/forecastForTests';
import { hourlyWeather, type LoadedWeather } from '../../weather/at/weatherAt';
import { windowsToLeave } from './windowsToLeave';

/** Returns the weather of an hour, counted from the start of the forecast. */
type HourAt = NonNullable<Parameters<typeof forecastForTests>[2]>;

function windowsIn(hourAt: HourAt) {
  const points = Array.from({ length: 11 }, (_, i) => {
    const lat = USHANT.lat + (i / 10) * (CORUNNA.lat - USHANT.lat);
    const lng = USHANT.lng + (i / 10) * (CORUNNA.lng - USHANT.lng);
    return forecastForTests({ lat, lng }, RUN, hourAt);
  });
  return windowsAmong(points);
}

/** Departure windows at Ushant for a passage of two days to A Coruña. */
function windowsAmong(points: readonly ForecastPoint[]) {
  const onHand: LoadedWeather = { file: null, areas: [], points };
  const passageInput = biscayPassage(null, { onHand });
  return windowsToLeave({
    hours: hourlyWeather(onHand, USHANT, RUN, 160),
    passageInput,
    judging: judgingForTests(RUN),
  });
}

const hourOf = (timeMs: number) => (timeMs - RUN) / HOUR_MS;

test('fair hours in harbour before a gale are no departure window for a long passage; the window begins after the gale', async () => {
  const windows = await windowsIn((hour) => ({ windKn: hour >= 12 && hour < 40 ? 45 : 12 }));
  expect(windows.departureWindows.map(({ startMs }) => hourOf(startMs))).toEqual([40]);
  expect(windows.departureWindows[0]?.departure.verdict).not.toBe('WAIT');
  expect(windows.weatherWindows.map(({ startMs }) => hourOf(startMs))).toEqual([40]);
  // The twelve fair hours before the gale are rejected, and the last of the 160 hours of the forecast is number 159.
  expect(windows).toMatchObject({ rejectedCount: 1, knownUntilMs: RUN + 159 * HOUR_MS });
});

test('a gale that stands on the way in every hour of the forecast ends no sooner: no departure is told as a window', async () => {
  const points = [0, 0.25, 0.5, 0.75, 1].map((part) =>
    forecastForTests(placeOnLeg(USHANT, CORUNNA, part), RUN, () => ({ windKn: part === 0.5 ? 50 : 12 })),
  );
  const windows = await windowsAmong(points);
  expect(windows).toMatchObject({ departureWindows: [], weatherWindows: [] });
});

test('without a forecast of the waves there is no departure window, and no hour counts as known', async () => {
  const windows = await windowsIn(() => ({ wavesM: null }));
  expect(windows).toMatchObject({
    departureWindows: [],
    weatherWindows: [],
    rejectedCount: 0,
    knownUntilMs: null,
  });
});
