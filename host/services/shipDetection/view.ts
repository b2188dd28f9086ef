import { RAD } from '../../../common/angles';

/** An image as rows of pixels, each with a byte for red, green and blue. */
export interface RgbImage {
  width: number;
  height: number;
  rgb: Uint8Array;
}

/**
 * A square part of the levelled image: the camera's image, turned so that the horizon is level. `x` and `y` are the distance of the
 * part's middle from the image's middle, in pixels.
 */
export interface View {
  x: number;
  y: number;
  side: number;
}

/** Converts a point of the levelled image to the original one. A heel to starboard is positive. */
export function tilted(x: number, y: number, heelDeg: number): [x: number, y: number] {
  const heel = heelDeg * RAD;
  return [x * Math.cos(heel) + y * Math.sin(heel), y * Math.cos(heel) - x * Math.sin(heel)];
}

/**
 * The views to search: the whole image, and three parts along the horizon. The model gets these parts enlarged, and finds ships
 * in them that are too small in the whole image.
 */
export function viewsOf({ width, height }: RgbImage, horizonY: number): View[] {
  const side = 0.4 * width;
  const maxOffset = Math.max(0, (height - side) / 2);
  const y = Math.min(maxOffset, Math.max(-maxOffset, horizonY - side / 10)); // higher, because ships rise above the horizon
  return [
    { x: 0, y: 0, side: Math.max(width, height) },
    ...[-0.3, 0, 0.3].map((share) => ({ x: share * width, y, side })),
  ];
}
