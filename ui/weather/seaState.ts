import { RAD } from '../../common/angles';
import { KNOTS_PER_MPS } from '../../common/units';
import { defineTexts, type Text } from '../core/i18n/texts';
import type { DailyMarine } from '../core/net/forecastPoint';
import { type CrossSeaRisk, crossSeaOf } from './crossSea';
import type { WaveState } from './passage/weatherGrid';

/** Describes a sea: its state, steepness, energy and comfort. Heights are in metres, periods in seconds. */

const SEA_WATER_KG_PER_M3 = 1025;
const GRAVITY = 9.81;

/** The sea of a day or an hour, with the fields that comfort depends on. */
export type SeaConditions = Pick<
  DailyMarine,
  | 'waveHeight'
  | 'wavePeriod'
  | 'swellHeight'
  | 'swellPeriod'
  | 'swellDirection'
  | 'windWaveHeight'
  | 'windWaveDirection'
>;

/** Converts the waves of a weather grid to `SeaConditions`. */
export const seaOf = ({ height, ...parts }: WaveState): SeaConditions => ({
  waveHeight: height,
  wavePeriod: parts.period ?? null,
  swellHeight: parts.swellHeight ?? null,
  swellPeriod: parts.swellPeriod ?? null,
  swellDirection: parts.swellDirection ?? null,
  windWaveHeight: parts.windWaveHeight ?? null,
  windWaveDirection: parts.windWaveDirection ?? null,
});

/** Seas lower than this neither count as steep nor as breaking. */
export const STEEP_FROM_M = 2;
/**
 * Wave height divided by wavelength from which a sea is steep, and from which it breaks. A single wave breaks at one in seven, but
 * forecasts have the mean height of the highest third: in a sea of one in fifteen the highest waves break.
 */
const STEEP = 1 / 20;
const BREAKING = 1 / 15;

/** Wave height divided by wavelength, and what that means for a boat. A breaking sea is steep, too. */
export function waveSteepness(
  heightM: number,
  periodS: number,
): { steepness: number; wavelengthM: number; steep: boolean; breaking: boolean } {
  if (!(periodS > 0)) return { steepness: 0, wavelengthM: 0, steep: false, breaking: false };
  const length = (GRAVITY * periodS ** 2) / (2 * Math.PI);
  const steepness = heightM / length;
  const isFrom = (least: number) => heightM >= STEEP_FROM_M && steepness >= least;
  return {
    steepness: Math.round(steepness * 1000) / 1000,
    wavelengthM: Math.round(length),
    steep: isFrom(STEEP),
    breaking: isFrom(BREAKING),
  };
}

const tenth = (value: number) => Math.round(value * 10) / 10;

/** Energy in kilojoules per square metre of sea, for a significant wave height. */
export function waveEnergy(heightM: number): number {
  return tenth((SEA_WATER_KG_PER_M3 * GRAVITY * heightM ** 2) / 16 / 1000);
}

/** Power in kilowatts per metre of wave crest. */
export function wavePower(heightM: number, periodS: number): number {
  if (!(periodS > 0)) return 0;
  return tenth((SEA_WATER_KG_PER_M3 * GRAVITY ** 2 * heightM ** 2 * periodS) / (64 * Math.PI) / 1000);
}

/** Speed of a single wave. The group, and so its energy, travels at half of that. */
export function waveSpeedKn(periodS: number): number {
  return tenth(((GRAVITY * periodS) / (2 * Math.PI)) * KNOTS_PER_MPS);
}

const PERIODS: readonly [belowS: number, label: Text][] = [
  [5, ['Very short', 'Très courte']],
  [8, ['Short', 'Courte']],
  [12, ['Medium', 'Moyenne']],
  [16, ['Long', 'Longue']],
  [Number.POSITIVE_INFINITY, ['Very long', 'Très longue']],
];

/** A wave period in words, from "Very short" to "Very long". */
export function wavePeriodClass(periodS: number): Text {
  return PERIODS.find(([belowS]) => periodS < belowS)?.[1] as Text;
}

/** Colour of the angle between swell and wind waves. */
export function crossSeaAngleColor(angle: number): string {
  if (angle < 30) return '#4ade80';
  if (angle < 60) return '#fbbf24';
  return angle < 90 ? '#fb923c' : '#f87171';
}

interface SeaFaults {
  cross: CrossSeaRisk;
  steep: 'no' | 'steep' | 'breaking';
  /** A long, low swell without a cross sea is comfortable. */
  longSwell: boolean;
}

function seaFaults(sea: SeaConditions): SeaFaults {
  const cross = crossSeaOf(sea).risk;
  const { steep, breaking } = waveSteepness(sea.waveHeight ?? 0, sea.wavePeriod ?? 0);
  return {
    cross,
    steep: breaking ? 'breaking' : steep ? 'steep' : 'no',
    longSwell: (sea.swellPeriod ?? 0) >= 12 && (sea.swellHeight ?? 0) < 2 && cross === 'none',
  };
}

