import { type LatLng, shiftsIntoView, unwrapLongitude } from '../../../../common/sphere';
import { boxOfFrame, type Frame, xInFrame, yInFrame } from './mercator';

/** Squares of so many degrees round their places, which stand that far apart. */
export interface GridCells {
  places: readonly (LatLng & { colour: string })[];
  stepDeg: number;
  opacity: number;
}

/** One pixel for each cell, north up. */
interface Picture {
  image: OffscreenCanvas;
  north: number;
  west: number;
}

const pictures = new WeakMap<GridCells, Picture>();

function pictureOf(cells: GridCells): Picture {
  let picture = pictures.get(cells);
  if (!picture) {
    picture = drawPicture(cells);
    pictures.set(cells, picture);
  }
  return picture;
}

function drawPicture({ places, stepDeg }: GridCells): Picture {
  const near = places[0]?.lng ?? 0;
  let [south, north, west, east] = [Infinity, -Infinity, Infinity, -Infinity];
  for (const place of places) {
    const lng = unwrapLongitude(place.lng, near);
    [south, north] = [Math.min(south, place.lat), Math.max(north, place.lat)];
    [west, east] = [Math.min(west, lng), Math.max(east, lng)];
  }
  const steps = (degrees: number) => Math.round(degrees / stepDeg);
  const image = new OffscreenCanvas(steps(east - west) + 1, steps(north - south) + 1);
  const context = image.getContext('2d');
  if (context)
    for (const { lat, lng, colour } of places) {
      context.fillStyle = colour;
      context.fillRect(steps(unwrapLongitude(lng, near) - west), steps(north - lat), 1, 1);
    }
  return { image, north: north + stepDeg / 2, west: west - stepDeg / 2 };
}

/**
 * Row by row, because the chart stretches them the more the further they lie from the equator. Returns whether any
 * stands in the frame.
 */
export function paintCells(context: CanvasRenderingContext2D, frame: Frame, cells: GridCells): boolean {
  if (cells.places.length === 0) return false;
  const { image, north, west } = pictureOf(cells);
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
      const [top, bottom] = [yOf(row), yOf(row + 1)];
      if (bottom <= 0 || top >= frame.height) continue;
      context.drawImage(image, 0, row, image.width, 1, left, top, width, bottom - top);
      isAny = true;
    }
  }
  context.restore();
  return isAny;
}
