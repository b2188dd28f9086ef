import type { Text } from '../../core/i18n/texts';
import { isSunUp } from '../../geo/time/sun';
import { type RoutedRoute, type RoutePoint, trackOf } from '../isochroneResult';

/** The conditions that make a passage difficult. */
export interface PassageConditions {
  maxWindKts: number;
  closeHauledPct: number;
  nightPct: number;
  maxWaveHeight: number;
  avgWavePeriod: number;
}

/** Names of the difficulties 1 to 5. */
export const DIFFICULTY_NAMES: readonly Text[] = [
  ['Easy', 'Facile'],
  ['Moderate', 'Modérée'],
  ['Challenging', 'Exigeante'],
  ['Difficult', 'Difficile'],
  ['Extreme', 'Extrême'],
];

/** Points for values above a threshold, the highest threshold first. */
type Steps = readonly (readonly [above: number, points: number])[];

const WIND: Steps = [
  [35, 2],
  [25, 1.5],
  [18, 0.8],
  [12, 0.3],
];
const WAVES: Steps = [
  [4, 1.5],
  [2.5, 1],
  [1.5, 0.5],
];

const pointsFor = (value: number, steps: Steps) => steps.find(([above]) => value > above)?.[1] ?? 0;

/** Difficulty of a passage, from 1 (easy) to 5 (extreme). */
export function passageDifficulty(conditions: PassageConditions): number {
  const { maxWindKts, maxWaveHeight, avgWavePeriod } = conditions;
  // Seconds of period for each metre of height: the fewer, the steeper the waves.
  const periodPerMetre = avgWavePeriod > 0 && maxWaveHeight > 0.5 ? avgWavePeriod / maxWaveHeight : 10;
  const points =
    pointsFor(maxWindKts, WIND) +
    pointsFor(maxWaveHeight, WAVES) +
    conditions.closeHauledPct / 100 +
    conditions.nightPct / 200 +
    (periodPerMetre < 2.5 ? 0.8 : periodPerMetre < 4 ? 0.3 : 0);
  return Math.min(5, Math.max(1, Math.round(points + 1)));
}

const isAtNight = ({ lat, lng, time }: RoutePoint) => !isSunUp(lat, lng, time);

/** Difficulty of a route, from 1 to 5. */
export function routeDifficulty(route: RoutedRoute): number {
  const { maxWind, maxWave, comfortScore } = route;
  const points = trackOf(route);
  const share = (holds: (point: RoutePoint) => boolean) =>
    points.length > 0 ? (100 * points.filter(holds).length) / points.length : 0;
  const heights = points.flatMap(({ waveHeight }) => waveHeight || []);
  const meanHeight = heights.reduce((sum, height) => sum + height, 0) / Math.max(1, heights.length);
  return passageDifficulty({
    maxWindKts: maxWind,
    maxWaveHeight: maxWave,
    closeHauledPct: share(({ twa }) => Math.abs(twa) < 45),
    nightPct: share(isAtNight),
    // Routes have no wave period, so it is estimated: a comfortable sea has long waves.
    avgWavePeriod: meanHeight * (comfortScore > 70 ? 5 : 3),
  });
}
