import type { MotionField } from './motionField';
import type { Swarm } from './swarm';

/** Pictures are painted pixel by pixel: that costs the same with any number of particles, and needs no graphics card. */
export interface Picture {
  width: number;
  height: number;
  /** Alpha, blue, green and red, as the computer stores them. */
  pixels: Uint32Array;
}

const WHITE = 0x00ff_ffff;

/** What is left of each opacity after a step. Every trail ends, unlike with a canvas' own blending. */
export function fadeTable(share: number): Uint8Array {
  return Uint8Array.from({ length: 256 }, (_, alpha) => Math.max(0, Math.floor(alpha * (1 - share)) - 1));
}

/** Every so many rows, beginning with `first`. */
export function fade({ width, height, pixels }: Picture, table: Uint8Array, first = 0, every = 1) {
  for (let row = first; row < height; row += every) {
    for (let i = row * width; i < (row + 1) * width; i++) {
      const pixel = pixels[i] as number;
      if (pixel === 0) continue;
      const alpha = table[pixel >>> 24] as number;
      pixels[i] = alpha === 0 ? 0 : (alpha << 24) | (pixel & WHITE);
    }
  }
}

/** "#4ade80" as the pixels hold it, without its opacity. */
export function pixelColour(hex: string): number {
  const rgb = Number.parseInt(hex.slice(1), 16);
  return ((rgb & 0xff) << 16) | (rgb & 0xff00) | (rgb >> 16);
}

export interface DotLook {
  /** By how much there is, in half units: the colour and its opacity. */
  palette: Uint32Array;
  /** Pixels across, by the same. */
  sizes: Uint8Array;
}

export const PALETTE_STEPS = 128;
const PALETTE_PER_UNIT = 2;

export function dotLook(
  of: (amount: number) => { colour: string; opacity: number; sizePx: number },
): DotLook {
  const steps = Array.from({ length: PALETTE_STEPS }, (_, i) => of(i / PALETTE_PER_UNIT));
  return {
    palette: Uint32Array.from(
      steps,
      ({ colour, opacity }) => (Math.round(opacity * 255) << 24) | pixelColour(colour),
    ),
    sizes: Uint8Array.from(steps, ({ sizePx }) => sizePx),
  };
}

function dot({ width, height, pixels }: Picture, x: number, y: number, size: number, colour: number) {
  for (let row = Math.max(0, y); row < Math.min(height, y + size); row++)
    for (let column = Math.max(0, x); column < Math.min(width, x + size); column++)
      pixels[row * width + column] = colour;
}

/** A dot for each particle. What it painted before stays, fades, and so draws its trail. */
export function paintDots(picture: Picture, swarm: Swarm, { amounts }: MotionField, look: DotLook) {
  const { palette, sizes } = look;
  for (let i = 0; i < swarm.count; i++) {
    const cell = swarm.cells[i] as number;
    if (cell < 0) continue;
    const step = Math.min(PALETTE_STEPS - 1, ((amounts[cell] as number) * PALETTE_PER_UNIT) | 0);
    const x = (swarm.x[i] as number) | 0;
    const y = (swarm.y[i] as number) | 0;
    dot(picture, x, y, sizes[step] as number, palette[step] as number);
  }
}

/** The next dot lies over the head, so that only the newest one is white. */
export function paintHeads(picture: Picture, swarm: Swarm) {
  for (let i = 0; i < swarm.count; i++)
    if ((swarm.cells[i] as number) >= 0)
      dot(picture, (swarm.x[i] as number) | 0, (swarm.y[i] as number) | 0, 1, 0xffff_ffff);
}
