import { mercatorX, mercatorY, shoresAt } from './coast';
import { palettePng, type Rgb } from './png';

/** An area of the Web Mercator map, as fractions of its width and height. */
export interface MapArea {
  west: number;
  north: number;
  east: number;
  south: number;
}

export interface MapColours {
  sea: Rgb;
  land: Rgb;
}

export const MAP_COLOURS = {
  dark: { sea: [14, 24, 38], land: [44, 56, 68] },
  light: { sea: [170, 211, 223], land: [242, 239, 233] },
  ocean: { sea: [150, 190, 225], land: [226, 226, 214] },
  chart: { sea: [214, 234, 246], land: [247, 230, 178] },
} satisfies Record<string, MapColours>;

/** Colours between sea and land, which smooth the coast. */
const SHADES = 16;
/** Lines sampled for each row of pixels. */
const LINES_A_PIXEL = 2;

export function tileArea(z: number, x: number, y: number): MapArea {
  const size = 1 / 2 ** z;
  return { west: x * size, north: y * size, east: (x + 1) * size, south: (y + 1) * size };
}

/** Converts a bounding box in metres of EPSG:3857, as in a WMS request. */
export function metresArea([west = 0, south = 0, east = 0, north = 0]: number[]): MapArea {
  const world = 2 * Math.PI * 6_378_137;
  return {
    west: 0.5 + west / world,
    north: 0.5 - north / world,
    east: 0.5 + east / world,
    south: 0.5 - south / world,
  };
}

export function degreesArea([west = 0, south = 0, east = 0, north = 0]: number[]): MapArea {
  return { west: mercatorX(west), north: mercatorY(north), east: mercatorX(east), south: mercatorY(south) };
}

/** Adds to each pixel of a row the fraction of it that lies between two positions. */
function cover(row: Float32Array, from: number, to: number) {
  const [start, end] = [Math.max(0, from), Math.min(row.length, to)];
  for (let pixel = Math.floor(start); pixel < end; pixel++) {
    row[pixel] = (row[pixel] ?? 0) + Math.min(end, pixel + 1) - Math.max(start, pixel);
  }
}

/** Draws the land and sea of an area as a PNG. */
export function drawMap(area: MapArea, width: number, height: number, { sea, land }: MapColours): Buffer {
  const pixels = new Uint8Array(width * height);
  const row = new Float32Array(width);
  const toPixel = (x: number) => ((x - area.west) / (area.east - area.west)) * width;
  for (let y = 0; y < height; y++) {
    row.fill(0);
    for (let line = 0; line < LINES_A_PIXEL; line++) {
      const fraction = (y + (line + 0.5) / LINES_A_PIXEL) / height;
      const shores = shoresAt(area.north + fraction * (area.south - area.north));
      for (let i = 1; i < shores.length; i += 2) {
        cover(row, toPixel(shores[i - 1] as number), toPixel(shores[i] as number));
      }
    }
    for (let x = 0; x < width; x++) {
      pixels[y * width + x] = Math.round(((row[x] as number) / LINES_A_PIXEL) * (SHADES - 1));
    }
  }
  const shades = Array.from({ length: SHADES }, (_, shade): Rgb => {
    const mix = (from: number, to: number) => Math.round(from + ((to - from) * shade) / (SHADES - 1));
    return [mix(sea[0], land[0]), mix(sea[1], land[1]), mix(sea[2], land[2])];
  });
  return palettePng(width, height, pixels, shades);
}
