import { type Box, overlaps, type Place } from './freePlace';

const GAP_PX = 4;

/** A button or field that a tooltip should not cover. */
export interface Control extends Box {
  /** Needed to save lives, so it is only covered if there is no other way. */
  isVital?: boolean;
}
/** Cost of covering a vital control. Any other control costs 1. */
const VITAL_WEIGHT = 1000;

const clamp = (value: number, length: number, room: number) =>
  Math.max(GAP_PX, Math.min(value, room - length - GAP_PX));

/**
 * The place of a tooltip: on the preferred side of its control (the anchor), or on the side where it covers the fewest
 * other controls. `controls` lists every control on the screen, the anchor included.
 */
export function tooltipPlace(
  anchor: Box,
  { width, height }: Pick<Box, 'width' | 'height'>,
  room: Pick<Box, 'width' | 'height'>,
  preferred: 'top' | 'bottom',
  controls: readonly Control[],
): Place {
  const centreX = anchor.x + anchor.width / 2 - width / 2;
  const centreY = anchor.y + anchor.height / 2 - height / 2;
  const above = { x: centreX, y: anchor.y - height - GAP_PX };
  const below = { x: centreX, y: anchor.y + anchor.height + GAP_PX };
  const left = { x: anchor.x - width - GAP_PX, y: centreY };
  const right = { x: anchor.x + anchor.width + GAP_PX, y: centreY };
  const sides = preferred === 'top' ? [above, below, left, right] : [below, above, left, right];
  const places = sides.map(({ x, y }) => ({
    x: clamp(x, width, room.width),
    y: clamp(y, height, room.height),
  }));
  const costOf = (place: Place) => {
    const box = { ...place, width, height };
    const covered = controls.filter((control) => overlaps(box, control));
    const cost = covered.reduce((sum, { isVital }) => sum + (isVital ? VITAL_WEIGHT : 1), 0);
    // Covering its own control is worse than covering all ordinary ones.
    return overlaps(box, anchor) ? cost + controls.length : cost;
  };
  return places.reduce((best, place) => (costOf(place) < costOf(best) ? place : best));
}
