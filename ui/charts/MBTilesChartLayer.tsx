import { type Coords, type DoneCallback, GridLayer } from 'leaflet';
import { useMemo } from 'react';
import { escapeHtml } from '../core/map/markup';
import type { MbtilesChartRecord } from './chartDatabase';
import { MOST_LEVELS } from './charted/pictureChart';
import { getTile } from './MbtilesChartStore';
import { useChartTiles } from './useChartTiles';

/** Of a picture without a single visible dot. */
const TRANSPARENT =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYGBgAAAABQABijPjAAAAAABJRU5ErkJggg==';

/** Some twenty windows full. A boat's chart stays open for weeks, and each picture takes memory. */
const PICTURES_KEPT = 1000;

type ChartOfTiles = Pick<MbtilesChartRecord, 'id' | 'name' | 'minZoom' | 'maxZoom'>;

class MBTilesGridLayer extends GridLayer {
  private readonly chartId: string;
  private readonly minZoom: number;
  /** The local address of each tile's picture. */
  private readonly pictures = new Map<string, string>();

  constructor({ id, name, minZoom, maxZoom }: ChartOfTiles) {
    // Closer in, the last tiles are enlarged.
    const attribution = `&copy; ${escapeHtml(name)} (MBTiles)`;
    super({ tileSize: 256, minZoom, maxNativeZoom: maxZoom, attribution });
    this.chartId = id;
    this.minZoom = minZoom;
    this.on('remove', () => this.release(this.pictures.size));
  }

  override createTile(coords: Coords, done: DoneCallback): HTMLElement {
    const tile = document.createElement('div');
    tile.style.overflow = 'hidden';
    const image = document.createElement('img');
    image.alt = '';
    image.setAttribute('role', 'presentation');
    image.onload = () => done(undefined, tile);
    image.onerror = () => done(new Error('Failed to load MBTiles tile'), tile);
    tile.append(image);
    void this.closestPicture(coords).then(({ address, levels }) => {
      const times = 2 ** levels;
      const part = (place: number) => `${-100 * (place % times)}%`;
      Object.assign(image.style, {
        position: 'absolute',
        width: `${100 * times}%`,
        height: `${100 * times}%`,
        left: part(coords.x),
        top: part(coords.y),
      });
      image.src = address;
    });
    return tile;
  }

  /** Many charts reach closer in at some places than at others: there the last tile is enlarged by so many levels. */
  private async closestPicture({ x, y, z }: Pick<Coords, 'x' | 'y' | 'z'>) {
    for (let levels = 0; levels <= Math.min(MOST_LEVELS, z - this.minZoom); levels++) {
      const address = await this.pictureOf({ z: z - levels, x: x >> levels, y: y >> levels });
      if (address) return { address, levels };
    }
    return { address: TRANSPARENT, levels: 0 };
  }

  private async pictureOf({ z, x, y }: Pick<Coords, 'x' | 'y' | 'z'>): Promise<string | null> {
    const tile = `${z}/${x}/${y}`;
    const kept = this.pictures.get(tile);
    if (kept) return kept;
    const data = await getTile(this.chartId, z, x, y);
    if (!data || !this._map) return null;
    const meanwhile = this.pictures.get(tile); // the world shows twice when it is small
    if (meanwhile) return meanwhile;
    const address = URL.createObjectURL(data);
    this.pictures.set(tile, address);
    this.release(this.pictures.size - PICTURES_KEPT);
    return address;
  }

  /** Lets go of the oldest. */
  private release(count: number) {
    for (const [tile, address] of [...this.pictures].slice(0, Math.max(0, count))) {
      URL.revokeObjectURL(address);
      this.pictures.delete(tile);
    }
  }
}

interface MBTilesChartLayerProps {
  chart: ChartOfTiles;
  opacity?: number;
  /** Among the tiles: the highest lies on top. */
  zIndex?: number;
}

export function MBTilesChartLayer({ chart, opacity = 1, zIndex = 10 }: MBTilesChartLayerProps) {
  const { id, name, minZoom, maxZoom } = chart;
  const layer = useMemo(
    () => new MBTilesGridLayer({ id, name, minZoom, maxZoom }),
    [id, name, minZoom, maxZoom],
  );
  useChartTiles(layer, opacity, zIndex);
  return null;
}