/** Comfort from 0 to 100, 100 being best. Unknown values subtract nothing. */
export function waveComfortScore(sea: SeaConditions): number {
  const height = sea.waveHeight ?? 0;
  const period = sea.wavePeriod ?? 0;
  const { cross, steep, longSwell } = seaFaults(sea);
  let score = 100 - Math.min(100, height <= 2 ? 10 * height : 20 + 20 * (height - 2));
  if (period > 0 && period < 8) score -= period < 6 ? 20 : 10;
  score -= { none: 0, moderate: 12, high: 25 }[cross];
  score -= { no: 0, steep: 8, breaking: 15 }[steep];
  if (longSwell) score += 5;
  return Math.max(0, Math.min(100, score));
}

export interface Comfort {
  label: Text;
  color: string;
}

type ComfortScale = readonly [from: number, label: Text, color: string][];

const RATINGS: ComfortScale = [
  [80, ['Excellent', 'Excellent'], '#4ade80'],
  [60, ['Good', 'Bon'], '#a3e635'],
  [40, ['Fair', 'Moyen'], '#fbbf24'],
  [20, ['Poor', 'Difficile'], '#fb923c'],
  [Number.NEGATIVE_INFINITY, ['Very poor', 'Très difficile'], '#f87171'],
];

const INDICES: ComfortScale = [
  [8.5, ['Excellent', 'Excellent'], '#4ade80'],
  [7, ['Good', 'Bon'], '#a3e635'],
  [5.5, ['Moderate', 'Modéré'], '#facc15'],
  [4, ['Uncomfortable', 'Inconfortable'], '#fb923c'],
  [2.5, ['Rough', 'Difficile'], '#f87171'],
  [Number.NEGATIVE_INFINITY, ['Severe', 'Très difficile'], '#ef4444'],
];

function comfortOn(scale: ComfortScale, value: number): Comfort {
  const [, label, color] = scale.find(([from]) => value >= from) ?? (scale.at(-1) as ComfortScale[number]);
  return { label, color };
}

/** Label and colour of a score from 0 to 100. */
export const comfortRating = (score: number) => comfortOn(RATINGS, score);

/** Label and colour of an index from 1 to 10. */
export const comfortLabel = (index: number) => comfortOn(INDICES, index);

/** Comfort from 1 to 10, 10 being best, from sea and wind; without a sea from the wind alone. */
export function comfortIndex(sea: SeaConditions | null, windKn: number): Comfort & { index: number } {
  let index = 10;
  if (sea) {
    const height = sea.waveHeight ?? 0;
    const period = sea.wavePeriod ?? 0;
    const { cross, steep, longSwell } = seaFaults(sea);
    index -= height <= 2 ? height : 2 + 1.2 * (height - 2);
    if (period > 0 && period < 9) index -= period < 5 ? 1.5 : period < 7 ? 0.8 : 0.3;
    index -= { none: 0, moderate: 0.7, high: 1.5 }[cross];
    index -= { no: 0, steep: 0.5, breaking: 1.2 }[steep];
    if (longSwell) index += 0.3;
  }
  if (windKn > 15) index -= windKn > 30 ? 2.5 : windKn > 25 ? 1.5 : windKn > 20 ? 0.8 : 0.3;
  const rounded = tenth(Math.max(1, Math.min(10, index)));
  return { index: rounded, ...comfortLabel(rounded) };
}

/** Apparent wind speed, in the unit of the other speeds. `angleDeg` is the true wind's angle off the bow. */
export function apparentWindSpeed(trueWind: number, angleDeg: number, boatSpeed: number): number {
  const angle = angleDeg * RAD;
  return Math.hypot(trueWind * Math.cos(angle) + boatSpeed, trueWind * Math.sin(angle));
}

/** Labels of the parts of a sea, for tooltips. */
export const waveDecompositionLabels = defineTexts({
  windWaves: ['Wind waves', 'Mer du vent'],
  swell: ['Swell', 'Houle'],
  swell2: ['Swell 2', 'Houle 2'],
  crossSea: ['Cross sea', 'Mer croisée'],
  highRisk: ['HIGH RISK', 'DANGER'],
  moderate: ['MODERATE', 'MODÉRÉ'],
  period: ['Period', 'Période'],
  peak: ['peak', 'pic'],
  energy: ['Energy', 'Énergie'],
  power: ['Power', 'Puissance'],
  waveSpeed: ['Wave speed', 'Vitesse des vagues'],
  comfort: ['Comfort', 'Confort'],
  total: ['Total sea', 'Mer totale'],
  waveDecomp: ['Wave Decomposition', 'Décomposition'],
  breakingRisk: ['Breaking risk', 'Risque déferlantes'],
  crossSeaDesc: [
    'Swell + wind waves from opposing directions',
    'Houle et mer du vent en directions opposées',
  ],
});
