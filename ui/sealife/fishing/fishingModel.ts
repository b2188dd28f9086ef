import { RAD } from '../../../common/angles';
import type { Text } from '../../core/i18n/texts';
import { fishSpecies as names } from './fishingTexts';

type Range = readonly [low: number, high: number];

export interface FishingSpecies {
  id: string;
  label: Text;
  scientificName: string;
  /** Id in the World Register of Marine Species. */
  aphiaID: number;
  /** °C */
  sstOptimum: Range;
  /** Standard deviation, in °C, with which the score falls off outside the optimum. */
  sstTolerance: number;
  /** mg/m³ */
  chlOptimum: Range;
  /** Metres. */
  depthRange: Range;
  /** First and last month of the season, for the northern hemisphere. */
  season: Range;
  lunarBias: 'full' | 'new' | 'quarter' | 'any';
  /** How strongly ocean fronts and marine heatwaves change the score, from 0 to 1. */
  frontSensitivity: number;
}

/** The species that are scored. Their order decides between equal scores. */
export const FISHING_SPECIES: readonly FishingSpecies[] = [
  {
    id: 'tuna',
    label: names.tuna,
    scientificName: 'Thunnus thynnus',
    aphiaID: 127029,
    sstOptimum: [18, 24],
    sstTolerance: 3,
    chlOptimum: [0.2, 0.8],
    depthRange: [200, 2000],
    season: [6, 10],
    lunarBias: 'full',
    frontSensitivity: 1,
  },
  {
    id: 'mahi',
    label: names.mahi,
    scientificName: 'Coryphaena hippurus',
    aphiaID: 126846,
    sstOptimum: [23, 28],
    sstTolerance: 2,
    chlOptimum: [0.1, 0.5],
    depthRange: [50, 1000],
    season: [5, 11],
    lunarBias: 'any',
    frontSensitivity: 0.8,
  },
  {
    id: 'mackerel',
    label: names.mackerel,
    scientificName: 'Scomber scombrus',
    aphiaID: 127023,
    sstOptimum: [11, 17],
    sstTolerance: 2.5,
    chlOptimum: [0.8, 4],
    depthRange: [20, 200],
    season: [4, 10],
    lunarBias: 'any',
    frontSensitivity: 0.4,
  },
  {
    id: 'seabass',
    label: names.seabass,
    scientificName: 'Dicentrarchus labrax',
    aphiaID: 126975,
    sstOptimum: [13, 20],
    sstTolerance: 2,
    chlOptimum: [0.5, 3],
    depthRange: [5, 80],
    season: [3, 11],
    lunarBias: 'quarter',
    frontSensitivity: 0.3,
  },
  {
    id: 'bonito',
    label: names.bonito,
    scientificName: 'Sarda sarda',
    aphiaID: 127013,
    sstOptimum: [16, 22],
    sstTolerance: 2.5,
    chlOptimum: [0.2, 1],
    depthRange: [30, 500],
    season: [5, 10],
    lunarBias: 'full',
    frontSensitivity: 0.7,
  },
];

/** The conditions at a place on one day; null means unknown. */
export interface FishingEnvironment {
  lat: number;
  /** Time at which the data were gathered. */
  gatheredMs: number;
  /** 1 to 12. */
  month: number;
  /** 0 at new moon, 0.5 at full moon. */
  moonPhase: number;
  sstC: number | null;
  chlMgM3: number | null;
  depthM: number | null;
  /** Sea surface height anomaly. */
  sshM: number | null;
  /** Slope of the sea surface. A steep slope marks an ocean front, the boundary between two water masses. */
  sshGradientMperKm: number | null;
  /** Category of the marine heatwave, from 0 (none) to 4 (extreme). */
  mhwCategory: number | null;
  /** By species id: whether the species was ever recorded within some 300 miles. Missing if that is unknown. */
  recorded: ReadonlyMap<string, boolean>;
}

/** A reason for a high or low score. `mhwEdge` is a weak marine heatwave (category 1), as at the edge of a stronger one. */
export type FishingDriver =
  'sst' | 'sstHostile' | 'chl' | 'depth' | 'season' | 'moon' | 'sshFront' | 'mhwHostile' | 'mhwEdge';

export interface FishingSpeciesScore {
  species: FishingSpecies;
  /** 0 to 1; null without a water temperature, and where the species was never recorded. */
  score: number | null;
  /** Whether the species was ever recorded near the place; null while unknown. */
  isRecorded: boolean | null;
  drivers: readonly FishingDriver[];
}

/** Scores a value: 1 within the optimum band, with a Gaussian fall-off outside it. `width` is its standard deviation. */
export function optimumBandScore(value: number, [low, high]: Range, width: number): number {
  const distance = Math.max(low - value, value - high, 0);
  return Math.exp(-(distance ** 2) / (2 * width ** 2));
}

/** Scores a depth: 1 within the range, falling linearly to 0 outside it. */
export function depthFactor(depthM: number, [shallow, deep]: Range): number {
  if (depthM < shallow) return Math.max(0, 1 - (shallow - depthM) / Math.max(5, 0.25 * (deep - shallow)));
  return Math.max(0, 1 - Math.max(0, depthM - deep) / Math.max(50, 0.5 * (deep - shallow)));
}

/**
 * Scores a phase of the moon: 1 at the phase that a species prefers, falling to 0 a quarter of the cycle away. Always 0.5 for
 * a species without a preference.
 */
