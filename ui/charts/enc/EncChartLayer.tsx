import {
  type Coords,
  type DoneCallback,
  GridLayer,
  type GridLayerOptions,
  type Map as LeafletMap,
  type TileEvent,
} from 'leaflet';
import { useContext, useEffect, useMemo, useRef, useState } from 'react';
import { useMap } from 'react-leaflet';
import { boundedAnswer } from '../../../common/boundedAnswer';
import type { MbtilesDescription, TileAddress } from '../../../common/mbtiles';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { CLOSEST_ZOOM } from '../../core/map/baseMaps';
import { escapeHtml } from '../../core/map/markup';
import { useWaterAnswer } from '../../core/map/pressedWater';
import { ChartGround, RedNight } from '../../core/map/useLightChart';
import { drawHatch } from '../hatch';
import { getMountedTile, getTile } from '../MbtilesChartStore';
import { useChartTiles } from '../useChartTiles';
import {
  decodeEncTile,
  ENC_TILE_SIZE,
  type EncFeature,
  type EncLook,
  sourceOf,
  type TilePlace,
} from './decodeEncTile';
import { EncFeatures } from './EncFeatures';
import styles from './enc.module.css';
import { type EncFeaturesAt, encFeaturesAt } from './encFeaturesAt';
import { encClassName } from './encNames';
import { drawEncMarks, drawEncTile, drawWaters } from './portrayal/drawEncTile';
import { encPalette, RED_NIGHT } from './portrayal/palettes';
import { type CellOnMap, cutToOwnWaters, ownWaters, sharedWaters, type Water } from './sharedWaters';
import { encSymbolImage, loadSymbols } from './symbolImages';
import { enc } from './texts';
import { paletteModeFor, useEncChartDisplay } from './useEncChartDisplay';

type EncChart = Pick<MbtilesDescription, 'name' | 'minZoom' | 'maxZoom' | 'bounds'> & { id: string };

/** Where a chart's tiles come from. Null where it has none. */
type GetTile = typeof getTile;

interface DrawnTile {
  key: string;
  features: readonly EncFeature[];
  place: TilePlace;
  waters: readonly Water[];
}

/** Fired on the map when all tiles of a chart in view are drawn. */
const CHART_DRAWN = 'chartdrawn';

const gridOptions = ({ name, minZoom, bounds }: EncChart): GridLayerOptions => ({
  tileSize: ENC_TILE_SIZE,
  minZoom,
  maxZoom: CLOSEST_ZOOM,
  updateWhenIdle: true,
  updateWhenZooming: false,
  attribution: escapeHtml(name),
  ...(bounds && {
    bounds: [
      [bounds[1], bounds[0]],
      [bounds[3], bounds[2]],
    ],
  }),
});

/** A canvas for a tile, as sharp as the screen. */
function tileCanvas() {
  const canvas = document.createElement('canvas');
  const sharpness = Math.min(2, window.devicePixelRatio || 1);
  canvas.width = canvas.height = ENC_TILE_SIZE * sharpness;
  return { canvas, sharpness };
}

const keyOf = ({ z, x, y }: TileAddress) => `${z}/${x}/${y}`;

/** Draws a chart of vector tiles, and remembers what stands on those that are on the map. */
class EncGridLayer extends GridLayer {
  private readonly chart: EncChart;
  private readonly look: EncLook;
  private readonly get: GetTile;
  private readonly cells: readonly CellOnMap[];
  private readonly drawn = new Map<HTMLElement, DrawnTile>();
  private readonly drawing = new Map<string, Promise<DrawnTile | null>>();
  private readonly missing = new Set<string>();

  constructor(chart: EncChart, look: EncLook, get: GetTile, cells: readonly CellOnMap[]) {
    super(gridOptions(chart));
    this.chart = chart;
    this.look = look;
    this.get = get;
    this.cells = cells;
    this.on('tileunload', ({ tile, coords }: TileEvent) => {
      this.drawn.delete(tile);
      this.drawing.delete(keyOf(coords));
    });
    this.on('load', () => this._map?.fire(CHART_DRAWN));
  }

  override createTile(coords: Coords, done: DoneCallback): HTMLElement {
    const { canvas, sharpness } = tileCanvas();
    const drawing = this.draw(coords, canvas, sharpness);
    this.drawing.set(keyOf(coords), drawing);
    drawing.then(
      () => done(undefined, canvas),
      (error) => {
        console.warn(`[charts] ${this.chart.id} ${keyOf(coords)}:`, error);
        hatch(canvas); // or it would look like water without any danger
        done(undefined, canvas);
      },
    );
    return canvas;
  }

