import { type Box, foldLongitude } from '../../../common/sphere';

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

/** Returns the Overpass query for all harbours of a square. `nwr` includes areas, because most marinas are areas. */
export function harboursQuery(square: string): string {
  const [south = 0, west = 0] = square.split(',').map(Number);
  const box = [south, west, south + 1, west + 1].map((edge) => edge.toFixed(2)).join(',');
  const filters = [
    '["seamark:type"~"^(harbour|anchorage|small_craft_facility|marina)$"]',
    '["harbour"="yes"]',
    '["leisure"="marina"]',
  ].map((tags) => `nwr${tags}(${box});`);
  return `?data=${encodeURIComponent(`[out:json][timeout:15];(${filters.join('')});out center body;`)}`;
}
