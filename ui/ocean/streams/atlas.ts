import { directionOf, RAD } from '../../../common/angles';
import type { LatLng } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';
import { loadOnce } from '../../core/loadOnce';
import type { Current } from '../../weather/passage/weatherGrid';
import { atlas as texts } from '../oceanTexts';
import { MEAN_TIDE_H, SHOM_TIDAL_STATIONS, streamInTide } from './shomCurrentService';

/** Rate in knots and set in degrees true. */
type Stream = readonly [rate: number, direction: number];

/** A place of the tidal-stream atlas: its streams are tabulated by the hour from high water at a reference port. */
export interface TidalStreamAtlasPoint extends LatLng {
  name: string;
  zone: string;
  /** The reference port. */
  ref: string;
  /** Position of the reference port. */
  refAt: readonly [lat: number, lng: number];
  source: string | Text;
  /** At mean springs ("vives-eaux"), one for each hour from six before high water to six after it. */
  ve: readonly Stream[];
  /** At mean neaps ("mortes-eaux"). */
  me?: readonly Stream[];
}

/** Index of the hour of high water in `ve` and `me`. */
export const HIGH_WATER_COLUMN = 6;
/** Range of a mean neap tide at Brest, relative to mean springs. */
const NEAP_PART = 0.46;

/**
 * The stream at a whole hour from high water, interpolated between neaps and springs; `strength` is 1 at mean
 * springs. Null if the table has no value for the hour.
 */
export function streamOfTide(
  { ve, me }: Pick<TidalStreamAtlasPoint, 've' | 'me'>,
  hour: number,
  strength: number,
): Current | null {
  const springs = ve[hour + HIGH_WATER_COLUMN];
  const neaps = me?.[hour + HIGH_WATER_COLUMN] ?? springs;
  if (!springs || !neaps) return null;
  const part = Math.max(0, (strength - NEAP_PART) / (1 - NEAP_PART));
  const componentOf = ([rate, direction]: Stream, axis: (rad: number) => number) =>
    rate * axis(direction * RAD);
  const interpolated = (axis: (rad: number) => number) => {
    const atNeaps = componentOf(neaps, axis);
    return atNeaps + part * (componentOf(springs, axis) - atNeaps);
  };
  const north = interpolated(Math.cos);
  const east = interpolated(Math.sin);
  return { velocity: Math.hypot(north, east), direction: directionOf(east, north) };
}

/** The reference port whose tide the page predicts itself, without the tide service. */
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

/** Loads all places of the atlas. */
export const loadTidalStreamAtlas = loadOnce(async (): Promise<readonly TidalStreamAtlasPoint[]> => {
  const { default: stations } = await import('../../../data/tidalStreams.json');
  return [...FRENCH, ...(stations as unknown as TidalStreamAtlasPoint[])];
});

/** Colours by rate. `below` is the upper bound in knots. */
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
