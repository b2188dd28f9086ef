import { RAD } from '../../../common/angles';

/** One still picture, as rows of red, green and blue. */
export interface Picture {
  width: number;
  height: number;
  rgb: Uint8Array;
}

/** A square part of the levelled picture. Its middle counts in pixels from the picture's middle, to the right and down. */
export interface View {
  x: number;
  y: number;
  side: number;
}

/** Where a point of the levelled picture lies in the picture of a boat that heels; to starboard is positive. */
export function tilted(x: number, y: number, heelDeg: number): [x: number, y: number] {
  const heel = heelDeg * RAD;
  return [x * Math.cos(heel) + y * Math.sin(heel), y * Math.cos(heel) - x * Math.sin(heel)];
}

/** The whole picture, and three parts along the horizon, in which ships of half the size are found. */
export function viewsOf({ width, height }: Picture, horizonY: number): View[] {
  const side = 0.4 * width;
  const room = Math.max(0, (height - side) / 2);
  const y = Math.min(room, Math.max(-room, horizonY - side / 10)); // ships stand up above it
  return [
    { x: 0, y: 0, side: Math.max(width, height) },
    ...[-0.3, 0, 0.3].map((part) => ({ x: part * width, y, side })),
  ];
}
