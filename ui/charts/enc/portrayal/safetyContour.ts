import { ENC_TILE_SIZE, type EncFeature, type TileTransform, toScreen } from '../decodeEncTile';

const WIDTH_PX = 1.75;
const DIRECTIONS = Array.from({ length: 8 }, (_, i) => (i * Math.PI) / 4);

type Canvas = OffscreenCanvasRenderingContext2D;

/**
 * Draws the edge between safe and unsafe water. Charted contours can't be used, because few charts have one at the sailor's
 * safety depth. A depth area that is only partly deep enough counts as unsafe.
 */
export function drawSafetyContour(
  context: CanvasRenderingContext2D,
  features: readonly EncFeature[],
  transform: TileTransform,
  colour: string,
): void {
  const areas = features.filter(({ type, style }) => type === 3 && style.water);
  const hasSafeAndUnsafe = (['safe', 'unsafe'] as const).every((kind) =>
    areas.some(({ style }) => style.water === kind),
  );
  if (!hasSafeAndUnsafe) return;
  const { width, height } = context.canvas;
  const newCanvas = (): Canvas => {
    const canvas = new OffscreenCanvas(width, height).getContext('2d') as Canvas;
    canvas.scale(width / ENC_TILE_SIZE, height / ENC_TILE_SIZE);
    return canvas;
  };
  const copy = ({ canvas }: Canvas, target: Canvas, x = 0, y = 0) =>
    target.drawImage(canvas, x, y, ENC_TILE_SIZE, ENC_TILE_SIZE);

  /** Returns a mask of the water of one kind. Later areas cover earlier ones. */
  const maskOf = (kind: 'safe' | 'unsafe'): Canvas => {
    const mask = newCanvas();
    for (const { geometry, style } of areas) {
      mask.beginPath();
      for (const ring of geometry) {
        for (const [i, spot] of ring.entries()) {
          const { x, y } = toScreen(transform, spot);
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
  // The contour is where the unsafe water, widened by the width of the line, overlaps the safe water.
  const unsafe = maskOf('unsafe');
  const edge = newCanvas();
  for (const angle of DIRECTIONS) copy(unsafe, edge, WIDTH_PX * Math.cos(angle), WIDTH_PX * Math.sin(angle));
  edge.globalCompositeOperation = 'destination-in';
  copy(maskOf('safe'), edge);
  edge.globalCompositeOperation = 'source-in';
  edge.fillStyle = colour;
  edge.fillRect(0, 0, ENC_TILE_SIZE, ENC_TILE_SIZE);
  context.drawImage(edge.canvas, 0, 0, ENC_TILE_SIZE, ENC_TILE_SIZE);
}
