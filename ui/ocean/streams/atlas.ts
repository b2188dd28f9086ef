import { directionOf, RAD } from '../../../common/angles';
import type { LatLng } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';
import type { Current } from '../../weather/passage/weatherGrid';
import { atlas as texts } from '../oceanTexts';
import { SHOM_TIDAL_STATIONS, streamInTide } from './shomCurrentService';

/** Knots, and degrees true that the water sets towards. */
type Stream = readonly [rate: number, direction: number];

/** A place whose stream is known by the hours from high water at a port. */
export interface TidalStreamAtlasPoint extends LatLng {
  name: string;
  zone: string;
  /** The port whose high water the hours count from. */
  ref: string;
  /** Where that is. */
  refAt: readonly [lat: number, lng: number];
  source: string | Text;
  /** At mean springs, from six hours before high water to six hours after it. */
  ve: readonly Stream[];
  /** At mean neaps. */
  me?: readonly Stream[];
}

export const HIGH_WATER_COLUMN = 6;
const MEAN_TIDE_H = 12.4206;
/** The range of a neap tide at Brest as a part of that of springs. */
const NEAP_PART = 0.46;

/** What a place's stream does at an hour from high water; `strength` is 1 at mean springs. Null where the table has a gap. */
export function streamOfTide(
  { ve, me }: Pick<TidalStreamAtlasPoint, 've' | 'me'>,
  hour: number,
  strength: number,
): Current | null {
  const springs = ve[hour + HIGH_WATER_COLUMN];
  const neaps = me?.[hour + HIGH_WATER_COLUMN] ?? springs;
  if (!springs || !neaps) return null;
  const part = Math.max(0, (strength - NEAP_PART) / (1 - NEAP_PART));
  const between = (towards: (rad: number) => number) => {
    const [atSprings, atNeaps] = [springs, neaps].map(([rate, direction]) => rate * towards(direction * RAD));
    return (atNeaps as number) + part * ((atSprings as number) - (atNeaps as number));
  };
  const [north, east] = [between(Math.cos), between(Math.sin)];
  return { velocity: Math.hypot(north, east), direction: directionOf(east, north) };
}

/** Its tide is known without the tide service. */
export const BREST = 'Brest';

const FRENCH: readonly TidalStreamAtlasPoint[] = SHOM_TIDAL_STATIONS.map((site) => {
  const table = (strength: number) =>
    Array.from({ length: 13 }, (_, column): Stream => {
      const { speed, direction } = streamInTide(site, (column - HIGH_WATER_COLUMN) / MEAN_TIDE_H, strength);
      return [Math.round(speed * 10) / 10, direction];
    });
  const { name, lat, lng } = site;
  return {
    name,
    lat,
    lng,
    zone: 'France',
    ref: BREST,
    refAt: [48.383, -4.495],
    source: texts.frenchSource,
    ve: table(1),
    me: table(NEAP_PART),
  };
});

let loading: Promise<readonly TidalStreamAtlasPoint[]> | undefined;

/** All places of the atlas. After a failure the next call tries again. */
export function loadTidalStreamAtlas(): Promise<readonly TidalStreamAtlasPoint[]> {
  loading ??= import('../../../data/tidalStreams.json').then(
    ({ default: stations }) => [...FRENCH, ...(stations as unknown as TidalStreamAtlasPoint[])],
    (error: unknown) => {
      loading = undefined;
      throw error;
    },
  );
  return loading;
}

/** Where each colour ends, in knots. */
export const STREAM_BANDS = [
  { below: 0.5, colour: '#94a3b8' },
  { below: 1, colour: '#22c55e' },
  { below: 2, colour: '#eab308' },
  { below: 3, colour: '#f59e0b' },
  { below: 5, colour: '#ef4444' },
  { below: Number.POSITIVE_INFINITY, colour: '#dc2626' },
];

export const tidalStreamSpeedColor = (rate: number) =>
  STREAM_BANDS.find(({ below }) => rate < below)?.colour ?? '#dc2626';
