import { RAD } from '../../../common/angles';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS, utcDate } from '../../../common/utcTime';
import type { RouteForecastAlert } from '../../ahead/danger/routeDanger';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { useSimulatedSignalK } from '../../onboard/simulation/useSimulatedSignalK';
import { beyondLimit } from '../../weather/assessmentTexts';
import type { WeatherHour } from '../../weather/at/weatherAt';
import { STAY_HOURS, startOfHour } from '../protection/protection';
import { lineToDanger } from './corridor';
import { demonstrationRoute as names } from './demonstrationTexts';
import type { ReachedHarbour, ShelterWeather } from './shelters';
import type { Situation } from './situation';

/** Id of the simulation scenario that demonstrates the search for shelter. */
export const SHELTER_SCENARIO = 'shelter';

/** Speed of the boat, which has no polar here. */
const SHELTER_FALLBACK_SPEED_KTS = 5;
/** Index in `ROUTE` of the waypoint with the gale. */
const DANGER_INDEX = 3;
const DANGER_IN_HOURS = 12;

/** Waypoints as offsets from the boat, in degrees of latitude. The eastward ones are converted to degrees of longitude. */
const ROUTE = [
  { name: names.departure, north: 0, east: 0 },
  { name: names.first, north: -0.25, east: 0.15 },
  { name: names.offshore, north: -0.6, east: 0.1 },
  { name: names.danger, north: -1, east: -0.2 },
  { name: names.halfway, north: -1.8, east: -0.5 },
  { name: names.destination, north: -3, east: -0.8 },
];

const buildShelterDebugRoute = ({ lat, lng }: LatLng) =>
  ROUTE.map(({ name, north, east }) => ({
    name,
    lat: lat + north,
    lng: lng + east / Math.cos(lat * RAD),
  }));

export type DemonstrationRoute = ReturnType<typeof buildShelterDebugRoute>;

const GALE = { speed: 38, gust: 52, direction: 315 };
const SEA = { height: 3.5, direction: 300, swellHeight: 2.8, swellDirection: 300 };

function buildShelterDebugAlert(route: DemonstrationRoute, startMs: number): RouteForecastAlert {
  const { lat, lng } = route[DANGER_INDEX] as DemonstrationRoute[number];
  const timeMs = startMs + DANGER_IN_HOURS * HOUR_MS;
  return {
    lat,
    lng,
    waypointIndex: DANGER_INDEX,
    waypointName: textsIn(contentLanguage())(names.danger),
    timeMs,
    day: utcDate(timeMs),
    severity: 'danger',
    strain: 1.3, // 1 is the sailor's danger limit
    isMetByBoat: true,
    alertMetByBoat: null,
    reasons: [
      { text: beyondLimit.windKn, values: { value: GALE.speed, limit: 35 } },
      { text: beyondLimit.wavesM, values: { value: SEA.height, limit: 3 } },
    ],
    forecast: {
      windSpeed: GALE.speed,
      windGust: GALE.gust,
      windDir: GALE.direction,
      pressure: 1004,
      waveHeight: SEA.height,
      waveDir: SEA.direction,
      swellHeight: SEA.swellHeight,
    },
  };
}

/** 24 hours of weather with a constant gale. */
function galeFrom(fromMs: number, nowMs: number): WeatherHour[] {
  const origin = { source: 'forecast', fetchedAt: nowMs } as const;
  return Array.from({ length: STAY_HOURS + 1 }, (_, i) => ({
    timeMs: fromMs + i * HOUR_MS,
    wind: { value: GALE, ...origin },
    sea: { value: SEA, ...origin },
    current: null,
    seaLevel: null,
    pressure: null,
    rain: null,
  }));
}

export interface Demonstration extends Situation {
  alert: RouteForecastAlert;
  route: DemonstrationRoute;
}

/**
 * A simulated gale on a simulated route. The search for shelter treats it like a real gale. Null unless the demonstration is
 * running.
 */
export function demonstratedDanger(startMs: number, nowMs: number): Demonstration | null {
  const { scenario } = useSimulatedSignalK.getState();
  if (scenario?.id !== SHELTER_SCENARIO) return null;
  const route = buildShelterDebugRoute(scenario.signalK);
  const alert = buildShelterDebugAlert(route, startMs);
  const from = positionNow(useBoat.getState(), nowMs) ?? scenario.signalK;
  const moments = route.slice(1, DANGER_INDEX + 1).map((place) => ({ ...place, timeMs: alert.timeMs }));
  const weatherOf = ({ distanceNm }: ReachedHarbour): ShelterWeather => {
    const arrivalMs = nowMs + (distanceNm / SHELTER_FALLBACK_SPEED_KTS) * HOUR_MS;
    const hours = galeFrom(startOfHour(arrivalMs), nowMs);
    return {
      arrivalMs,
      worstAlert: null,
      isWayKnown: true,
      isSeaAloneUnknown: false,
      cyclone: null,
      hours,
      seaOffBar: null,
    };
  };
  const line = lineToDanger(from, moments, alert, nowMs);
  // With no new places, no terrain is fetched from outside services.
  return {
    route,
    from,
    knownBy: 'fix',
    alert,
    query: () => ({ line, danger: alert, departureMs: nowMs, weatherOf, maxNewPlaces: 0 }),
  };
}