export function lunarFactor(phase: number, bias: FishingSpecies['lunarBias']): number {
  if (bias === 'any') return 0.5;
  const distance = {
    new: Math.min(phase, 1 - phase),
    full: Math.abs(phase - 0.5),
    quarter: Math.min(Math.abs(phase - 0.25), Math.abs(phase - 0.75)),
  }[bias];
  return 1 - Math.min(1, 4 * distance);
}

/** Whether a month is in season. South of the equator the seasons are six months later. */
export function isInSeason({ season: [first, last] }: FishingSpecies, month: number, lat: number): boolean {
  const northern = lat < 0 ? ((month + 5) % 12) + 1 : month;
  return northern >= first && northern <= last;
}

/** Season factor outside the season; in season it is 1. */
const OUT_OF_SEASON = 0.2;
/** Minimum slope of the sea surface, in m/km, that counts as an ocean front. */
export const MIN_FRONT = 0.0002;
/** Slope from which a front has its full effect. */
const FULL_FRONT = 0.002;
/** A lower temperature factor than this lowers the whole score: no plankton makes up for water that a fish can't live in. */
const LIVEABLE_SST = 0.5;
/** Terms that a marine heatwave adds to the score, by its category from 0 (none) to 4 (extreme). */
const HEAT_TERMS = [0, 0.05, 0, -0.1, -0.18];

/** Scores one species by the weighted mean of the known factors. Unknown ones are left out of the mean. */
export function scoreSpeciesAtCell(species: FishingSpecies, place: FishingEnvironment): FishingSpeciesScore {
  const { sstC, chlMgM3, depthM, sshGradientMperKm, mhwCategory } = place;
  const isRecorded = place.recorded.get(species.id) ?? null;
  if (sstC === null || isRecorded === false) return { species, score: null, isRecorded, drivers: [] };
  const [low, high] = species.chlOptimum;
  const season = isInSeason(species, place.month, place.lat);
  const factors = {
    sst: optimumBandScore(sstC, species.sstOptimum, species.sstTolerance),
    chl: chlMgM3 === null ? null : optimumBandScore(chlMgM3, species.chlOptimum, 0.8 * (high - low) + 0.3),
    depth: depthM === null ? null : depthFactor(depthM, species.depthRange),
    season: season ? 1 : OUT_OF_SEASON,
    moon: lunarFactor(place.moonPhase, species.lunarBias),
  };
  const weights = { sst: 0.35, chl: 0.2, depth: 0.15, season: 0.2, moon: 0.1 };
  let sum = 0;
  let totalWeight = 0;
  for (const [name, weight] of Object.entries(weights) as [keyof typeof weights, number][]) {
    const factor = factors[name];
    if (factor === null) continue;
    sum += weight * factor;
    totalWeight += weight;
  }
  const gradient = sshGradientMperKm ?? 0;
  const front = gradient > MIN_FRONT ? Math.min(1, gradient / FULL_FRONT) * species.frontSensitivity : 0;
  const heat = (HEAT_TERMS[mhwCategory ?? 0] ?? 0) * (0.5 + 0.5 * species.frontSensitivity);
  const liveable = Math.min(1, factors.sst / LIVEABLE_SST);
  const driverRules: readonly [FishingDriver, boolean][] = [
    ['sst', factors.sst > 0.8],
    ['sstHostile', liveable < 0.5],
    ['chl', (factors.chl ?? 0) > 0.7],
    ['depth', (factors.depth ?? 0) > 0.8],
    ['season', season],
    ['moon', factors.moon > 0.7],
    ['sshFront', front > 0.3],
    ['mhwHostile', (mhwCategory ?? 0) >= 3],
    ['mhwEdge', mhwCategory === 1],
  ];
  return {
    species,
    score: liveable * Math.max(0, Math.min(1, sum / totalWeight + 0.12 * front + heat)),
    isRecorded,
    drivers: driverRules.flatMap(([driver, applies]) => (applies ? driver : [])),
  };
}

/** Species known to live at the place come first, then those that may live there, then those without a score. */
const rankOf = ({ score, isRecorded }: FishingSpeciesScore) => (score === null ? 2 : isRecorded ? 0 : 1);

/** Scores the species of a filter (an empty one means all), the best of each rank first. */
export function scoreAllSpecies(place: FishingEnvironment, filter: readonly string[]): FishingSpeciesScore[] {
  return FISHING_SPECIES.filter(({ id }) => filter.length === 0 || filter.includes(id))
    .map((species) => scoreSpeciesAtCell(species, place))
    .sort((a, b) => rankOf(a) - rankOf(b) || (b.score ?? 0) - (a.score ?? 0));
}

/** Mean time from one new moon to the next. */
const SYNODIC_DAYS = 29.530589;
/** A new moon to count from. */
const NEW_MOON_MS = Date.UTC(2000, 0, 6, 18, 14);

/** The moon's phase: 0 at new moon, 0.5 at full moon. */
export function moonPhaseFraction(timeMs: number): number {
  const moons = (timeMs - NEW_MOON_MS) / 86_400_000 / SYNODIC_DAYS;
  return moons - Math.floor(moons);
}

const KM_PER_DEG = 111;
/** Distance from a place at which heights are taken to work out the slope. */
export const SLOPE_DEG = 0.25;

/** Slope in m/km, from the heights north, south, east and west of a place; null when one is missing. */
export function slopeOf(lat: number, [north, south, east, west]: readonly (number | null)[]): number | null {
  if (north == null || south == null || east == null || west == null) return null;
  const span = 2 * SLOPE_DEG * KM_PER_DEG;
  return Math.hypot((north - south) / span, (east - west) / (span * Math.cos(lat * RAD)));
}
