import { type Coords, type DoneCallback, GridLayer } from 'leaflet';
import { useEffect, useMemo } from 'react';
import { escapeHtml } from '../core/map/markup';
import { useZoom } from '../core/map/useChartView';
import type { Heights } from './activeCharts';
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

/** The pictures of a chart that were read. */
class ChartPictures {
  private readonly chart: ChartOfTiles;
  /** The local address of each tile's picture. */
  private readonly addresses = new Map<string, string>();
  private isOpen = false;

  constructor(chart: ChartOfTiles) {
    this.chart = chart;
  }

  open() {
    this.isOpen = true;
    return () => {
      this.isOpen = false;
      this.release(this.addresses.size);
    };
  }

  /** Many charts reach closer in at some places than at others: there the last tile is enlarged by so many levels. */
  async closest({ x, y, z }: Pick<Coords, 'x' | 'y' | 'z'>) {
    for (let levels = 0; levels <= Math.min(MOST_LEVELS, z - this.chart.minZoom); levels++) {
      const address = await this.pictureOf({ z: z - levels, x: x >> levels, y: y >> levels });
      if (address) return { address, levels };
    }
    return { address: TRANSPARENT, levels: 0 };
  }

  private async pictureOf({ z, x, y }: Pick<Coords, 'x' | 'y' | 'z'>): Promise<string | null> {
    const tile = `${z}/${x}/${y}`;
    const kept = this.addresses.get(tile);
    if (kept) return kept;
    const data = await getTile(this.chart.id, z, x, y);
    if (!data || !this.isOpen) return null;
    const meanwhile = this.addresses.get(tile); // the world shows twice when it is small
    if (meanwhile) return meanwhile;
    const address = URL.createObjectURL(data);
    this.addresses.set(tile, address);
    this.release(this.addresses.size - PICTURES_KEPT);
    return address;
  }

  /** Lets go of the oldest. */
  private release(count: number) {
    for (const [tile, address] of [...this.addresses].slice(0, Math.max(0, count))) {
      URL.revokeObjectURL(address);
      this.addresses.delete(tile);
    }
  }
}

/** Which tiles of a chart a layer shows. */
type Part = 'all' | 'sharp' | 'enlarged';

class MBTilesGridLayer extends GridLayer {
  private readonly pictures: ChartPictures;
  private readonly part: Part;

  constructor({ name, minZoom, maxZoom }: ChartOfTiles, pictures: ChartPictures, part: Part) {
    // Closer in, the last tiles are enlarged.
    const attribution = `&copy; ${escapeHtml(name)} (MBTiles)`;
    super({ tileSize: 256, minZoom, maxNativeZoom: maxZoom, attribution });
    this.pictures = pictures;
    this.part = part;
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
    void this.pictures.closest(coords).then(({ address, levels }) => {
      const isShown = this.part === 'all' || (this.part === 'enlarged') === levels > 0;
      const times = 2 ** levels;
      const part = (place: number) => `${-100 * (place % times)}%`;
      Object.assign(image.style, {
        position: 'absolute',
        width: `${100 * times}%`,
        height: `${100 * times}%`,
        left: part(coords.x),
        top: part(coords.y),
      });
      image.src = isShown ? address : TRANSPARENT;
    });
    return tile;
  }
}

interface MBTilesChartLayerProps {
  chart: ChartOfTiles;
  opacity: number;
  heights: Heights;
}

export function MBTilesChartLayer({ chart, opacity, heights }: MBTilesChartLayerProps) {
  const { id, name, minZoom, maxZoom } = chart;
  const record = useMemo(() => ({ id, name, minZoom, maxZoom }), [id, name, minZoom, maxZoom]);
  const pictures = useMemo(() => new ChartPictures(record), [record]);
  useEffect(() => pictures.open(), [pictures]);
  const isAllEnlarged = Math.round(useZoom()) > maxZoom;
  const { sharp, enlarged } = heights;
  const shared = { chart: record, pictures, opacity };
  if (sharp === enlarged) return <Tiles {...shared} part="all" zIndex={sharp} />;
  return (
    <>
      <Tiles {...shared} part="sharp" zIndex={isAllEnlarged ? enlarged : sharp} />
      <Tiles {...shared} part="enlarged" zIndex={enlarged} />
    </>
  );
}

interface TilesProps {
  chart: ChartOfTiles;
  pictures: ChartPictures;
  part: Part;
  opacity: number;
  zIndex: number;
}

function Tiles({ chart, pictures, part, opacity, zIndex }: TilesProps) {
  const layer = useMemo(() => new MBTilesGridLayer(chart, pictures, part), [chart, pictures, part]);
  useChartTiles(layer, opacity, zIndex);
  return null;
}
