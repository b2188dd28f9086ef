import { VectorTile } from '@mapbox/vector-tile';
import { PbfReader } from 'pbf';
import { ENC_LAYER, ENC_MAX_FEATURES_PER_TILE, HAS_SEAM } from '../../../common/encClasses';
import type { TileAddress } from '../../../common/mbtiles';
import type { EncColorPalette } from './portrayal/palettes';
import {
  type EncDepths,
  type EncFeatureStyle,
  type EncProperties,
  styleEncFeature,
} from './portrayal/styleEncFeature';

interface Spot {
  x: number;
  y: number;
}

/** An object of a tile, and how it is drawn. */
export interface EncFeature {
  /** 1 a place, 2 a line, 3 an area. */
  type: 0 | 1 | 2 | 3;
  /** "LIGHTS". */
  objectClass: string;
  properties: EncProperties;
  /** Places, lines or rings, in pixels of the tile that it was cut for. */
  geometry: readonly (readonly Spot[])[];
  style: EncFeatureStyle;
}

export interface EncLook extends EncDepths {
  palette: EncColorPalette;
  showSoundings: boolean;
  showContourLabels: boolean;
}

export const ENC_TILE_SIZE = 256;

/** The drawn objects of a vector tile, in the order of their drawing. Throws when the bytes are no such tile. */
export function decodeEncTile(bytes: Uint8Array, zoom: number, look: EncLook): EncFeature[] {
  const layer = new VectorTile(new PbfReader(bytes)).layers[ENC_LAYER];
  const features: EncFeature[] = [];
  for (let i = 0; i < Math.min(layer?.length ?? 0, ENC_MAX_FEATURES_PER_TILE); i++) {
    const feature = layer?.feature(i);
    const objectClass = String(feature?.properties._layer ?? '');
    if (!feature || !objectClass || (objectClass === 'SOUNDG' && !look.showSoundings)) continue;
    const { type, extent, properties } = feature;
    const style = styleEncFeature(objectClass, properties, zoom, look.palette, look);
    if (!style) continue;
    if (objectClass === 'DEPCNT' && !look.showContourLabels) delete style.label;
    if (properties[HAS_SEAM]) delete style.strokeColor;
    const scale = ENC_TILE_SIZE / extent;
    const geometry = feature
      .loadGeometry()
      .map((part) => part.map(({ x, y }) => ({ x: x * scale, y: y * scale })));
    features.push({ type, objectClass, properties, geometry, style });
  }
  return features.sort((a, b) => a.style.priority - b.style.priority);
}

/** Where a tile of the chart's screen lies in the tile that its objects were cut for: closer in, that one is enlarged. */
export interface TilePlace {
  times: number;
  left: number;
  top: number;
}

/** The tile to ask for, and the screen's place in it. */
export function sourceOf(
  { x, y, z }: TileAddress,
  deepestZoom: number,
): { tile: TileAddress; place: TilePlace } {
  const levels = Math.max(0, z - deepestZoom);
  const times = 2 ** levels;
  const tile = { x: Math.floor(x / times), y: Math.floor(y / times), z: z - levels };
  const offset = (inner: number, outer: number) => (inner - outer * times) * ENC_TILE_SIZE;
  return { tile, place: { times, left: offset(x, tile.x), top: offset(y, tile.y) } };
}

export const onScreen = ({ times, left, top }: TilePlace, { x, y }: Spot): Spot => ({
  x: x * times - left,
  y: y * times - top,
});
