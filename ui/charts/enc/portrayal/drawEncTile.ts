import { type Spot, withoutOverlaps } from '../../../../common/withoutOverlaps';
import { ENC_TILE_SIZE, type EncFeature, onScreen, type TilePlace } from '../decodeEncTile';
import type { EncColorPalette } from './palettes';
import { drawSafetyContour } from './safetyContour';
import type { EncFeatureStyle } from './styleEncFeature';

/** The room that the text of a sounding takes. */
const LABEL_WIDTH_PX = 28;
const LABEL_HEIGHT_PX = 16;

/** The name of a contour stays this far from a tile's edge, where it would be cut off. */
const EDGE_PX = 14;

/** Shorter pieces of contours go without their name. */
const NAMED_CONTOUR_PX = 60;

/** Above land and lines, below marks and dangers. */
const SAFETY_CONTOUR_PRIORITY = 12;

const FONT = "B612, 'Noto Sans', system-ui, sans-serif";

export type SymbolImage = (address: string) => CanvasImageSource | null;

/** Draws a tile of 256 pixels. The canvas may have more of them, when its context is scaled. */
export function drawEncTile(
  context: CanvasRenderingContext2D,
  features: readonly EncFeature[],
  place: TilePlace,
  palette: EncColorPalette,
  symbol: SymbolImage,
): void {
  drawWaters(context, features, place, palette, (feature) => drawSymbols(context, feature, place, symbol));
  for (const label of labelsOf(features, place)) write(context, label, palette.HALO);
}

/** Symbols and texts alone, of those spots that `isShown` accepts: nothing cuts them at the border of another chart. */
export function drawEncMarks(
  context: CanvasRenderingContext2D,
  features: readonly EncFeature[],
  place: TilePlace,
  { HALO }: EncColorPalette,
  symbol: SymbolImage,
  isShown: (spot: Spot) => boolean,
): void {
  for (const feature of features)
    if (feature.type === 1) drawSymbols(context, feature, place, symbol, isShown);
  for (const label of labelsOf(features, place)) if (isShown(label)) write(context, label, HALO);
}

/** Areas and lines. `drawMark` is called for each feature that is a point, in its order among them. */
export function drawWaters(
  context: CanvasRenderingContext2D,
  features: readonly EncFeature[],
  place: TilePlace,
  { CHBLK }: EncColorPalette,
  drawMark: (feature: EncFeature) => void = () => {},
): void {
  const washed = new Set<string>();
  let hasContour = false;
  for (const feature of features) {
    const { type, geometry, style } = feature;
    if (!hasContour && style.priority > SAFETY_CONTOUR_PRIORITY) {
      drawSafetyContour(context, features, place, CHBLK);
      hasContour = true;
    }
    const parts = geometry.map((part) => part.map((spot) => onScreen(place, spot)));
    if (type === 1) {
      drawMark(feature);
    } else if (type === 2) {
      for (const line of parts) drawLine(context, line, style);
    } else {
      if (style.wash && !washed.has(style.wash)) wash(context, features, place, style.wash);
      if (style.wash) washed.add(style.wash);
      drawArea(context, parts, style);
    }
  }
  if (!hasContour) drawSafetyContour(context, features, place, CHBLK);
}

function drawSymbols(
  context: CanvasRenderingContext2D,
  { geometry, style }: EncFeature,
  place: TilePlace,
  symbol: SymbolImage,
  isShown: (spot: Spot) => boolean = () => true,
) {
  if (style.label !== undefined) return;
  for (const spot of geometry.flat().map((point) => onScreen(place, point)))
    if (isShown(spot)) drawSymbol(context, spot, style, symbol);
}

interface Label extends Spot {
  style: EncFeatureStyle;
}

/** The places of marks and dangers, and how far their symbols reach. */
const symbolsOf = (features: readonly EncFeature[], place: TilePlace) =>
  features.flatMap(({ type, geometry, style }) =>
    type === 1 && style.iconSvg
      ? geometry.flat().map((spot) => ({ ...onScreen(place, spot), reach: (style.iconSize ?? 16) / 2 }))
      : [],
  );

/**
 * Where labels would cover one another, the shallowest sounding stands, also in the next tile; then come contours. None
 * covers a symbol: there a shallow one moves below or above it, and all others are left out.
 */
