import { CHART_FONT, INK, PAPER, type Rectangle, type TakenRoom, writeOnChart } from '../canvas/chartText';
import { type Mark, marksOf } from '../canvas/mark';
import type { Frame } from '../canvas/mercator';
import { isOnOutline, type Outline, outlineOf, traceOutline, worldShifts } from './outline';
import { type Place, type PlaceKinds, UNKNOWN_COLOUR } from './place';
import type { Cluster } from './placeIndex';

export interface PlaceLook {
  kinds: PlaceKinds;
  sizePx: number;
  symbols: ReadonlyMap<string, CanvasImageSource>;
}

const colourOf = (kinds: PlaceKinds, { kind }: Place) => kinds[kind]?.colour ?? UNKNOWN_COLOUR;

/** Draws the places' marks. Returns where they stand, the most important first. */
export function paintMarks<T extends Place>(
  context: CanvasRenderingContext2D,
  frame: Frame,
  places: readonly T[],
  { kinds, sizePx, symbols }: PlaceLook,
): Mark<T>[] {
  const radius = sizePx / 2;
  const marks = marksOf(frame, places, radius);
  for (const { of, x, y } of marks.toReversed()) {
    const symbol = symbols.get(of.kind);
    if (symbol) context.drawImage(symbol, x - radius, y - radius, sizePx, sizePx);
    else paintDot(context, x, y, colourOf(kinds, of));
    if (of.isOwn) ringOwn(context, x, y, radius);
  }
  return marks;
}

/** Gold is what the sailor has chosen. */
const OWN = '#f3d36d';

/** Tells the sailor's own places from those that came along. */
function ringOwn(context: CanvasRenderingContext2D, x: number, y: number, radius: number) {
  for (const [colour, width] of [
    [INK, 5],
    [OWN, 2.5],
  ] as const) {
    context.beginPath();
    context.arc(x, y, radius, 0, 2 * Math.PI);
    context.strokeStyle = colour;
    context.lineWidth = width;
    context.stroke();
  }
}

/** Until its symbol is there, and for a kind that has none. */
function paintDot(context: CanvasRenderingContext2D, x: number, y: number, colour: string) {
  context.beginPath();
  context.arc(x, y, 5, 0, 2 * Math.PI);
  context.fillStyle = colour;
  context.fill();
  context.lineWidth = 2;
  context.strokeStyle = INK;
  context.stroke();
}

const widths = new Map<string, number>();

/** To measure a text costs more than to write it. */
function widthOf(context: CanvasRenderingContext2D, text: string): number {
  let width = widths.get(text);
  if (width === undefined) {
    width = context.measureText(text).width;
    widths.set(text, width);
  }
  return width;
}

const TEXT_PX = 12;
const GAP_PX = 5;
/** Open data know names as long as a sentence. The popup has all of it. */
const LONGEST_LABEL = 32;
const shortened = (text: string) =>
  text.length > LONGEST_LABEL ? `${text.slice(0, LONGEST_LABEL - 1).trimEnd()}…` : text;

/** Beside the marks, where there is room. Returns where. */
export function writeLabels<T>(
  context: CanvasRenderingContext2D,
  room: TakenRoom,
  marks: readonly Mark<T>[],
  label: (place: T) => string | null,
): Rectangle[] {
  const written: Rectangle[] = [];
  context.font = CHART_FONT;
  context.textBaseline = 'middle';
  for (const { of, x, y, radius } of marks) {
    const name = label(of);
    if (!name) continue;
    const text = shortened(name);
    const width = widthOf(context, text);
    const boxFrom = (left: number) => ({ left, top: y - TEXT_PX / 2, width, height: TEXT_PX });
    const sides = [boxFrom(x + radius + GAP_PX), boxFrom(x - radius - GAP_PX - width)];
    const free = sides.find((side) => room.isFree(side));
    if (!free) continue;
    room.take(free);
    written.push(free);
    writeOnChart(context, text, free.left, y);
  }
  return written;
}

const CLUSTER_PX = 30;

export function paintClusters(
  context: CanvasRenderingContext2D,
  frame: Frame,
  clusters: readonly Cluster[],
): Mark<Cluster>[] {
  const marks = marksOf(frame, clusters, CLUSTER_PX / 2);
  context.font = CHART_FONT.replace('11px', 'bold 12px');
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  for (const { of, x, y, radius } of marks) {
    context.beginPath();
    context.arc(x, y, radius - 1, 0, 2 * Math.PI);
    context.fillStyle = INK;
    context.fill();
    context.lineWidth = 1.5;
    context.strokeStyle = UNKNOWN_COLOUR;
    context.stroke();
    context.fillStyle = PAPER;
    context.fillText(of.count < 1000 ? String(of.count) : `${Math.round(of.count / 1000)}k`, x, y + 1);
  }
  context.textAlign = 'start';
  return marks;
}

/** Zoom from which outlines are drawn stronger. */
const CLOSE_ZOOM = 13;

export function paintOutlines(
  context: CanvasRenderingContext2D,
  frame: Frame,
  places: readonly Place[],
  kinds: PlaceKinds,
) {
  const closeUp = frame.zoom >= CLOSE_ZOOM ? 1 : 0;
  for (const place of places.toReversed()) {
    const outline = outlineOf(place);
    if (!outline) continue;
    const { fillOpacity = 0.1, dash = [] } = kinds[place.kind] ?? {};
    const colour = colourOf(kinds, place);
    const trace = (shape: Pick<Outline, 'rings' | 'isArea'>) => {
      context.beginPath();
      for (const turn of worldShifts(frame, outline)) traceOutline(context, frame, shape, turn);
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
    context.lineWidth = (outline.isArea ? 1 : 2) + closeUp;
    context.setLineDash([...dash]);
    context.stroke();
  }
  context.globalAlpha = 1;
  context.setLineDash([]);
}

const NEAR_LINE_PX = 8;

/** All lines and areas at a point, the most important first. */
export function outlinesAt<T extends Place>(frame: Frame, places: readonly T[], x: number, y: number): T[] {
  return places.filter((place) => {
    const outline = outlineOf(place);
    return outline && isOnOutline(frame, outline, x, y, NEAR_LINE_PX);
  });
}
