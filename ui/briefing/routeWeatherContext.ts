import { DAY_MS, utcText } from '../../common/utcTime';
import { type Climatology, climateAt } from '../geo/climate/climatology';
import type { OceanCurrent } from '../geo/climate/oceanCurrents';
import { nameOfWaypoint, type RoutePoint } from '../planning/routes/alongRoute';
import { passagePointTag } from '../planning/routes/passagePoints';
import type { Passage, PassageMoment } from '../routing/passage/simulatePassage';
import type { WeatherHere } from '../weather/at/weatherAt';

interface RouteContext {
  /** Those of `pointsOfPassage`. */
  waypoints: readonly RoutePoint[];
  passage: Passage;
  /** Usual weather, for the part of the passage beyond the forecast. */
  climatology: Climatology | null;
  /** The ocean currents to mention. */
  currents?: readonly OceanCurrent[];
}

interface Sample {
  name: string;
  moment: PassageMoment;
}

const MAX_SAMPLES_PER_LEG = 8;

/** The boat's place and weather at each waypoint and at one to seven places between, depending on the leg's duration. */
function samplesOf({ waypoints, passage }: RouteContext): Sample[] {
  const { legs, moments, arrivalMs, firstLeg } = passage;
  const momentAt = (timeMs: number) => moments.find((moment) => moment.timeMs >= timeMs) ?? moments.at(-1);
  const samples = legs.flatMap(({ startMs, endMs }, i) => {
    const parts = Math.min(MAX_SAMPLES_PER_LEG, Math.max(2, Math.ceil((endMs - startMs) / DAY_MS)));
    return Array.from({ length: parts }, (_, part) => ({
      name:
        part === 0
          ? nameOfWaypoint(waypoints, i)
          : `Leg ${firstLeg + i + 1}→${firstLeg + i + 2}, ${Math.round((100 * part) / parts)} %`,
      moment: momentAt(startMs + ((endMs - startMs) * part) / parts),
    }));
  });
  return [...samples, { name: nameOfWaypoint(waypoints, legs.length), moment: momentAt(arrivalMs) }].flatMap(
    ({ name, moment }) => (moment ? [{ name, moment }] : []),
  );
}

function forecastText({ wind, sea, pressure, current }: WeatherHere): string {
  const gust = wind?.value.gust == null ? 'gusts unknown' : `gusts ${Math.round(wind.value.gust)}kts`;
  return [
    wind
      ? `wind ${Math.round(wind.value.speed)}kts from ${Math.round(wind.value.direction)}°, ${gust}`
      : 'wind unknown',
    pressure ? `press ${Math.round(pressure.value)}hPa` : 'pressure unknown',
    sea ? `waves ${sea.value.height.toFixed(1)}m${periodText(sea.value.period)}` : 'sea unknown',
    ...(sea?.value.swellHeight === undefined ? [] : [`swell ${sea.value.swellHeight.toFixed(1)}m`]),
    ...(current
      ? [`current ${current.value.velocity.toFixed(1)}kts towards ${Math.round(current.value.direction)}°`]
      : []),
  ].join(' | ');
}

const periodText = (seconds: number | undefined) =>
  seconds === undefined ? '' : ` every ${Math.round(seconds)}s`;

function climateText({ lat, lng, timeMs }: PassageMoment, climatology: Climatology | null): string {
  const month = new Date(timeMs).getUTCMonth() + 1;
  const usual = climatology && climateAt(climatology, lat, lng, month);
  if (!usual) return 'NO FORECAST, nothing known';
  const wind = `wind ${Math.round(usual.windSpeed)}kts from ${usual.windDirection}°`;
  return `NO FORECAST; usual in month ${month}: ${wind}, gales ${Math.round(usual.galesPercent)}%, waves ${usual.waveHeight.toFixed(1)}m, current ${usual.currentSpeed.toFixed(1)}kts`;
}

const currentText = ({ name, speed, months }: OceanCurrent) =>
  `${name}: ${speed} kts (${months ? `months ${months.join(',')}` : 'year-round'})`;

/** The passage for a language model's prompt: the legs, the currents, and the weather at each place when the boat is there. */
export function buildRouteWeatherContext(context: RouteContext): string {
  const { waypoints, passage, climatology, currents = [] } = context;
  return [
    '## Route Weather Analysis Context',
    '',
    '### Legs',
    ...passage.legs.map(
      ({ distanceNm }, i) =>
        `${nameOfWaypoint(waypoints, i)} → ${nameOfWaypoint(waypoints, i + 1)}: ${distanceNm.toFixed(0)} NM`,
    ),
    `Total: ${passage.distanceNm.toFixed(0)} NM | Departure ${utcText(passage.departureMs)} UTC | Arrival ${utcText(passage.arrivalMs)} UTC`,
    ...(currents.length > 0 ? ['', '### Nearby Currents', ...currents.map(currentText)] : []),
    '',
    '### Weather that the boat meets, where and when she is there',
    ...samplesOf(context).map(({ name, moment }) => {
      const { lat, lng, timeMs, weather } = moment;
      const tag = passagePointTag(name, lat, lng);
      const isKnown = weather.wind || weather.sea;
      const text = isKnown ? forecastText(weather) : climateText(moment, climatology);
      return `**${name}**${tag} (${lat.toFixed(2)}, ${lng.toFixed(2)}) ${utcText(timeMs)} UTC: ${text}`;
    }),
  ].join('\n');
}
