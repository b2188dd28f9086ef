import type { Box } from '../../../common/shipDetection';

interface Size {
  width: number;
  height: number;
}

const drawing = ({ width, height }: Size, shapes: string) =>
  Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${shapes}</svg>`);

/** Draws frames round the ships, as an SVG overlay. Their light and dark lines are visible on both sky and sea. */
export function framesAround(
  ships: readonly { id: string; box: Box }[],
  size: Size,
  selectedId?: string,
): Buffer {
  const frames = ships.map(({ id, box }) => {
    const place = `x="${box.left * size.width}" y="${box.top * size.height}"`;
    const rect = `<rect ${place} width="${box.width * size.width}" height="${box.height * size.height}" fill="none"`;
    const colour = id === selectedId ? '#ffc940' : '#ffffff';
    return `${rect} stroke="#0a1628" stroke-width="5"/>${rect} stroke="${colour}" stroke-width="2.5"/>`;
  });
  return drawing(size, frames.join(''));
}

/**
 * An overlay that crosses out the last image of a camera that no longer sends any. It could otherwise pass for a calm
 * and empty sea.
 */
export const crossOverlay = (size: Size): Buffer =>
  drawing(
    size,
    `<rect width="100%" height="100%" fill="#0a1628" opacity=".65"/>
<g stroke="#ff6b5e" stroke-width="8"><line x2="100%" y2="100%"/><line x1="100%" x2="0" y2="100%"/></g>`,
  );
