/**
 * Creates a canvas for a picture that is drawn once and copied to others. It is in main memory, so that its content isn't lost when the
 * browser's graphics process crashes. Returns its context.
 */
export function lastingCanvas(width: number, height: number): OffscreenCanvasRenderingContext2D {
  const context = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true });
  if (!context) throw new Error('No memory left to draw');
  return context;
}
