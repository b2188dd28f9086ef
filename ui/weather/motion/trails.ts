import type { MotionField } from './motionField';
import type { Swarm } from './swarm';

/** An image that is painted pixel by pixel, which is fast without a graphics card and with any number of particles. */
export interface PixelImage {
  width: number;
  height: number;
  /** RGBA bytes as little-endian words: alpha, blue, green, red. */
  pixels: Uint32Array;
}

const WHITE = 0x00ff_ffff;

/**
 * Table with the opacity after fading by `share`, for each opacity from 0 to 255. After repeated fading it reaches 0; with the
 * canvas's own blending traces would remain.
 */
export function fadeTable(share: number): Uint8Array {
  return Uint8Array.from({ length: 256 }, (_, alpha) => Math.max(0, Math.floor(alpha * (1 - share)) - 1));
}

/** Fades every n-th row, beginning with `first`. */
export function fade({ width, height, pixels }: PixelImage, table: Uint8Array, first = 0, every = 1) {
  for (let row = first; row < height; row += every) {
    for (let i = row * width; i < (row + 1) * width; i++) {
      const pixel = pixels[i] as number;
      if (pixel === 0) continue;
      const alpha = table[pixel >>> 24] as number;
      pixels[i] = alpha === 0 ? 0 : (alpha << 24) | (pixel & WHITE);
    }
  }
}

/** Converts "#4ade80" to a pixel with an opacity of 0. */
export function pixelColour(hex: string): number {
  const rgb = Number.parseInt(hex.slice(1), 16);
  return ((rgb & 0xff) << 16) | (rgb & 0xff00) | (rgb >> 16);
}

/** Colours and sizes of the dots by the strength of wind or waves. */
export interface DotLook {
  /** Colour with opacity for each wind speed or wave height, in steps of half a knot or half a metre. */
  palette: Uint32Array;
  /** Width in pixels by the same steps. */
  sizes: Uint8Array;
}

/** Number of colours and sizes in a `DotLook`. */
export const PALETTE_STEPS = 128;
const PALETTE_PER_UNIT = 2;

/** Computes a `DotLook` from a function of the wind speed or wave height. */
export function dotLook(
  lookFor: (amount: number) => { colour: string; opacity: number; sizePx: number },
): DotLook {
  const steps = Array.from({ length: PALETTE_STEPS }, (_, i) => lookFor(i / PALETTE_PER_UNIT));
  return {
    palette: Uint32Array.from(
      steps,
      ({ colour, opacity }) => (Math.round(opacity * 255) << 24) | pixelColour(colour),
    ),
    sizes: Uint8Array.from(steps, ({ sizePx }) => sizePx),
  };
}

function dot({ width, height, pixels }: PixelImage, x: number, y: number, size: number, colour: number) {
  for (let row = Math.max(0, y); row < Math.min(height, y + size); row++)
    for (let column = Math.max(0, x); column < Math.min(width, x + size); column++)
      pixels[row * width + column] = colour;
}

/** Paints a dot for each particle. Earlier dots stay and fade, which makes the trail. */
export function paintDots(pixelImage: PixelImage, swarm: Swarm, { amounts }: MotionField, look: DotLook) {
  const { palette, sizes } = look;
  for (let i = 0; i < swarm.count; i++) {
    const cell = swarm.cells[i] as number;
    if (cell < 0) continue;
    const step = Math.min(PALETTE_STEPS - 1, ((amounts[cell] as number) * PALETTE_PER_UNIT) | 0);
    const x = (swarm.x[i] as number) | 0;
    const y = (swarm.y[i] as number) | 0;
    dot(pixelImage, x, y, sizes[step] as number, palette[step] as number);
  }
}

/** Paints a white head on each trail. The next dot covers it. */
export function paintHeads(pixelImage: PixelImage, swarm: Swarm) {
  for (let i = 0; i < swarm.count; i++)
    if ((swarm.cells[i] as number) >= 0)
      dot(pixelImage, (swarm.x[i] as number) | 0, (swarm.y[i] as number) | 0, 1, 0xffff_ffff);
}
