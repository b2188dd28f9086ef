import { type Box, foldLongitude } from '../../../common/sphere';
import { squareQuery } from '../../core/net/squareQuery';

/**
 * Maximum area of a view, in square degrees. Views that show harbours are smaller: this only prevents huge queries by mistake.
 */
const MAX_AREA = 12;

/** Returns the square degrees that a view touches, each by its southwest corner: "48,-5". None if the view is too large. */
export function squaresIn({ south, west, north, east }: Box): string[] {
  if ((north - south) * (east - west) > MAX_AREA) return [];
  const squares = new Set<string>();
  for (let lat = Math.floor(Math.max(south, -90)); lat < Math.min(north, 90); lat++)
    for (let lng = Math.floor(west); lng < east; lng++) squares.add(`${lat},${foldLongitude(lng)}`);
  return [...squares];
}

const FILTERS = [
  '["seamark:type"~"^(harbour|anchorage|small_craft_facility|marina)$"]',
  '["harbour"="yes"]',
  '["leisure"="marina"]',
];

/** Returns the Overpass query for all harbours of a square. `nwr` includes areas, because most marinas are areas. */
export const harboursQuery = (square: string): string =>
  squareQuery(
    square,
    15,
    (box) => `(${FILTERS.map((tags) => `nwr${tags}${box};`).join('')});out center body;`,
  );
