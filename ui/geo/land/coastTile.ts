import { RAD } from '../../../common/angles';
import type { Ring } from '../../../common/land/landRings';
import { METRES_PER_NM } from '../../../common/sphere';
import { MAX_LAT, mercatorX, mercatorY } from '../../core/map/canvas/mercator';

/** Closed lines in the Mercator projection: x from 0 to 1 eastwards, y from 0 to 1 southwards. A few arrays, as they are many. */
interface Shores {
  /** One shore after the other. */
  points: Float32Array;
  /** For each shore the index of its first value in `points`; at last the index after all. */
  starts: Uint32Array;
  /** For each shore its western, northern, eastern and southern limit. */
  limits: Float32Array;
}

/** All coastlines, the islets' last. */
export interface Coast extends Shores {
  /** Number of the shores that aren't islets'. */
  larger: number;
  /** The outlines of breakwaters that the coastlines lack. */
  breakwaters: Shores;
}

/** The theme's colours for the built-in coast. The sea is transparent: the map's background shows through. */
export interface CoastColours {
  land: string;
  coast: string;
  grid: string;
}

export interface CoastTile {
  x: number;
  y: number;
  zoom: number;
  /** Width and height in device pixels. */
  dots: number;
  /** Device pixels per CSS pixel. */
  ratio: number;
}

type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

const SOUTH_EDGE = Math.fround(mercatorY(-90));

/** An island whose shore stays so close to its first point is an islet. */
const ISLET_M = 1000;
const ISLET_DEG = ISLET_M / METRES_PER_NM / 60;
/** Islets are drawn from this zoom on, at least so large. */
const ISLET_ZOOM = 10;
const MIN_ISLET_PX = 2;
/** Breakwaters are drawn from this zoom on. */
const BREAKWATER_ZOOM = 10;

function isIslet(ring: Ring): boolean {
  const [west = 0, south = 0] = ring;
  const far = ISLET_DEG / Math.cos(south * RAD);
  return ring.every((value, i) => Math.abs(value - (i % 2 ? south : west)) <= (i % 2 ? ISLET_DEG : far));
}

export function projectCoast(rings: readonly Ring[], breakwaters: readonly Ring[] = []): Coast {
  const islets = new Set(rings.filter(isIslet));
  const shores = projectShores([...rings.filter((ring) => !islets.has(ring)), ...islets]);
  return { ...shores, larger: rings.length - islets.size, breakwaters: projectShores(breakwaters) };
}

function projectShores(rings: readonly Ring[]): Shores {
  const starts = new Uint32Array(rings.length + 1);
  const limits = new Float32Array(rings.length * 4);
  const points = new Float32Array(rings.reduce((sum, { length }) => sum + length, 0));
  for (const [shore, ring] of rings.entries()) {
    const start = starts[shore] as number;
    let [west, north, east, south] = [Infinity, Infinity, -Infinity, -Infinity];
    for (let i = 0; i < ring.length; i += 2) {
      const x = mercatorX(ring[i] as number);
      const y = mercatorY(ring[i + 1] as number);
      points[start + i] = x;
      points[start + i + 1] = y;
      if (x < west) west = x;
      if (x > east) east = x;
      if (y < north) north = y;
      if (y > south) south = y;
    }
    limits.set([west, north, east, south], shore * 4);
    starts[shore + 1] = start + ring.length;
  }
  return { points, starts, limits };
}

/** Whether a segment is no real coast, but a cut in the data: along 180°, or down to the south pole. */
function isCut(x1: number, y1: number, x2: number, y2: number): boolean {
  return (Number.isInteger(x1) && x1 === x2) || y1 >= SOUTH_EDGE || y2 >= SOUTH_EDGE;
}

/** Points closer than this to the last one drawn are skipped, because the difference isn't visible. */
const MIN_STEP_DOTS = 0.7;

/** Outcode of a point as in Cohen-Sutherland clipping: one bit for each side of the tile that it lies beyond. */
function outcode(x: number, y: number, dots: number): number {
  const margin = 4;
  const across = x < -margin ? 1 : x > dots + margin ? 2 : 0;
  return across | (y < -margin ? 4 : y > dots + margin ? 8 : 0);
}

/**
 * Adds the visible part of a shore to two paths: `land` to be filled, `coast` to be stroked. `turn` shifts it by this
 * many turns of the globe. Of consecutive points beyond the same side of the tile, only the first and the last are drawn.
 */
