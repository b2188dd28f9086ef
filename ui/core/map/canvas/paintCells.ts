import { type LatLng, shiftsIntoView, unwrapLongitude } from '../../../../common/sphere';
import { lastingCanvas } from './lastingCanvas';
import { boxOfFrame, type Frame, xInFrame, yInFrame } from './mercator';

/** A grid of coloured squares. `places` are the centres of the squares, whose sides are `stepDeg` long. */
export interface GridCells {
  places: readonly (LatLng & { colour: string })[];
  stepDeg: number;
  opacity: number;
}

/** The grid as an image with one pixel for each cell, north up. */
interface GridImage {
  image: OffscreenCanvas;
  north: number;
  west: number;
}

const cachedImages = new WeakMap<GridCells, GridImage>();

function imageOf(cells: GridCells): GridImage {
  let image = cachedImages.get(cells);
  if (!image) {
    image = drawImage(cells);
    cachedImages.set(cells, image);
  }
  return image;
}

function drawImage({ places, stepDeg }: GridCells): GridImage {
  const near = places[0]?.lng ?? 0; // keeps a grid across 180° together
  let south = Infinity;
  let north = -Infinity;
  let west = Infinity;
  let east = -Infinity;
  for (const place of places) {
    const lng = unwrapLongitude(place.lng, near);
    south = Math.min(south, place.lat);
    north = Math.max(north, place.lat);
    west = Math.min(west, lng);
    east = Math.max(east, lng);
  }
  const steps = (degrees: number) => Math.round(degrees / stepDeg);
  const context = lastingCanvas(steps(east - west) + 1, steps(north - south) + 1);
  for (const { lat, lng, colour } of places) {
    context.fillStyle = colour;
    context.fillRect(steps(unwrapLongitude(lng, near) - west), steps(north - lat), 1, 1);
  }
  return { image: context.canvas, north: north + stepDeg / 2, west: west - stepDeg / 2 };
}

/**
 * Paints a grid row by row, because the projection stretches each row differently. Returns whether any of it is in the frame.
 */
export function paintCells(context: CanvasRenderingContext2D, frame: Frame, cells: GridCells): boolean {
  if (cells.places.length === 0) return false;
  const { image, north, west } = imageOf(cells);
  const { stepDeg, opacity } = cells;
  const east = west + image.width * stepDeg;
  const yOf = (row: number) => Math.round(yInFrame(frame, north - row * stepDeg));
  let isAny = false;
  context.save();
  context.globalAlpha = opacity;
  context.imageSmoothingEnabled = false;
  for (const shift of shiftsIntoView(boxOfFrame(frame), west, east)) {
    const left = xInFrame(frame, west + shift);
    const width = xInFrame(frame, east + shift) - left;
    for (let row = 0; row < image.height; row++) {
      const top = yOf(row);
      const bottom = yOf(row + 1);
      if (bottom <= 0 || top >= frame.height) continue;
      context.drawImage(image, 0, row, image.width, 1, left, top, width, bottom - top);
      isAny = true;
    }
  }
  context.restore();
  return isAny;
}
