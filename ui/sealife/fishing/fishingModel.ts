import { RAD } from '../../../common/angles';
import type { Text } from '../../core/i18n/texts';
import { fishSpecies as names } from './fishingTexts';

type Range = readonly [low: number, high: number];

export interface FishingSpecies {
  id: string;
  label: Text;
  scientificName: string;
  /** In the World Register of Marine Species. */
  aphiaID: number;
  /** °C, and how fast it thins out beyond them. */
  sstOptimum: Range;
  sstTolerance: number;
  /** mg/m³ */
  chlOptimum: Range;
  /** Metres. */
  depthRange: Range;
  /** The first and the last month of its season north of the equator. */
  season: Range;
  lunarBias: 'full' | 'new' | 'quarter' | 'any';
  /** How much it gains from fronts, and suffers from heatwaves: 0 to 1. */
  frontSensitivity: number;
}

/** Of two that score the same the first stands first. */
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

/** What is known of a place on a day; null where it isn't. */
export interface FishingEnvironment {
  lat: number;
  /** When that was "today". */
  gatheredMs: number;
  /** 1 to 12. */
  month: number;
  /** 0 at new moon, 0.5 at full moon. */
  moonPhase: number;
  sstC: number | null;
  chlMgM3: number | null;
  depthM: number | null;
  /** Of the sea's height against the usual, and how steep it is: metres a kilometre. */
  sshM: number | null;
  sshGradientMperKm: number | null;
  mhwCategory: number | null;
  /** Whether a species, by its id, was ever recorded within some 300 miles. One that isn't in it isn't known. */
  recorded: ReadonlyMap<string, boolean>;
}

export type FishingDriver =
  'sst' | 'sstHostile' | 'chl' | 'depth' | 'season' | 'moon' | 'sshFront' | 'mhwHostile' | 'mhwEdge';

export interface FishingSpeciesScore {
  species: FishingSpecies;
  /** 0 to 1; null without the water's temperature, and where the species isn't recorded. */
  score: number | null;
  isRecorded: boolean | null;
  /** What helps or hurts. */
  drivers: readonly FishingDriver[];
}

/** 1 within the band, less with the distance from it. */
export function optimumBandScore(value: number, [low, high]: Range, width: number): number {
  const off = Math.max(low - value, value - high, 0);
  return Math.exp(-(off ** 2) / (2 * width ** 2));
}

export function depthFactor(depthM: number, [shallow, deep]: Range): number {
  if (depthM < shallow) return Math.max(0, 1 - (shallow - depthM) / Math.max(5, 0.25 * (deep - shallow)));
  return Math.max(0, 1 - Math.max(0, depthM - deep) / Math.max(50, 0.5 * (deep - shallow)));
}

export function lunarFactor(phase: number, bias: FishingSpecies['lunarBias']): number {
  if (bias === 'any') return 0.5;
  const off = {
    new: Math.min(phase, 1 - phase),
    full: Math.abs(phase - 0.5),
    quarter: Math.min(Math.abs(phase - 0.25), Math.abs(phase - 0.75)),
  }[bias];
  return 1 - Math.min(1, 4 * off);
}

/** South of the equator the seasons lie six months later. */
export function isInSeason({ season: [first, last] }: FishingSpecies, month: number, lat: number): boolean {
  const northern = lat < 0 ? ((month + 5) % 12) + 1 : month;
  return northern >= first && northern <= last;
}

const OUT_OF_SEASON = 0.2;
/** Metres a kilometre from which a slope of the sea is a front, and from which it counts in full. */
export const LEAST_FRONT = 0.0002;
const FULL_FRONT = 0.002;
/** Where the water suits a species less, it hardly lives there, however good all else is. */
const LIVEABLE_SST = 0.5;
const HEAT_TERMS = [0, 0.05, 0, -0.1, -0.18];

/** What isn't known leaves the sum: it neither helps nor hurts. */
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
  let [sum, whole] = [0, 0];
  for (const [name, weight] of Object.entries(weights) as [keyof typeof weights, number][]) {
    const factor = factors[name];
    if (factor === null) continue;
    sum += weight * factor;
    whole += weight;
  }
  const gradient = sshGradientMperKm ?? 0;
  const front = gradient > LEAST_FRONT ? Math.min(1, gradient / FULL_FRONT) * species.frontSensitivity : 0;
  const heat = (HEAT_TERMS[mhwCategory ?? 0] ?? 0) * (0.5 + 0.5 * species.frontSensitivity);
  const liveable = Math.min(1, factors.sst / LIVEABLE_SST);
  const driven: readonly [FishingDriver, boolean][] = [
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
    score: liveable * Math.max(0, Math.min(1, sum / whole + 0.12 * front + heat)),
    isRecorded,
    drivers: driven.flatMap(([driver, counts]) => (counts ? driver : [])),
  };
}

/** The best first, those without a score last. An empty filter keeps all. */
export function scoreAllSpecies(place: FishingEnvironment, filter: readonly string[]): FishingSpeciesScore[] {
  return FISHING_SPECIES.filter(({ id }) => filter.length === 0 || filter.includes(id))
    .map((species) => scoreSpeciesAtCell(species, place))
    .sort((a, b) => (b.score ?? -1) - (a.score ?? -1));
}

/** Days from one new moon to the next, and one of them. */
const SYNODIC_DAYS = 29.530589;
const NEW_MOON_MS = Date.UTC(2000, 0, 6, 18, 14);

/** 0 at new moon, 0.5 at full moon. */
export function moonPhaseFraction(timeMs: number): number {
  const moons = (timeMs - NEW_MOON_MS) / 86_400_000 / SYNODIC_DAYS;
  return moons - Math.floor(moons);
}

const KM_PER_DEG = 111;
/** How far off the sea's height is taken for its slope. */
export const SLOPE_DEG = 0.25;

/** Of the heights north, south, east and west of a place. */
export function slopeOf(lat: number, [north, south, east, west]: readonly (number | null)[]): number | null {
  if (north == null || south == null || east == null || west == null) return null;
  const span = 2 * SLOPE_DEG * KM_PER_DEG;
  return Math.hypot((north - south) / span, (east - west) / (span * Math.cos(lat * RAD)));
}
