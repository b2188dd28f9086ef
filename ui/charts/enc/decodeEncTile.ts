import { VectorTile } from '@mapbox/vector-tile';
import { PbfReader } from 'pbf';
import { ENC_LAYER, ENC_MAX_FEATURES_PER_TILE, HAS_SEAM } from '../../../common/encClasses';
import type { TileAddress } from '../../../common/mbtiles';
import type { Spot } from '../../../common/withoutOverlaps';
import type { EncColorPalette } from './portrayal/palettes';
import {
  type EncDepths,
  type EncFeatureStyle,
  type EncProperties,
  styleEncFeature,
} from './portrayal/styleEncFeature';

/** A chart object on a tile, and how it is drawn. */
export interface EncFeature {
  /** As in vector tiles: 1 is a point, 2 a line, 3 an area. */
  type: 0 | 1 | 2 | 3;
  /** The class in S-57, such as "LIGHTS". */
  objectClass: string;
  properties: EncProperties;
  /** Points, lines or rings, in pixels of the source tile. */
  geometry: readonly (readonly Spot[])[];
  style: EncFeatureStyle;
}

export interface EncDrawOptions extends EncDepths {
  palette: EncColorPalette;
  showSoundings: boolean;
  showContourLabels: boolean;
}

/** Width and height of a tile in pixels, before it is scaled to the resolution of the screen. */
export const ENC_TILE_SIZE = 256;

/**
 * Returns the visible objects of a vector tile, in drawing order. Throws if the bytes aren't a valid tile. In S-57 a sounding is
 * a SOUNDG, a depth contour a DEPCNT.
 */
export function decodeEncTile(bytes: Uint8Array, zoom: number, options: EncDrawOptions): EncFeature[] {
  const layer = new VectorTile(new PbfReader(bytes)).layers[ENC_LAYER];
  const features: EncFeature[] = [];
  for (let i = 0; i < Math.min(layer?.length ?? 0, ENC_MAX_FEATURES_PER_TILE); i++) {
    const feature = layer?.feature(i);
    const objectClass = String(feature?.properties._layer ?? '');
    if (!feature || !objectClass || (objectClass === 'SOUNDG' && !options.showSoundings)) continue;
    const { type, extent, properties } = feature;
    const style = styleEncFeature(objectClass, properties, zoom, options.palette, options);
    if (!style) continue;
    if (objectClass === 'DEPCNT' && !options.showContourLabels) delete style.label;
    if (properties[HAS_SEAM]) delete style.strokeColor; // the outline comes as separate lines
    const scale = ENC_TILE_SIZE / extent;
    const geometry = feature
      .loadGeometry()
      .map((part) => part.map(({ x, y }) => ({ x: x * scale, y: y * scale })));
    features.push({ type, objectClass, properties, geometry, style });
    const middle = type === 3 && style.hasIconInArea && middleOnTile(geometry);
    if (middle) features.push({ type: 1, objectClass, properties, geometry: [[middle]], style });
  }
  return features.sort((a, b) => a.style.priority - b.style.priority);
}

/** The middle of the part of an area that lies on its tile; null if it only lies in the margin around the tile. */
function middleOnTile(rings: EncFeature['geometry']): Spot | null {
  const middleOf = (values: readonly number[]) => {
    const from = Math.max(0, Math.min(...values));
    const to = Math.min(ENC_TILE_SIZE, Math.max(...values));
    return from < to ? (from + to) / 2 : null;
  };
  const outline = rings[0] ?? [];
  const x = middleOf(outline.map((spot) => spot.x));
  const y = middleOf(outline.map((spot) => spot.y));
  return x === null || y === null ? null : { x, y };
}

/**
 * How the chart's tile is enlarged and shifted to fill a tile of the map. `zoomFactor` is 1 if the chart has a tile at the
 * map's zoom.
 */
export interface TileTransform {
  zoomFactor: number;
  left: number;
  top: number;
}

/** Returns the chart's tile from which a tile of the map is drawn, and how it is enlarged and shifted. */
export function sourceTileOf(
  { x, y, z }: TileAddress,
  deepestZoom: number,
): { tile: TileAddress; transform: TileTransform } {
  const levels = Math.max(0, z - deepestZoom);
  const zoomFactor = 2 ** levels;
  const tile = { x: Math.floor(x / zoomFactor), y: Math.floor(y / zoomFactor), z: z - levels };
  const offset = (mapTile: number, sourceTile: number) => (mapTile - sourceTile * zoomFactor) * ENC_TILE_SIZE;
  return { tile, transform: { zoomFactor, left: offset(x, tile.x), top: offset(y, tile.y) } };
}

/** Converts a point of the source tile into pixels of the map's tile. */
export const toScreen = ({ zoomFactor, left, top }: TileTransform, { x, y }: Spot): Spot => ({
  x: x * zoomFactor - left,
  y: y * zoomFactor - top,
});
