import { type Spot, withoutOverlaps } from '../../../../common/withoutOverlaps';
import { ENC_TILE_SIZE, type EncFeature, type TileTransform, toScreen } from '../decodeEncTile';
import type { EncColorPalette } from './palettes';
import { drawSafetyContour } from './safetyContour';
import type { EncFeatureStyle } from './styleEncFeature';

/** The space that is reserved for a label. */
const LABEL_WIDTH_PX = 28;
const LABEL_HEIGHT_PX = 16;

/** Minimum distance of a contour's label from the tile's edge, which would cut it off. */
const EDGE_PX = 14;

/** Minimum length of a contour line that gets a label. */
const MIN_LABELLED_CONTOUR_PX = 60;

/**
 * Priority of the safety contour in the drawing order: above areas and most lines, below the coastline, buoys, beacons and
 * dangers.
 */
const SAFETY_CONTOUR_PRIORITY = 12;

const FONT = "B612, 'Noto Sans', system-ui, sans-serif";

/** Returns the image for a symbol's address, or null until it has loaded. */
export type SymbolImage = (address: string) => CanvasImageSource | null;

/** Draws a whole tile in units of 256 by 256. For a canvas of a higher resolution, scale the context. */
export function drawEncTile(
  context: CanvasRenderingContext2D,
  features: readonly EncFeature[],
  transform: TileTransform,
  palette: EncColorPalette,
  symbol: SymbolImage,
): void {
  drawAreasAndLines(context, features, transform, palette, (feature) =>
    drawSymbols(context, feature, transform, symbol),
  );
  for (const label of labelsOf(features, transform)) write(context, label, palette.HALO);
}

/** Draws only the symbols and labels whose positions `isShown` accepts, without clipping them. */
export function drawEncMarks(
  context: CanvasRenderingContext2D,
  features: readonly EncFeature[],
  transform: TileTransform,
  { HALO }: EncColorPalette,
  symbol: SymbolImage,
  isShown: (spot: Spot) => boolean,
): void {
  for (const feature of features)
    if (feature.type === 1) drawSymbols(context, feature, transform, symbol, isShown);
  for (const label of labelsOf(features, transform)) if (isShown(label)) write(context, label, HALO);
}

/** Draws areas, lines and the safety contour. Calls `drawMark` for each point feature, at its turn in the drawing order. */
export function drawAreasAndLines(
  context: CanvasRenderingContext2D,
  features: readonly EncFeature[],
  transform: TileTransform,
  { CHBLK }: EncColorPalette,
  drawMark: (feature: EncFeature) => void = () => {},
): void {
  const drawnWashes = new Set<string>();
  let hasSafetyContour = false;
  for (const feature of features) {
    const { type, geometry, style } = feature;
    if (!hasSafetyContour && style.priority > SAFETY_CONTOUR_PRIORITY) {
      drawSafetyContour(context, features, transform, CHBLK);
      hasSafetyContour = true;
    }
    const parts = geometry.map((part) => part.map((spot) => toScreen(transform, spot)));
    if (type === 1) {
      drawMark(feature);
    } else if (type === 2) {
      for (const line of parts) drawLine(context, line, style);
    } else {
      if (style.wash && !drawnWashes.has(style.wash)) {
        drawWash(context, features, transform, style.wash);
        drawnWashes.add(style.wash);
      }
      drawArea(context, parts, style);
    }
  }
  if (!hasSafetyContour) drawSafetyContour(context, features, transform, CHBLK);
}

function drawSymbols(
  context: CanvasRenderingContext2D,
  { geometry, style }: EncFeature,
  transform: TileTransform,
  symbol: SymbolImage,
  isShown: (spot: Spot) => boolean = () => true,
) {
  if (style.label !== undefined) return;
  for (const spot of geometry.flat().map((point) => toScreen(transform, point)))
    if (isShown(spot)) drawSymbol(context, spot, style, symbol);
}

interface Label extends Spot {
  style: EncFeatureStyle;
}

/** Returns the positions of all symbols, and how far they reach from there. */
const symbolsOf = (features: readonly EncFeature[], transform: TileTransform) =>
  features.flatMap(({ type, geometry, style }) =>
    type === 1 && style.iconSvg
      ? geometry.flat().map((spot) => ({ ...toScreen(transform, spot), reach: (style.iconSize ?? 16) / 2 }))
      : [],
  );

/**
 * Returns the labels of soundings and contours, without overlaps. The shallowest soundings take precedence, contours come last.
 * The order doesn't depend on the tile, so that neighbouring tiles match. A label that would cover a symbol is left out, but
 * the label of a shallow sounding is moved below or above the symbol.
 */
function labelsOf(features: readonly EncFeature[], transform: TileTransform): Label[] {
  const symbols = symbolsOf(features, transform);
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
      const line = part.map((spot) => toScreen(transform, spot));
      if (type === 1) soundings.push(...line.flatMap((spot) => besideSymbols({ ...spot, style })));
      const middle = line[Math.floor(line.length / 2)];
      if (type === 2 && middle && isInside(middle) && lengthPx(line) >= MIN_LABELLED_CONTOUR_PX) {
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

/** Fills all areas with the same wash colour in one go, so that overlapping ones don't get darker. */
function drawWash(
  context: CanvasRenderingContext2D,
  features: readonly EncFeature[],
  transform: TileTransform,
  colour: string,
) {
  const areas = features.filter(({ type, style }) => type === 3 && style.wash === colour);
  context.beginPath();
  for (const ring of areas.flatMap(({ geometry }) => geometry)) {
    trace(
      context,
      ring.map((spot) => toScreen(transform, spot)),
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
