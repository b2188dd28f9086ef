import { type Coords, type DoneCallback, GridLayer, type GridLayerOptions } from 'leaflet';
import { useEffect, useId, useMemo, useState } from 'react';
import type { TileAddress } from '../../common/mbtiles';
import { escapeHtml } from '../core/map/markup';
import { ENLARGED_Z_INDEX, type ShownChart } from './activeCharts';
import type { MbtilesChartRecord } from './chartDatabase';
import { type RasterChart, rasterChart } from './charted/rasterChart';
import { getTile } from './MbtilesChartStore';
import { useChartTiles } from './useChartTiles';

type ChartOfTiles = Pick<MbtilesChartRecord, 'id' | 'name' | 'minZoom' | 'maxZoom'>;

/** Cache size in tiles of all charts. A boat's chart stays open for weeks, and each tile takes memory. */
const MAX_CACHED_TILES = 5000;

/** The object URLs of the latest tiles, null where a chart has none. */
const addresses = new Map<string, Promise<string | null>>();

/** Returns the object URL of a tile. The cache differs for each `viewId`. */
function addressOf(viewId: string, chartId: string, { z, x, y }: TileAddress) {
  const key = [viewId, chartId, z, x, y].join('/');
  const cached = addresses.get(key);
  if (cached) return cached;
  const address = getTile(chartId, z, x, y).then((data) => data && URL.createObjectURL(data));
  addresses.set(key, address);
  const [oldest] = addresses;
  if (oldest && addresses.size > MAX_CACHED_TILES) {
    addresses.delete(oldest[0]);
    void oldest[1].then((url) => url && URL.revokeObjectURL(url));
  }
  return address;
}

/**
 * Draws a chart into a tile of the map, below those that were drawn into it before. Where the chart is enlarged, this shows a part of
 * one of its tiles.
 */
async function drawTile(
  tile: HTMLElement,
  { x, y, z }: Coords,
  viewId: string,
  chartId: string,
  enlargement = 1,
) {
  const image = document.createElement('img');
  image.alt = '';
  /** Shifts the enlarged image so that the part for this tile is visible. */
  const offset = (columnOrRow: number) => `${-100 * (columnOrRow % enlargement)}%`;
  Object.assign(image.style, {
    position: 'absolute',
    width: `${100 * enlargement}%`,
    height: `${100 * enlargement}%`,
    left: offset(x),
    top: offset(y),
    opacity: `var(--opacity-${CSS.escape(chartId)})`, // set by `EnlargedCharts`
  });
  tile.prepend(image);
  const levels = Math.log2(enlargement);
  const address = await addressOf(viewId, chartId, { z: z - levels, x: x >> levels, y: y >> levels });
  if (!address) return image.remove(); // an empty image would have a frame
  image.src = address;
  await image.decode().catch(() => image.remove()); // a damaged tile must not keep those of other charts from being shown
}

type Draw = (tile: HTMLElement, coords: Coords) => Promise<unknown>;

class MBTilesGridLayer extends GridLayer {
  private readonly draw: Draw;

  constructor(draw: Draw, options?: GridLayerOptions) {
    super({ ...options, className: 'raster-chart' });
    this.draw = draw;
  }

  override createTile(coords: Coords, done: DoneCallback): HTMLElement {
    const tile = document.createElement('div');
    tile.style.overflow = 'hidden';
    void this.draw(tile, coords).then(() => done(undefined, tile));
    return tile;
  }
}

interface MBTilesChartLayerProps {
  chart: ChartOfTiles;
  opacity: number;
  zIndex: number;
}

/** Draws a raster chart where it has tiles for the zoom. `EnlargedCharts` draws the others. */
export function MBTilesChartLayer({ chart, opacity, zIndex }: MBTilesChartLayerProps) {
  const { id, name, minZoom, maxZoom } = chart;
  const viewId = useId(); // a chart whose file is replaced gets a new view, so its old tiles aren't shown
  const layer = useMemo(() => {
    const attribution = `&copy; ${escapeHtml(name)} (MBTiles)`;
    const options = { minZoom, maxZoom, attribution };
    return new MBTilesGridLayer((tile, coords) => drawTile(tile, coords, viewId, id), options);
  }, [viewId, id, name, minZoom, maxZoom]);
  useChartTiles(layer, opacity, zIndex);
  return null;
}

/**
 * Draws raster charts where they lack tiles for the zoom. The least enlarged one lies on top, and among equal ones the first. Other
 * charts need another `key`.
 */
export function EnlargedCharts({ charts }: { charts: readonly ShownChart[] }) {
  const viewId = useId();
  const [layer] = useState(() => {
    const rasterCharts = charts.map(({ meta }) => rasterChart(meta, meta.source === 'mounted'));
    let newTiles: Coords[] = [];
    let lookUps: Promise<unknown> | undefined;
    const lookUp = async () => {
      await null; // the map adds the tiles of a view at once, and they are looked up together
      const tiles = newTiles;
      newTiles = [];
      await Promise.all(rasterCharts.map((chart) => chart.lookUp(tiles)));
    };
    return new MBTilesGridLayer(async (tile, coords) => {
      if (newTiles.push(coords) === 1) lookUps = lookUp();
      await lookUps;
      const enlargementOf = (chart: RasterChart) => chart.enlargementAt(coords) ?? 1;
      const enlarged = rasterCharts.filter((chart) => enlargementOf(chart) > 1);
      enlarged.sort((a, b) => enlargementOf(a) - enlargementOf(b));
      await Promise.all(
        enlarged.map((chart) => drawTile(tile, coords, viewId, chart.id, enlargementOf(chart))),
      );
    });
  });
  useChartTiles(layer, 1, ENLARGED_Z_INDEX);
  useEffect(() => {
    for (const { id, opacity } of charts)
      layer.getContainer()?.style.setProperty(`--opacity-${id}`, String(opacity));
  }, [layer, charts]);
  return null;
}