  /** Draws the marks of a tile that other charts share, which were left out there. */
  async drawMarks(coords: Coords, canvas: HTMLCanvasElement, sharpness: number): Promise<void> {
    await null; // the map may ask for the marks just before it asks for their tile
    const tile = await this.drawing.get(keyOf(coords))?.catch(() => null); // a tile that failed is hatched
    const context = canvas.getContext('2d');
    if (!tile || !context || tile.waters.length === 0) return;
    const { features, place, waters } = tile;
    context.scale(sharpness, sharpness);
    drawEncMarks(context, features, place, this.look.palette, encSymbolImage, ownWaters(waters));
  }

  private async draw(
    coords: Coords,
    canvas: HTMLCanvasElement,
    sharpness: number,
  ): Promise<DrawnTile | null> {
    const source = await this.nearestSource(coords);
    if (!source) return null;
    const { bytes, place } = source;
    const features = decodeEncTile(bytes, coords.z, this.look);
    await loadSymbols(
      features.flatMap(({ style }) => (style.iconSvg && style.label === undefined ? style.iconSvg : [])),
    );
    const context = canvas.getContext('2d');
    if (!context || !this._map) return null;
    context.scale(sharpness, sharpness);
    const waters = sharedWaters(this.chart.id, this.cells, coords);
    if (waters.length === 0) {
      drawEncTile(context, features, place, this.look.palette, encSymbolImage);
    } else {
      drawWaters(context, features, place, this.look.palette);
      const mask = new OffscreenCanvas(canvas.width, canvas.height).getContext('2d');
      mask?.scale(sharpness, sharpness);
      if (mask) cutToOwnWaters(context, mask, waters);
    }
    const tile = { key: keyOf(coords), features, place, waters };
    this.drawn.set(canvas, tile);
    return tile;
  }

  /** The chart's tile for a place, or where it has none the next one further out: open water is cut no further. */
  private async nearestSource(coords: Coords) {
    const { id, minZoom, maxZoom } = this.chart;
    for (let zoom = Math.min(coords.z, maxZoom); zoom >= minZoom; zoom--) {
      const { tile, place } = sourceOf(coords, zoom);
      const key = keyOf(tile);
      if (this.missing.has(key)) continue;
      const bytes = await bytesOf(await this.get(id, tile.z, tile.x, tile.y));
      if (bytes) return { bytes, place };
      this.missing.add(key);
    }
    return null;
  }

  /** Null while the tile there is still being drawn. */
  featuresAt({ lat, lng }: LatLng): EncFeaturesAt | null {
    const z = this._map.getZoom();
    const { x, y } = this._map.project([lat, foldLongitude(lng)], z);
    const column = Math.floor(x / ENC_TILE_SIZE);
    const row = Math.floor(y / ENC_TILE_SIZE);
    const key = keyOf({ z, x: column, y: row });
    const tile = [...this.drawn.values()].find((drawn) => drawn.key === key);
    if (!tile && this.isLoading()) return null;
    const at = { x: x - column * ENC_TILE_SIZE, y: y - row * ENC_TILE_SIZE };
    return tile && ownWaters(tile.waters)(at) ? encFeaturesAt(tile.features, tile.place, at) : NOTHING;
  }
}

/** The marks of a chart above the waters of all: a buoy on the border of two charts is whole. */
class EncMarksLayer extends GridLayer {
  private readonly chart: EncGridLayer;

  constructor(chart: EncGridLayer) {
    super(chart.options);
    this.chart = chart;
  }

  override createTile(coords: Coords, done: DoneCallback): HTMLElement {
    const { canvas, sharpness } = tileCanvas();
    void this.chart.drawMarks(coords, canvas, sharpness).then(() => done(undefined, canvas));
    return canvas;
  }
}

function Marks({ of, opacity, zIndex }: { of: EncGridLayer; opacity: number; zIndex: number }) {
  const layer = useMemo(() => new EncMarksLayer(of), [of]);
  useChartTiles(layer, opacity, zIndex);
  return null;
}

const NOTHING: EncFeaturesAt = { objects: [], areas: [], lines: [] };

