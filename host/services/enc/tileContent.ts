import { ENC_MAX_FEATURES_PER_TILE, OVERHEAD } from '../../../common/encClasses';
import { type Spot, withoutOverlaps } from '../../../common/withoutOverlaps';

// Decides what a vector tile of a chart contains: which symbols and soundings have room, and what a full tile leaves out.
// Codes such as LNDARE are object classes of S-57, the format of electronic charts. `encNames.ts` has their names.

export const TILE_PX = 256;

export const sizeInPx = (shareOfWorld: number, zoom: number) => shareOfWorld * TILE_PX * 2 ** zoom;

/** Land smaller than this is drawn as a dot, so that it doesn't vanish. */
export const SMALLEST_LAND_PX = 3;
const ISLET_GAP_PX = 4;

/** Minimum distance between two soundings. */
const GAP_X_PX = 28;
const GAP_Y_PX = 16;

/** Minimum distance between two marks or dangers. From `ALL_MARKS_FROM_ZOOM` on all are drawn, even if they overlap. */
const MARK_GAP_PX = 8;
const ALL_MARKS_FROM_ZOOM = 13;

/** From this zoom on similar objects aren't merged: there are few in a tile, and each keeps its own name. */
const UNMERGED_FROM_ZOOM = 13;

export type Tags = Record<string, string | number>;

export type TileFeature = { tags: Tags } & (
  | { type: 1; geometry: [number, number][] }
  | { type: 2 | 3; geometry: [number, number][][] }
);

/** A symbol or sounding. Its position is in shares of the world's width. */
export interface Place extends Spot {
  tags: Tags;
  fromZoom: number;
  /** Only for islets: their size. An islet that is large enough at a zoom is drawn as an area there. */
  size?: number;
  /** Of a sounding or danger, in metres: where two overlap, the shallower is shown. Null for other objects. */
  depth: number | null;
}

const spotOf = ({ x, y }: Place) => `${x},${y}`;

/** Classes of marks, the most important first. Where marks overlap, the more important is shown. */
const MARKS = 'LIGHTS BOYISD BCNISD BOYCAR BCNCAR OFSPLF BOYSAW BCNSAW BOYLAT BCNLAT BOYSPP BCNSPP'.split(
  ' ',
);

function markRank({ tags }: Place): number {
  const index = MARKS.indexOf(String(tags._layer));
  return index < 0 ? MARKS.length : index;
}

/** The symbols and soundings to draw at a zoom. Soundings never hide a danger, because the sailor can switch them off. */
export function placesAt(zoom: number, places: readonly Place[], deepestZoom: number): Place[] {
  const px = 1 / (TILE_PX * 2 ** zoom);
  const candidates = places.filter((place) => place.fromZoom <= zoom);
  const islets = candidates.filter(
    ({ size }) => size !== undefined && sizeInPx(size, zoom) < SMALLEST_LAND_PX,
  );
  const marks = candidates
    .filter(({ size, depth }) => size === undefined && depth === null)
    .sort((a, b) => markRank(a) - markRank(b) || a.x - b.x || a.y - b.y);
  const depths = candidates
    .filter(({ depth }) => depth !== null)
    .sort((a, b) => (a.depth as number) - (b.depth as number) || a.x - b.x || a.y - b.y);
  const isLight = ({ tags }: Place) => tags._layer === 'LIGHTS';
  const isSounding = ({ tags }: Place) => tags._layer === 'SOUNDG';
  const withoutHidden = (group: Place[]) => {
    if (zoom >= ALL_MARKS_FROM_ZOOM) return group;
    const spots = new Set(withoutOverlaps(group, MARK_GAP_PX * px, MARK_GAP_PX * px).map(spotOf));
    return group.filter((place) => spots.has(spotOf(place))); // keeps all sectors of a light, which share one position
  };
  // The deepest tiles keep all soundings, because the page enlarges these tiles at higher zooms, where more soundings have room.
  const legible = zoom === deepestZoom ? depths : withoutOverlaps(depths, GAP_X_PX * px, GAP_Y_PX * px);
  return [
    ...withoutOverlaps(islets, ISLET_GAP_PX * px, ISLET_GAP_PX * px),
    ...withoutHidden(marks.filter(isLight)), // separate from the marks: a light has the position of its mark, and would hide it
    ...withoutHidden(marks.filter((mark) => !isLight(mark))),
    ...withoutHidden(depths.filter((place) => !isSounding(place))),
    ...legible.filter(isSounding),
  ];
}

/** Classes whose objects are merged if they have the same values of these attributes: a tile can have thousands. */
const MERGED_BY: Readonly<Record<string, readonly string[]>> = {
  LNDARE: [],
  COALNE: [],
  UNSARE: [],
  SLCONS: [],
  DEPARE: ['DRVAL1', 'DRVAL2'],
  DRGARE: ['DRVAL1', 'DRVAL2'],
  DEPCNT: ['VALDCO'],
};

/** Merges objects that look the same into one, so that land and depths always fit into a tile. */
function mergeSimilar(features: readonly TileFeature[]): TileFeature[] {
  const groups = new Map<string, TileFeature>();
  const unmerged: TileFeature[] = [];
  for (const feature of features) {
    const attributes = MERGED_BY[String(feature.tags._layer)];
    if (!attributes) {
      unmerged.push(feature);
      continue;
    }
    const present = attributes.filter((name) => feature.tags[name] !== undefined);
    const tags = Object.fromEntries(['_layer', ...present].map((name) => [name, feature.tags[name]])) as Tags;
    const key = `${feature.type} ${JSON.stringify(tags)}`;
    const group = groups.get(key);
    if (group) for (const part of feature.geometry) (group.geometry as unknown[]).push(part);
    else groups.set(key, { ...feature, tags, geometry: [...feature.geometry] } as TileFeature);
  }
  return [...groups.values(), ...unmerged];
}

/** The most important classes, in order. A full tile drops all others first. */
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

/** Limits a tile to the number of objects that the page draws: land and depths first, then dangers, soundings last. */
export function limitFeatures(features: readonly TileFeature[], zoom: number): TileFeature[] {
  const candidates = zoom < UNMERGED_FROM_ZOOM ? mergeSimilar(features) : [...features];
  return candidates.sort((a, b) => rank(a) - rank(b)).slice(0, ENC_MAX_FEATURES_PER_TILE);
}
