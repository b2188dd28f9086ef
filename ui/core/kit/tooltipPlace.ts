import type { Box, Place } from './freePlace';

const GAP_PX = 4;

/** A control that can be pressed. What saves lives is covered only where every place would. */
export interface Control extends Box {
  isVital?: boolean;
}
const VITAL_WEIGHS = 1000;

const inside = (value: number, length: number, room: number) =>
  Math.max(GAP_PX, Math.min(value, room - length - GAP_PX));

const touches = (a: Box, b: Box) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;

/**
 * Where a tooltip stands: on the wished side of its control, unless it would lie over others there. `controls` are all that
 * can be pressed, the control itself among them. Where no side is free it covers as few as can be.
 */
export function tooltipPlace(
  anchor: Box,
  { width, height }: Pick<Box, 'width' | 'height'>,
  room: Pick<Box, 'width' | 'height'>,
  wish: 'top' | 'bottom',
  controls: readonly Control[],
): Place {
  const middle = anchor.x + anchor.width / 2 - width / 2;
  const above = { x: middle, y: anchor.y - height - GAP_PX };
  const below = { x: middle, y: anchor.y + anchor.height + GAP_PX };
  const centre = anchor.y + anchor.height / 2 - height / 2;
  const left = { x: anchor.x - width - GAP_PX, y: centre };
  const right = { x: anchor.x + anchor.width + GAP_PX, y: centre };
  const places = [...(wish === 'top' ? [above, below] : [below, above]), left, right].map(({ x, y }) => ({
    x: inside(x, width, room.width),
    y: inside(y, height, room.height),
  }));
  const covered = ({ x, y }: Place) =>
    controls
      .filter((control) => touches({ x, y, width, height }, control))
      .reduce((sum, { isVital }) => sum + (isVital ? VITAL_WEIGHS : 1), 0) +
    (touches({ x, y, width, height }, anchor) ? controls.length : 0);
  return places.reduce((best, place) => (covered(place) < covered(best) ? place : best));
}
