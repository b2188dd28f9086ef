import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import { type Climatology, climateAt } from '../../geo/climate/climatology';
import { ROSE_SECTORS } from '../../geo/climate/windClimate';
import type { ZoneMonth } from '../../geo/climate/zoneMonth';
import { completeSeries, emptySeries, latticeAround, nodesOf } from './lattice';
import { type WeatherGrid, weatherGridFromSummary } from './weatherGrid';

const DAY_HOURS = 24;
const CLIMATE_STEP_DEG = 2;
const CLIMATE_DAYS = 60;

/** Hash noise: a pseudo-random number from 0 to 1, always the same for the same x. */
const noise = (x: number) => {
  const value = Math.sin(127.1 * x + 311.7) * 43_758.5453;
  return value - Math.floor(value);
};

/** Draws a wind from the month's wind rose. `draw`, from 0 to 1, chooses the sector by its frequency. */
function drawWind({ windRose, windDirection, windSpeed }: ZoneMonth, draw: number, jitterDeg: number) {
  const total = windRose.reduce((sum, { percent }) => sum + percent, 0);
  let cumulativePercent = 0;
  for (const { direction, percent, avgSpeed } of windRose) {
    cumulativePercent += percent;
    const sector = (ROSE_SECTORS as readonly string[]).indexOf(direction);
    if (cumulativePercent >= draw * total)
      return { direction: (sector * 45 + jitterDeg + 360) % 360, speed: avgSpeed };
  }
  return { direction: windDirection, speed: windSpeed };
}

/**
 * Synthetic weather with the climate of the month: wind and waves that vary over several days, and a steady current. Used for
 * departures beyond any forecast. Deterministic: the same passage and time always give the same weather.
 */
export async function buildClimateGrid(
  climatology: Climatology,
  path: readonly LatLng[],
  startMs: number,
): Promise<WeatherGrid> {
  const month = new Date(startMs).getUTCMonth() + 1;
  const lattice = latticeAround(path, CLIMATE_STEP_DEG);
  const nodes = nodesOf(lattice);
  const hours = CLIMATE_DAYS * DAY_HOURS;
  const field = () => emptySeries(hours * nodes.length);
  const windSpeed = field();
  const windDirection = field();
  const waveHeight = field();
  const waveDirection = field();
  const wavePeriod = field();
  const currentVelocity = field();
  const currentDirection = field();
  const breathe = breather();
  for (const [node, { lat, lng }] of nodes.entries()) {
    await breathe();
    const zone = climateAt(climatology, lat, lng, month);
    if (!zone) continue;
    const seed = Math.abs(lat * 1000 + lng * 7);
    for (let hour = 0; hour < hours; hour++) {
      const day = hour / DAY_HOURS;
      // The weather varies over four days, a week and a day. The seed shifts the first two cycles from place to place.
      const fourDayCycle = Math.sin((2 * Math.PI * day) / 4.2 + 0.1 * seed);
      const weekCycle = 0.4 * Math.sin((2 * Math.PI * day) / 7.3 + 0.3 * seed);
      const dayCycle = 0.1 * Math.sin((2 * Math.PI * (hour % DAY_HOURS)) / DAY_HOURS - Math.PI / 2);
      const drawNumber = Math.floor(100 * seed + hour / 6);
      const sampledWind = drawWind(zone, (drawNumber % 1000) / 1000, ((drawNumber * 7.3) % 40) - 20);
      const isCalm = noise(seed + 13.7 * hour) < zone.calmsPercent / 100;
      const isGale = noise(seed + 31.3 * hour) < zone.galesPercent / 100 && fourDayCycle > 0.3;
      let speed = isCalm
        ? 2 * noise(seed + 3.3 * hour)
        : Math.max(0.5, sampledWind.speed * (1 + 0.2 * (fourDayCycle + weekCycle) + dayCycle));
      if (isGale) speed *= 1.4 + 0.3 * noise(seed + hour);
      const height =
        zone.waveHeight * (1 + 0.15 * (0.8 * fourDayCycle + 0.5 * weekCycle)) * (isGale ? 1.3 : 1);
      const index = hour * nodes.length + node;
      windSpeed[index] = speed;
      windDirection[index] = sampledWind.direction;
      waveHeight[index] = Math.max(0.2, height);
      waveDirection[index] = (sampledWind.direction + 10) % 360;
      wavePeriod[index] = Math.max(3, 4.5 * Math.sqrt(Math.max(0.2, height)));
      currentVelocity[index] = zone.currentSpeed;
      currentDirection[index] = zone.currentDirection;
    }
  }
  const times = Float64Array.from({ length: hours }, (_, hour) => startMs + hour * HOUR_MS);
  const wind = { windSpeed, windDirection };
  const sea = { waveHeight, waveDirection, wavePeriod, currentVelocity, currentDirection };
  const series = { ...wind, ...sea };
  await completeSeries(lattice, times, series);
  return weatherGridFromSummary({ ...lattice, times, series });
}