function labelsOf(features: readonly EncFeature[], place: TilePlace): Label[] {
  const symbols = symbolsOf(features, place);
  const coveredBy = ({ x, y }: Spot) =>
    symbols.find(
      (mark) =>
        Math.abs(mark.x - x) < mark.reach + LABEL_WIDTH_PX / 3 &&
        Math.abs(mark.y - y) < mark.reach + LABEL_HEIGHT_PX / 3,
    );
  const besideSymbols = (label: Label): Label[] => {
    const mark = coveredBy(label);
    if (!mark) return [label];
    if (!label.style.isBold) return [];
    const away = mark.reach + LABEL_HEIGHT_PX / 2;
    const below = { ...label, y: mark.y + away };
    const above = { ...label, y: mark.y - away };
    return [coveredBy(below) && !coveredBy(above) ? above : below];
  };
  const soundings: Label[] = [];
  const contours: Label[] = [];
  for (const { type, geometry, style } of features) {
    if (style.label === undefined) continue;
    for (const part of geometry) {
      const line = part.map((spot) => onScreen(place, spot));
      if (type === 1) soundings.push(...line.flatMap((spot) => besideSymbols({ ...spot, style })));
      const middle = line[Math.floor(line.length / 2)];
      if (type === 2 && middle && isInside(middle) && lengthPx(line) >= NAMED_CONTOUR_PX) {
        contours.push(...besideSymbols({ ...middle, style }));
      }
    }
  }
  soundings.sort((a, b) => (a.style.depthM ?? 0) - (b.style.depthM ?? 0) || a.x - b.x || a.y - b.y);
  return withoutOverlaps([...soundings, ...contours], LABEL_WIDTH_PX, LABEL_HEIGHT_PX);
}

const isInside = ({ x, y }: Spot) => Math.min(x, y, ENC_TILE_SIZE - x, ENC_TILE_SIZE - y) > EDGE_PX;

const lengthPx = (line: readonly Spot[]) =>
  line.reduce((sum, { x, y }, i) => {
    const from = line[i - 1];
    return from ? sum + Math.hypot(x - from.x, y - from.y) : sum;
  }, 0);

function trace(context: CanvasRenderingContext2D, line: readonly Spot[]) {
  for (const [i, { x, y }] of line.entries()) {
    if (i === 0) context.moveTo(x, y);
    else context.lineTo(x, y);
  }
}

/** Colours all such areas at once: where several rules hold, the water must not turn dark. */
function wash(
  context: CanvasRenderingContext2D,
  features: readonly EncFeature[],
  place: TilePlace,
  colour: string,
) {
  const areas = features.filter(({ type, style }) => type === 3 && style.wash === colour);
  context.beginPath();
  for (const ring of areas.flatMap(({ geometry }) => geometry)) {
    trace(
      context,
      ring.map((spot) => onScreen(place, spot)),
    );
    context.closePath();
  }
  context.globalAlpha = areas[0]?.style.fillOpacity ?? 1;
  context.fillStyle = colour;
  context.fill();
  context.globalAlpha = 1;
}

function drawArea(
  context: CanvasRenderingContext2D,
  rings: readonly (readonly Spot[])[],
  style: EncFeatureStyle,
) {
  context.beginPath();
  for (const ring of rings) {
    trace(context, ring);
    context.closePath();
  }
  if (style.fillColor) {
    context.globalAlpha = style.fillOpacity ?? 0.7;
    context.fillStyle = style.fillColor;
    context.fill();
    context.globalAlpha = 1;
  }
  if (style.strokeColor) stroke(context, style);
}

function stroke(
  context: CanvasRenderingContext2D,
  { strokeColor, strokeWidth, strokeDash }: EncFeatureStyle,
) {
  context.strokeStyle = strokeColor ?? '#888';
  context.lineWidth = strokeWidth ?? 1;
  context.setLineDash(strokeDash ?? []);
  context.stroke();
  context.setLineDash([]);
}

function drawLine(context: CanvasRenderingContext2D, line: readonly Spot[], style: EncFeatureStyle) {
  context.beginPath();
  trace(context, line);
  stroke(context, style);
}

function write(context: CanvasRenderingContext2D, { x, y, style }: Label, halo: string) {
  context.font = `${style.isBold ? 'bold ' : ''}${style.labelSize ?? 11}px ${FONT}`;
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.lineJoin = 'round';
  context.lineWidth = 3;
  context.strokeStyle = halo;
  context.strokeText(style.label ?? '', x, y);
  context.fillStyle = style.labelColor ?? '#888';
  context.fillText(style.label ?? '', x, y);
}

function drawSymbol(
  context: CanvasRenderingContext2D,
  { x, y }: Spot,
  style: EncFeatureStyle,
  symbol: SymbolImage,
) {
  const size = style.iconSize ?? 16;
  const image = style.iconSvg && symbol(style.iconSvg);
  if (image) {
    context.drawImage(image, x - size / 2, y - size / 2, size, size);
    return;
  }
  context.beginPath();
  context.arc(x, y, style.iconSvg ? size / 3 : 2, 0, 2 * Math.PI);
  context.fillStyle = style.fillColor ?? style.strokeColor ?? '#c8008c';
  context.fill();
}
