import { expect, test } from 'vitest';
import { readLand } from '../../../common/land/readLand';
import { type LatLng, placeOnLeg } from '../../../common/sphere';
import { biscayPassage, CORUNNA, RUN, USHANT } from '../../routing/passage/biscayForTests';
import { judgedPassage } from '../../routing/passage/judgedPassage';
import { judgingForTests } from '../../routing/passage/judgingForTests';
import { simulatePassage } from '../../routing/passage/simulatePassage';
import type { ReasonsOfKind } from '../../routing/reasons';
import { reasonsAgainst } from '../../routing/reasonsAgainst';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { forecastForTests, type HourForTest } from '../../weather/at/forecastForTests';
import { weatherToMeet } from '../danger/routeDanger';
import { alertsOfVerdict, alertsOnTheWay, hoursOnTheWay } from './predictiveAlerts';

readLand();

interface PassageWithReason {
  way?: readonly [LatLng, LatLng];
  /** The weather at a part of the way, from 0 to 1, some hours after the departure. */
  at?: (part: number, hour: number) => HourForTest;
  /** Two seas that cross, from west and south. */
  swellM?: number;
  measured?: { windKn: number; fallHpa: number };
}

const gale = { windKn: 45, gustKn: 60 };
const isHalfWay = (part: number) => Math.abs(part - 0.5) < 0.05;

/** A passage for each reason that is a danger or bad weather. Only a computed one has `climateRough`. */
const PASSAGES: Record<Exclude<ReasonsOfKind<'badWeather' | 'danger'>, 'climateRough'>, PassageWithReason> = {
  rough: { at: () => ({ windKn: 32 }) },
  deepLow: { way: [{ lat: 20, lng: -30 }, { lat: 17, lng: -35 }], at: () => ({ hPa: 990 }) }, // biome-ignore format: a table
  galeMeasured: { at: () => ({ windKn: 32 }), measured: { windKn: 32, fallHpa: 0 } },
  fallMeasured: { at: () => ({ windKn: 32 }), measured: { windKn: 10, fallHpa: 7 } },
  roughAfter: { at: (part, hour) => (part === 1 && hour > 55 ? gale : {}) },
  strongCurrent: { at: () => ({ currentKn: 7, currentTowardsDeg: 205 }) },
  galeBehind: { at: (part, hour) => (part < 0.5 && hour > 27 ? gale : {}) },
  galeAhead: { at: (part, hour) => (isHalfWay(part) && hour < 23 ? gale : {}) },
  race: { way: [{ lat: 48.2, lng: -4.75 }, { lat: 47.88, lng: -4.787 }], at: () => ({ wavesM: 2 }) }, // biome-ignore format: a table
  breakingBar: { way: [{ lat: 43.36, lng: -125.2 }, { lat: 43.345, lng: -124.322 }], at: () => ({ wavesM: 2.2, periodS: 12 }) }, // biome-ignore format: a table
  breakingSea: { at: () => ({ wavesM: 2.4, periodS: 4.5 }) },
  pressureFall: { at: (_, hour) => ({ hPa: 1020 - 3 * Math.max(0, Math.min(6, hour - 15)) }) },
  crossSea: { swellM: 1.6 },
  opposingWind: {
    at: () => ({ windKn: 19, fromDeg: 30, wavesM: 2.2, currentKn: 2.8, currentTowardsDeg: 20 }),
  },
  periodUnknown: { at: () => ({ wavesM: 2.4, periodS: 0 }) },
};

test.each(Object.entries(PASSAGES))(
  'the watch has an alert for a passage with the reason %s',
  (reason, passage) => {
    const { way = [USHANT, CORUNNA], at = () => ({}), swellM, measured } = passage;
    const [from, to] = way;
    const points = Array.from({ length: 61 }, (_, i) => {
      const point = forecastForTests(placeOnLeg(from, to, i / 60), RUN, (hour) => at(i / 60, hour));
      const each = (value: number) => point.hours.map(() => value);
      const seas = swellM && {
        swell_wave_height: each(swellM),
        swell_wave_direction: each(270),
        wind_wave_height: each(swellM),
        wind_wave_direction: each(170),
      };
      return { ...point, seaHours: { ...point.seaHours, ...seas } } as typeof point;
    });
    const onHand = { file: null, areas: [], points };
    const sailed = simulatePassage(biscayPassage(null, { legs: [way], onHand }));
    const limits = WEATHER_THRESHOLDS;
    const judged = judgedPassage(
      sailed,
      judgingForTests(RUN, { measured: measured ? { ...from, ...measured } : null }),
    );
    expect(reasonsAgainst(judged)).toContain(reason);
    expect([
      ...weatherToMeet({ passage: sailed, waypoints: way, limits, nowMs: RUN }).alerts,
      ...alertsOnTheWay(hoursOnTheWay(sailed, onHand), sailed.departureMs, limits),
      ...alertsOfVerdict(sailed, judged, limits),
    ]).not.toEqual([]);
  },
);
