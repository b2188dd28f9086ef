import { type Coords, type DoneCallback, GridLayer, type GridLayerOptions } from 'leaflet';
import { useEffect, useMemo, useState } from 'react';
import { escapeHtml } from '../core/map/markup';
import { ENLARGED_Z_INDEX, type ShownChart } from './activeCharts';
import type { MbtilesChartRecord } from './chartDatabase';
import { type RasterChart, rasterChart } from './charted/rasterChart';
import { getTile } from './MbtilesChartStore';
import { useChartTiles } from './useChartTiles';

type ChartOfTiles = Pick<MbtilesChartRecord, 'id' | 'name' | 'minZoom' | 'maxZoom'>;

/**
 * Draws a chart into a tile of the map, below those that were drawn into it before. Where the chart is enlarged, this shows a part of
 * one of its tiles.
 */
async function drawTile(tile: HTMLElement, { x, y, z }: Coords, chartId: string, enlargement = 1) {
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
  const data = await getTile(chartId, z - levels, x >> levels, y >> levels);
  if (!data) return;
  image.src = URL.createObjectURL(data);
  await image.decode().finally(() => URL.revokeObjectURL(image.src));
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
    this.draw(tile, coords).then(
      () => done(undefined, tile),
      (error) => done(error, tile),
    );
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
  const layer = useMemo(() => {
    const attribution = `&copy; ${escapeHtml(name)} (MBTiles)`;
    const options = { minZoom, maxZoom, attribution };
    return new MBTilesGridLayer((tile, coords) => drawTile(tile, coords, id), options);
  }, [id, name, minZoom, maxZoom]);
  useChartTiles(layer, opacity, zIndex);
  return null;
}

/**
 * Draws raster charts where they lack tiles for the zoom. The least enlarged one lies on top, and among equal ones the first. Other
 * charts need another `key`.
 */
export function EnlargedCharts({ charts }: { charts: readonly ShownChart[] }) {
  const [layer] = useState(() => {
    const rasterCharts = charts.map(({ meta }) => rasterChart(meta, meta.source === 'mounted'));
    return new MBTilesGridLayer(async (tile, coords) => {
      await Promise.all(rasterCharts.map((chart) => chart.lookUp([coords])));
      const enlargementOf = (chart: RasterChart) => chart.enlargementAt(coords) ?? 1;
      const enlarged = rasterCharts.filter((chart) => enlargementOf(chart) > 1);
      enlarged.sort((a, b) => enlargementOf(a) - enlargementOf(b));
      await Promise.all(enlarged.map((chart) => drawTile(tile, coords, chart.id, enlargementOf(chart))));
    });
  });
  useChartTiles(layer, 1, ENLARGED_Z_INDEX);
  useEffect(() => {
    for (const { id, opacity } of charts)
      layer.getContainer()?.style.setProperty(`--opacity-${id}`, String(opacity));
  }, [layer, charts]);
  return null;
}
