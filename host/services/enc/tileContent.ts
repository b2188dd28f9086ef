import { ENC_MAX_FEATURES_PER_TILE, OVERHEAD } from '../../../common/encClasses';
import { type Spot, withoutOverlaps } from '../../../common/withoutOverlaps';

export const TILE_PX = 256;

export const sizeInPx = (shareOfWorld: number, zoom: number) => shareOfWorld * TILE_PX * 2 ** zoom;

/** Land becomes a dot before it vanishes. */
export const SMALLEST_LAND_PX = 3;
const ISLET_GAP_PX = 4;

/** A sounding takes so much room. */
const GAP_X_PX = 28;
const GAP_Y_PX = 16;

/** Far out, the marks of a channel cover one another, and so do the rocks of a reef. */
const MARK_GAP_PX = 8;
const ALL_MARKS_FROM_ZOOM = 13;

/** From here on each object has a name of its own to tell, and a tile holds few. */
const ALL_APART_FROM_ZOOM = 13;

export type Tags = Record<string, string | number>;

export type TileFeature = { tags: Tags } & (
  | { type: 1; geometry: [number, number][] }
  | { type: 2 | 3; geometry: [number, number][][] }
);

/** Something that stands at one place, on the world that is 1 wide. */
export interface Place extends Spot {
  tags: Tags;
  fromZoom: number;
  /** For an islet: it is drawn as an area once that is large enough. */
  size?: number;
  /** Metres; of two places that would cover one another the shallower is shown. Null for other things. */
  depth: number | null;
}

const spotOf = ({ x, y }: Place) => `${x},${y}`;

/** Which marks matter most where there isn't room for all. */
const MARKS = 'LIGHTS BOYISD BCNISD BOYCAR BCNCAR OFSPLF BOYSAW BCNSAW BOYLAT BCNLAT BOYSPP BCNSPP'.split(
  ' ',
);

const markRank = ({ tags }: Place) =>
  (MARKS.indexOf(String(tags._layer)) + MARKS.length) % (MARKS.length + 1);

/**
 * The places that show at a zoom; of those that would cover one another the shallowest. No sounding takes a danger's place:
 * the sailor may have switched soundings off.
 */
export function placesAt(zoom: number, places: readonly Place[], deepestZoom: number): Place[] {
  const px = 1 / (TILE_PX * 2 ** zoom);
  const shown = places.filter((place) => place.fromZoom <= zoom);
  const islets = shown.filter(({ size }) => size !== undefined && sizeInPx(size, zoom) < SMALLEST_LAND_PX);
  const marks = shown
    .filter(({ size, depth }) => size === undefined && depth === null)
    .sort((a, b) => markRank(a) - markRank(b) || a.x - b.x || a.y - b.y);
  const depths = shown
    .filter(({ depth }) => depth !== null)
    .sort((a, b) => (a.depth as number) - (b.depth as number) || a.x - b.x || a.y - b.y);
  const isLight = ({ tags }: Place) => tags._layer === 'LIGHTS';
  const isSounding = ({ tags }: Place) => tags._layer === 'SOUNDG';
  const apart = (some: Place[]) => {
    if (zoom >= ALL_MARKS_FROM_ZOOM) return some;
    const spots = new Set(withoutOverlaps(some, MARK_GAP_PX * px, MARK_GAP_PX * px).map(spotOf));
    return some.filter((place) => spots.has(spotOf(place))); // the sectors of a light stand at one spot, and all count
  };
  const legible = zoom === deepestZoom ? depths : withoutOverlaps(depths, GAP_X_PX * px, GAP_Y_PX * px);
  return [
    ...withoutOverlaps(islets, ISLET_GAP_PX * px, ISLET_GAP_PX * px),
    ...apart(marks.filter(isLight)), // a light stands on its mark
    ...apart(marks.filter((mark) => !isLight(mark))),
    ...apart(depths.filter((place) => !isSounding(place))),
    ...legible.filter(isSounding),
  ];
}

/** Classes whose objects are drawn alike when these attributes are: a tile of many cells has thousands of them. */
const ALIKE_BY: Readonly<Record<string, readonly string[]>> = {
  LNDARE: [],
  COALNE: [],
  UNSARE: [],
  SLCONS: [],
  DEPARE: ['DRVAL1', 'DRVAL2'],
  DRGARE: ['DRVAL1', 'DRVAL2'],
  DEPCNT: ['VALDCO'],
};

/** Lays objects that look alike together, so that land and depths always fit. */
function joined(features: readonly TileFeature[]): TileFeature[] {
  const groups = new Map<string, TileFeature>();
  const apart: TileFeature[] = [];
  for (const feature of features) {
    const by = ALIKE_BY[String(feature.tags._layer)];
    if (!by) {
      apart.push(feature);
      continue;
    }
    const known = by.filter((name) => feature.tags[name] !== undefined);
    const tags = Object.fromEntries(['_layer', ...known].map((name) => [name, feature.tags[name]])) as Tags;
    const key = `${feature.type} ${JSON.stringify(tags)}`;
    const group = groups.get(key);
    if (group) for (const part of feature.geometry) (group.geometry as unknown[]).push(part);
    else groups.set(key, { ...feature, tags, geometry: [...feature.geometry] } as TileFeature);
  }
  return [...groups.values(), ...apart];
}

/** What a full tile drops last comes first. */
const RANKS = [
  'LNDARE',
  'DEPARE',
  'DRGARE',
  'UNSARE',
  'FLODOC',
  'WRECKS',
  'OBSTRN',
  'UWTROC',
  'OFSPLF',
  'PILPNT',
  'PYLONS',
  'FSHFAC',
  'MARCUL',
  ...OVERHEAD,
  'LIGHTS',
  'COALNE',
];

function rank({ tags }: TileFeature): number {
  if (tags._layer === 'SOUNDG') return RANKS.length + 1;
  const place = RANKS.indexOf(String(tags._layer));
  return place < 0 ? RANKS.length : place;
}

/** As much of a tile's objects as the page draws: land and depths first, then dangers, soundings last. */
export function whatFits(features: readonly TileFeature[], zoom: number): TileFeature[] {
  const all = zoom < ALL_APART_FROM_ZOOM ? joined(features) : [...features];
  return all.sort((a, b) => rank(a) - rank(b)).slice(0, ENC_MAX_FEATURES_PER_TILE);
}
