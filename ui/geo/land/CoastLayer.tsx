import { type Coords, type DoneCallback, GridLayer, type Map as LeafletMap } from 'leaflet';
import { useEffect, useState } from 'react';
import { useMap } from 'react-leaflet';
import { errorMessage } from '../../core/i18n/textError';
import { defineTexts } from '../../core/i18n/texts';
import { COVER_CHANGE, isCovered } from '../../core/map/baseCover';
import { OSM_ATTRIBUTION } from '../../core/map/baseMaps';
import { reportProblem } from '../../core/store/problems';
import classes from './CoastLayer.module.css';
import type { CoastColours } from './coastTile';
import { coastTileFromWorker } from './landWorkerClient';
import { ensureLandLoaded } from './loadLand';

const coastLayer = defineTexts({
  failed: [
    'The built-in coast is missing or coarse on the chart: {{message}}',
    'La côte intégrée manque ou reste grossière sur la carte : {{message}}',
  ],
});

const PANE = 'coast';

const GSHHG_ATTRIBUTION = '<a href="https://www.soest.hawaii.edu/pwessel/gshhg/">GSHHG</a>';

/** Leaflet's z-index for the tiles of the base maps is 200. */
const BELOW_TILES = '100';

/** Time that the base map gets to load its tiles after a move, before the coast is drawn below the missing ones. */
const LOADS_MS = 600;

function themeColours(): CoastColours {
  const style = getComputedStyle(document.documentElement);
  const colour = (token: string) => style.getPropertyValue(token);
  return { land: colour('--land'), coast: colour('--coast'), grid: colour('--grid') };
}

const reportFailure = (error: unknown) =>
  reportProblem({ id: 'coast', text: coastLayer.failed, values: { message: errorMessage(error) } });

/** Tiles of the built-in coast, which a worker draws. */
class CoastTiles extends GridLayer {
  /** For each tile on the chart, the function that paints it. */
  private readonly painters = new Map<HTMLElement, () => Promise<void>>();

  constructor() {
    super({ pane: PANE, updateWhenZooming: false, attribution: OSM_ATTRIBUTION });
    this.on('tileunload', ({ tile }) => this.painters.delete(tile));
  }

  override onAdd(map: LeafletMap) {
    map.attributionControl.addAttribution(GSHHG_ATTRIBUTION);
    return super.onAdd(map);
  }

  override onRemove(map: LeafletMap) {
    map.attributionControl.removeAttribution(GSHHG_ATTRIBUTION);
    return super.onRemove(map);
  }

  override createTile(coords: Coords, done: DoneCallback): HTMLElement {
    const canvas = document.createElement('canvas');
    const paint = () => this.paint(canvas, coords);
    this.painters.set(canvas, paint);
    paint().then(() => done(undefined, canvas), reportFailure);
    return canvas;
  }

  private async paint(canvas: HTMLCanvasElement, { x, y, z: zoom }: Coords) {
    const ratio = Math.ceil(devicePixelRatio);
    const dots = this.getTileSize().x * ratio;
    const image = await coastTileFromWorker({ x, y, zoom, dots, ratio }, themeColours());
    canvas.width = dots;
    canvas.height = dots;
    canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(image);
  }

  /** Paints all tiles again. Each keeps its old image until the new one is ready. */
  repaint() {
    for (const paint of this.painters.values()) paint().catch(reportFailure);
  }
}

/**
 * The built-in coast below all other layers, so that the chart is never empty. Coarse at first, detailed once the data has loaded.
 * Removed while the base map covers it: unseen tiles would double the work of each zoom.
 */
export function CoastLayer() {
  const map = useMap();
  const [tiles] = useState(() => new CoastTiles());
  useEffect(() => {
    if (!map.getPane(PANE)) map.createPane(PANE).style.zIndex = BELOW_TILES;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const update = () => {
      clearTimeout(timer);
      if (isCovered(map)) tiles.remove();
      else timer = setTimeout(() => tiles.addTo(map), LOADS_MS);
    };
    if (!isCovered(map)) tiles.addTo(map);
    map.on(COVER_CHANGE, update);
    ensureLandLoaded().then(() => tiles.repaint(), reportFailure);
    return () => {
      clearTimeout(timer);
      map.off(COVER_CHANGE, update);
      tiles.remove();
    };
  }, [map, tiles]);
  // An invisible element in the theme's colours: its CSS transition signals that the theme has changed.
  return <i className={classes.colours} aria-hidden onTransitionEnd={() => tiles.repaint()} />;
}
