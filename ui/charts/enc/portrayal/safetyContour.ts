import { ENC_TILE_SIZE, type EncFeature, onScreen, type TilePlace } from '../decodeEncTile';

const WIDTH_PX = 1.75;
const DIRECTIONS = Array.from({ length: 8 }, (_, i) => (i * Math.PI) / 4);

type Canvas = OffscreenCanvasRenderingContext2D;

/**
 * Draws the edge of the water that is deep enough for the boat, where its colour turns. Charted contours alone leave gaps:
 * some areas run from 1.8 to 9.1 m, and few charts have a contour at the sailor's own depth.
 */
export function drawSafetyContour(
  context: CanvasRenderingContext2D,
  features: readonly EncFeature[],
  place: TilePlace,
  colour: string,
): void {
  const areas = features.filter(({ type, style }) => type === 3 && style.water);
  const hasBoth = (['safe', 'unsafe'] as const).every((kind) =>
    areas.some(({ style }) => style.water === kind),
  );
  if (!hasBoth) return;
  const { width, height } = context.canvas;
  const empty = (): Canvas => {
    const canvas = new OffscreenCanvas(width, height).getContext('2d') as Canvas;
    canvas.scale(width / ENC_TILE_SIZE, height / ENC_TILE_SIZE);
    return canvas;
  };
  const draw = (on: Canvas, { canvas }: Canvas, x = 0, y = 0) =>
    on.drawImage(canvas, x, y, ENC_TILE_SIZE, ENC_TILE_SIZE);

  /** What is seen of such water: later areas lie on top. */
  const only = (kind: 'safe' | 'unsafe'): Canvas => {
    const mask = empty();
    for (const { geometry, style } of areas) {
      mask.beginPath();
      for (const ring of geometry) {
        for (const [i, spot] of ring.entries()) {
          const { x, y } = onScreen(place, spot);
          if (i === 0) mask.moveTo(x, y);
          else mask.lineTo(x, y);
        }
        mask.closePath();
      }
      mask.globalCompositeOperation = style.water === kind ? 'source-over' : 'destination-out';
      mask.fill();
    }
    return mask;
  };
  const [safe, unsafe] = [only('safe'), only('unsafe')];
  const edge = empty();
  for (const angle of DIRECTIONS) draw(edge, unsafe, WIDTH_PX * Math.cos(angle), WIDTH_PX * Math.sin(angle));
  edge.globalCompositeOperation = 'destination-in';
  draw(edge, safe);
  edge.globalCompositeOperation = 'source-in';
  edge.fillStyle = colour;
  edge.fillRect(0, 0, ENC_TILE_SIZE, ENC_TILE_SIZE);
  context.drawImage(edge.canvas, 0, 0, ENC_TILE_SIZE, ENC_TILE_SIZE);
}
