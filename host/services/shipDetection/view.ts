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
  const heel = (heelDeg * Math.PI) / 180;
  return [x * Math.cos(heel) + y * Math.sin(heel), y * Math.cos(heel) - x * Math.sin(heel)];
}

const ROWS = 90;
const COLUMNS = 48;
/** How many rows above and below an edge are compared. */
const BAND = 4;
/** Of 255. A weaker edge is no horizon. */
const FAINT = 4;

/** How bright the picture is, from 0 to 255, and how far the horizon lies below its middle, in pixels. */
export function lightAndHorizon(
  { width, height, rgb }: Picture,
  heelDeg: number,
): { brightness: number; horizonY: number } {
  const rows = Array.from({ length: ROWS }, (_, row) =>
    Array.from({ length: COLUMNS }, (_, column) => {
      const [x, y] = tilted(
        ((column + 0.5) / COLUMNS - 0.5) * width,
        ((row + 0.5) / ROWS - 0.5) * height,
        heelDeg,
      );
      const [left, top] = [Math.floor(x + width / 2), Math.floor(y + height / 2)];
      if (left < 0 || top < 0 || left >= width || top >= height) return null;
      const at = 3 * (top * width + left);
      return 0.3 * (rgb[at] as number) + 0.59 * (rgb[at + 1] as number) + 0.11 * (rgb[at + 2] as number);
    }),
  );
  const seen = rows.flat().filter((light) => light !== null);
  const brightness = seen.reduce((sum, light) => sum + light, 0) / seen.length;
  let horizon = { row: ROWS / 2, edge: FAINT };
  for (let row = ROWS / 6; row <= (ROWS * 5) / 6; row++) {
    // In the middle of all columns: a ship covers only a few of them.
    const edges = Array.from({ length: COLUMNS }, (_, column) => {
      let step = 0;
      for (let i = 0; i < BAND; i++) {
        const above = rows[row - 1 - i]?.[column] ?? null;
        const below = rows[row + i]?.[column] ?? null;
        if (above === null || below === null) return null;
        step += (above - below) / BAND;
      }
      return Math.abs(step);
    }).filter((edge) => edge !== null);
    const edge = edges.sort((a, b) => a - b)[edges.length >> 1] ?? 0;
    if (edge > horizon.edge) horizon = { row, edge };
  }
  return { brightness, horizonY: (horizon.row / ROWS - 0.5) * height };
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