function addShore(points: Float32Array, turn: number, tile: CoastTile, land: Path2D, coast: Path2D) {
  const world = tile.dots * 2 ** tile.zoom;
  const xOf = (i: number) => ((points[i] as number) + turn) * world - tile.x * tile.dots;
  const yOf = (i: number) => (points[i + 1] as number) * world - tile.y * tile.dots;
  let last = 0;
  const draw = (i: number) => {
    const [x, y] = [xOf(i), yOf(i)];
    land.lineTo(x, y);
    if (
      isCut(points[last] as number, points[last + 1] as number, points[i] as number, points[i + 1] as number)
    )
      coast.moveTo(x, y);
    else coast.lineTo(x, y);
    last = i;
  };

  land.moveTo(xOf(0), yOf(0));
  coast.moveTo(xOf(0), yOf(0));
  /** The outcode bits that all points from the last drawn one on have in common. */
  let sharedOutcode = outcode(xOf(0), yOf(0), tile.dots);
  for (let i = 2; i < points.length; i += 2) {
    const [x, y] = [xOf(i), yOf(i)];
    const pointOutcode = outcode(x, y, tile.dots);
    const isEnd = i === points.length - 2;
    if (sharedOutcode & pointOutcode && !isEnd) {
      sharedOutcode &= pointOutcode;
      continue;
    }
    if (last < i - 2 && sharedOutcode) draw(i - 2);
    if (!isEnd && Math.abs(x - xOf(last)) + Math.abs(y - yOf(last)) < MIN_STEP_DOTS) continue;
    draw(i);
    sharedOutcode = pointOutcode;
  }
  land.closePath();
}

/** Returns the spacing of the graticule in degrees: the smallest that keeps the meridians 80 pixels apart. */
function gridStep(zoom: number): number {
  const steps = [1 / 60, 1 / 30, 1 / 12, 1 / 6, 1 / 3, 1 / 2, 1, 2, 5, 10, 20, 30];
  return steps.find((step) => (step / 360) * 256 * 2 ** zoom >= 80) ?? 45;
}

function addGrid(tile: CoastTile, grid: Path2D) {
  const { x, y, zoom, dots } = tile;
  const step = gridStep(zoom);
  const world = 2 ** zoom;
  /** The centre of a device pixel, so that thin lines aren't blurred. */
  const pixelCentre = (dot: number) => Math.floor(dot) + 0.5;
  for (let i = Math.ceil(((x / world) * 360 - 180) / step); ; i++) {
    const across = pixelCentre((mercatorX(i * step) * world - x) * dots);
    if (across > dots) break;
    grid.moveTo(across, 0);
    grid.lineTo(across, dots);
  }
  for (let i = Math.floor(MAX_LAT / step); i * step > -MAX_LAT; i--) {
    const down = pixelCentre((mercatorY(i * step) * world - y) * dots);
    if (down < 0) continue;
    if (down > dots) break;
    grid.moveTo(0, down);
    grid.lineTo(dots, down);
  }
}

/** Adds a square for an islet that would be smaller. Returns false when it is large enough to be drawn itself. */
function addSmallIslet(limits: Float32Array, turn: number, tile: CoastTile, land: Path2D): boolean {
  const [west = 0, north = 0, east = 0, south = 0] = limits;
  const world = tile.dots * 2 ** tile.zoom;
  const size = MIN_ISLET_PX * tile.ratio;
  if (Math.max(east - west, south - north) * world >= size) return false;
  const left = ((west + east) / 2 + turn) * world - tile.x * tile.dots - size / 2;
  const top = ((north + south) / 2) * world - tile.y * tile.dots - size / 2;
  land.rect(left, top, size, size);
  return true;
}

/** Calls `add` for each of the first `count` shores that reach into a tile, with the turns of the globe by which it is shifted there. */
function eachOnTile(
  { limits }: Shores,
  count: number,
  tile: CoastTile,
  add: (shore: number, turn: number) => void,
) {
  const world = 2 ** tile.zoom;
  const [west, east] = [tile.x / world, (tile.x + 1) / world];
  const [north, south] = [tile.y / world, (tile.y + 1) / world];
  for (let shore = 0; shore < count; shore++) {
    const at = shore * 4;
    if ((limits[at + 3] as number) < north || (limits[at + 1] as number) > south) continue;
    // A shore that crosses 180° is visible at both edges of the world.
    const [first, last] = [Math.ceil(west - (limits[at + 2] as number)), east - (limits[at] as number)];
    for (let turn = first; turn <= last; turn++) add(shore, turn);
  }
}

const shoreAt = ({ points, starts }: Shores, shore: number) =>
  points.subarray(starts[shore], starts[shore + 1]);

/** Draws one tile: graticule, land, coast and breakwaters. */
export function drawCoastTile(context: Context, shores: Coast, tile: CoastTile, colours: CoastColours) {
  const { starts, limits, larger, breakwaters } = shores;
  const grid = new Path2D();
  const land = new Path2D();
  const coast = new Path2D();
  const walls = new Path2D();
  addGrid(tile, grid);
  eachOnTile(shores, tile.zoom < ISLET_ZOOM ? larger : starts.length - 1, tile, (shore, turn) => {
    const at = shore * 4;
    if (shore >= larger && addSmallIslet(limits.subarray(at, at + 4), turn, tile, land)) return;
    addShore(shoreAt(shores, shore), turn, tile, land, coast);
  });
  if (tile.zoom >= BREAKWATER_ZOOM)
    eachOnTile(breakwaters, breakwaters.starts.length - 1, tile, (shore, turn) =>
      addShore(shoreAt(breakwaters, shore), turn, tile, walls, coast),
    );
  context.lineWidth = tile.ratio;
  context.lineJoin = 'round';
  context.strokeStyle = colours.grid;
  context.stroke(grid);
  context.fillStyle = colours.land;
  context.fill(land, 'evenodd');
  context.fillStyle = colours.coast;
  context.fill(walls);
  context.strokeStyle = colours.coast;
  context.stroke(coast);
}
