import { type Coords, type DoneCallback, GridLayer } from 'leaflet';
import { useEffect, useState } from 'react';
import { useMap } from 'react-leaflet';
import { defineTexts } from '../../core/i18n/texts';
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

/** The tiles of the base maps stand at 200. */
const BELOW_TILES = '100';

function themeColours(): CoastColours {
  const style = getComputedStyle(document.documentElement);
  const colour = (token: string) => style.getPropertyValue(token);
  return { land: colour('--land'), coast: colour('--coast'), grid: colour('--grid') };
}

const tellFailure = ({ message }: Error) =>
  reportProblem({ id: 'coast', text: coastLayer.failed, values: { message } });

class CoastTiles extends GridLayer {
  /** How to paint each tile on the chart. */
  private readonly shown = new Map<HTMLElement, () => Promise<void>>();

  constructor() {
    super({ pane: PANE, updateWhenZooming: false });
    this.on('tileunload', ({ tile }) => this.shown.delete(tile));
  }

  override createTile(coords: Coords, done: DoneCallback): HTMLElement {
    const canvas = document.createElement('canvas');
    const paint = () => this.paint(canvas, coords);
    this.shown.set(canvas, paint);
    paint().then(() => done(undefined, canvas), tellFailure);
    return canvas;
  }

  private async paint(canvas: HTMLCanvasElement, { x, y, z: zoom }: Coords) {
    const ratio = Math.ceil(devicePixelRatio);
    const dots = this.getTileSize().x * ratio;
    const picture = await coastTileFromWorker({ x, y, zoom, dots, ratio }, themeColours());
    canvas.width = dots;
    canvas.height = dots;
    canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(picture);
  }

  /** Each tile keeps its old picture until the new one is there. */
  repaint() {
    for (const paint of this.shown.values()) paint().catch(tellFailure);
  }
}

/** The built-in coast under everything else, so that the chart is never empty: coarse at once, fine soon after. */
export function CoastLayer() {
  const map = useMap();
  const [tiles] = useState(() => new CoastTiles());
  useEffect(() => {
    if (!map.getPane(PANE)) map.createPane(PANE).style.zIndex = BELOW_TILES;
    tiles.addTo(map);
    ensureLandLoaded().then(() => tiles.repaint(), tellFailure);
    return () => {
      tiles.remove();
    };
  }, [map, tiles]);
  // A change of theme shows as a transition of this mark's colours, wherever the theme is switched.
  return <i className={classes.colours} aria-hidden onTransitionEnd={() => tiles.repaint()} />;
}