function hatch(canvas: HTMLCanvasElement): void {
  const context = canvas.getContext('2d');
  const pattern = context?.createPattern(drawHatch(), 'repeat');
  if (!context || !pattern) return;
  context.resetTransform();
  context.fillStyle = pattern;
  context.fillRect(0, 0, canvas.width, canvas.height);
}

const PNG = 0x89;

/** Null where the chart has nothing: the host then answers a picture. Imported charts hold their tiles packed or not. */
async function bytesOf(tile: Blob | null): Promise<Uint8Array | null> {
  if (!tile) return null;
  const bytes = new Uint8Array(await tile.arrayBuffer());
  if (bytes[0] === PNG) return null;
  if (bytes[0] !== 0x1f || bytes[1] !== 0x8b) return bytes;
  const unpacked = tile.stream().pipeThrough(new DecompressionStream('gzip'));
  return new Uint8Array(await boundedAnswer(new Response(unpacked)).arrayBuffer());
}

interface EncChartLayerProps {
  chart: EncChart;
  /** The host reads it, and it may be missing in the library. */
  isMounted?: boolean;
  opacity?: number;
  /** Among the tiles: the highest lies on top. */
  zIndex: number;
  /** Of all charts that share the sea with this one, and of itself. */
  cells?: readonly CellOnMap[];
  /** Where it shares the sea, its marks lie above the waters of the others. */
  marksZIndex?: number;
}

const NO_CELLS: readonly CellOnMap[] = [];

/** A vector chart in the sailor's colours and depths. A press tells what stands there. */
export function EncChartLayer({
  chart,
  isMounted = false,
  opacity = 1,
  zIndex,
  cells = NO_CELLS,
  marksZIndex,
}: EncChartLayerProps) {
  const map = useMap();
  const { id, name, minZoom, maxZoom } = chart;
  const bounds = chart.bounds?.join();
  const settings = useEncChartDisplay((s) => s.settings);
  const mode = paletteModeFor(settings, useContext(ChartGround));
  const isRedNight = useContext(RedNight);
  const layer = useMemo(() => {
    const [west = -180, south = -90, east = 180, north = 90] = bounds?.split(',').map(Number) ?? [];
    const look = { ...settings, palette: isRedNight ? RED_NIGHT : encPalette(mode) };
    return new EncGridLayer(
      { id, name, minZoom, maxZoom, bounds: [west, south, east, north] },
      look,
      isMounted ? getMountedTile : getTile,
      cells,
    );
  }, [id, name, minZoom, maxZoom, bounds, settings, mode, isRedNight, isMounted, cells]);
  useChartTiles(layer, opacity, zIndex);

  const t = useText();
  const answer = (features: readonly EncFeature[]) =>
    features.length === 0
      ? null
      : {
          title: features.map(({ objectClass }) => t(encClassName(objectClass))).join(', '),
          content: <EncFeatures features={features} />,
        };
  const current = useRef(layer);
  useEffect(() => {
    current.current = layer;
  }, [layer]);
  const around = ({ areas, lines }: EncFeaturesAt, told: ReadonlySet<string>) => [
    ...areas.filter(({ objectClass }) => !told.has(objectClass)),
    ...lines,
  ];
  useWaterAnswer(10, (at) => answer(layer.featuresAt(at)?.objects ?? []));
  useWaterAnswer(30, (at, told) => {
    const here = layer.featuresAt(at);
    if (here) return answer(around(here, told));
    const find = () => {
      const drawn = current.current.featuresAt(at);
      return drawn && [...drawn.objects, ...around(drawn, told)];
    };
    return { title: name, content: <FeaturesOnceDrawn map={map} find={find} /> };
  });
  return marksZIndex === undefined ? null : <Marks of={layer} opacity={opacity} zIndex={marksZIndex} />;
}

/** For a press made before the chart is drawn: says so, then what stands there. Later zooming changes nothing. */
function FeaturesOnceDrawn({ map, find }: { map: LeafletMap; find: () => readonly EncFeature[] | null }) {
  const t = useText();
  const [features, setFeatures] = useState<readonly EncFeature[] | null>(null);
  const firstFind = useRef(find);
  useEffect(() => {
    const look = () => setFeatures((known) => known ?? firstFind.current());
    look(); // it may be drawn by now
    map.on(CHART_DRAWN, look);
    return () => void map.off(CHART_DRAWN, look);
  }, [map]);
  if (features && features.length > 0) return <EncFeatures features={features} />;
  return <p className={styles.pending}>{t(features ? enc.nothingHere : enc.drawing)}</p>;
}
