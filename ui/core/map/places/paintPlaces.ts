import { CHART_FONT, INK, type OccupiedSpace, PAPER, writeOnChart } from '../canvas/chartText';
import { type Mark, marksOf } from '../canvas/mark';
import type { Frame } from '../canvas/mercator';
import { isOnOutline, type Outline, outlineOf, traceOutline, worldShifts } from './outline';
import { type Place, type PlaceKinds, UNKNOWN_COLOUR } from './place';
import type { Cluster } from './placeIndex';

export interface PlaceLook {
  kinds: PlaceKinds;
  sizePx: number;
  /** Images of the kinds' icons, see `useSymbols`. */
  symbols: ReadonlyMap<string, CanvasImageSource>;
}

const colourOf = (kinds: PlaceKinds, { kind }: Place) => kinds[kind]?.colour ?? UNKNOWN_COLOUR;

/** Draws the marks of places, the first one on top. Returns them in the same order. */
export function paintMarks<T extends Place>(
  context: CanvasRenderingContext2D,
  frame: Frame,
  places: readonly T[],
  { kinds, sizePx, symbols }: PlaceLook,
): Mark<T>[] {
  const radius = sizePx / 2;
  const marks = marksOf(frame, places, radius);
  for (const { item, x, y } of marks.toReversed()) {
    const symbol = symbols.get(item.kind);
    if (symbol) context.drawImage(symbol, x - radius, y - radius, sizePx, sizePx);
    else paintDot(context, x, y, colourOf(kinds, item));
    if (item.isOwn) ringOwn(context, x, y, radius);
  }
  return marks;
}

/** Gold, like everything else that the sailor has chosen. */
const OWN_COLOUR = '#f3d36d';

/** Draws a ring around a place of the sailor's own. */
function ringOwn(context: CanvasRenderingContext2D, x: number, y: number, radius: number) {
  for (const [colour, width] of [
    [INK, 5],
    [OWN_COLOUR, 2.5],
  ] as const) {
    context.beginPath();
    context.arc(x, y, radius, 0, 2 * Math.PI);
    context.strokeStyle = colour;
    context.lineWidth = width;
    context.stroke();
  }
}

/** Draws a place whose symbol hasn't loaded yet, or whose kind has none. */
function paintDot(context: CanvasRenderingContext2D, x: number, y: number, colour: string) {
  context.beginPath();
  context.arc(x, y, 5, 0, 2 * Math.PI);
  context.fillStyle = colour;
  context.fill();
  context.lineWidth = 2;
  context.strokeStyle = INK;
  context.stroke();
}

/** Widths of the labels, cached because measuring a text takes longer than writing it. */
const cachedWidths = new Map<string, number>();

function widthOf(context: CanvasRenderingContext2D, text: string): number {
  let width = cachedWidths.get(text);
  if (width === undefined) {
    width = context.measureText(text).width;
    cachedWidths.set(text, width);
  }
  return width;
}

const TEXT_PX = 12;
const GAP_PX = 5;
/** Longer names are cut off, because some in open data are whole sentences. The popup shows them in full. */
const LONGEST_LABEL = 32;
const shortened = (text: string) =>
  text.length > LONGEST_LABEL ? `${text.slice(0, LONGEST_LABEL - 1).trimEnd()}…` : text;

/** Writes the labels of marks to the right or left of them, if there is room. */
export function writeLabels<T>(
  context: CanvasRenderingContext2D,
  room: OccupiedSpace,
  marks: readonly Mark<T>[],
  label: (place: T) => string | null,
) {
  context.font = CHART_FONT;
  context.textBaseline = 'middle';
  for (const { item, x, y, radius } of marks) {
    const name = label(item);
    if (!name) continue;
    const text = shortened(name);
    const width = widthOf(context, text);
    const boxFrom = (left: number) => ({ left, top: y - TEXT_PX / 2, width, height: TEXT_PX });
    const sides = [boxFrom(x + radius + GAP_PX), boxFrom(x - radius - GAP_PX - width)];
    const free = sides.find((side) => room.isFree(side));
    if (!free) continue;
    room.take(free);
    writeOnChart(context, text, free.left, y);
  }
}

const CLUSTER_PX = 30;

/** Draws each cluster as a disc with the number of its places. Returns their marks. */
export function paintClusters(
  context: CanvasRenderingContext2D,
  frame: Frame,
  clusters: readonly Cluster[],
): Mark<Cluster>[] {
  const marks = marksOf(frame, clusters, CLUSTER_PX / 2);
  context.font = CHART_FONT.replace('11px', 'bold 12px');
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  for (const { item, x, y, radius } of marks) {
    context.beginPath();
    context.arc(x, y, radius - 1, 0, 2 * Math.PI);
    context.fillStyle = INK;
    context.fill();
    context.lineWidth = 1.5;
    context.strokeStyle = UNKNOWN_COLOUR;
    context.stroke();
    context.fillStyle = PAPER;
    context.fillText(item.count < 1000 ? String(item.count) : `${Math.round(item.count / 1000)}k`, x, y + 1);
  }
  context.textAlign = 'start';
  return marks;
}

/** Zoom from which outlines are drawn thicker. */
const CLOSE_ZOOM = 13;

/** Draws the lines and areas of places, the first one on top. */
export function paintOutlines(
  context: CanvasRenderingContext2D,
  frame: Frame,
  places: readonly Place[],
  kinds: PlaceKinds,
) {
  const extraWidth = frame.zoom >= CLOSE_ZOOM ? 1 : 0;
  for (const place of places.toReversed()) {
    const outline = outlineOf(place);
    if (!outline) continue;
    const { fillOpacity = 0.1, dash = [] } = kinds[place.kind] ?? {};
    const colour = colourOf(kinds, place);
    const trace = (shape: Pick<Outline, 'rings' | 'isArea'>) => {
      context.beginPath();
      for (const shift of worldShifts(frame, outline)) traceOutline(context, frame, shape, shift);
    };
    trace(outline);
    if (outline.isArea) {
      context.globalAlpha = fillOpacity;
      context.fillStyle = colour;
      context.fill('evenodd');
    }
    if (outline.rim) trace({ rings: outline.rim, isArea: false });
    context.globalAlpha = 0.8;
    context.strokeStyle = colour;
    context.lineWidth = (outline.isArea ? 1 : 2) + extraWidth;
    context.setLineDash([...dash]);
    context.stroke();
  }
  context.globalAlpha = 1;
  context.setLineDash([]);
}

const NEAR_LINE_PX = 8;

/** Hit test: all places with a line or area at a point, in their given order. */
export function outlinesAt<T extends Place>(frame: Frame, places: readonly T[], x: number, y: number): T[] {
  return places.filter((place) => {
    const outline = outlineOf(place);
    return outline && isOnOutline(frame, outline, x, y, NEAR_LINE_PX);
  });
}
