import { type Box, foldLongitude } from '../../../common/sphere';

/** In square degrees. The widest screen shows less from near, and nobody may ask a public service for a whole ocean. */
const WIDEST_VIEW = 12;

/** The whole degrees that a view touches, as "48,-5": the corner in the southwest. None of a view of whole seas. */
export function squaresIn({ south, west, north, east }: Box): string[] {
  if ((north - south) * (east - west) > WIDEST_VIEW) return [];
  const squares = new Set<string>();
  for (let lat = Math.floor(Math.max(south, -90)); lat < Math.min(north, 90); lat++)
    for (let lng = Math.floor(west); lng < east; lng++) squares.add(`${lat},${foldLongitude(lng)}`);
  return [...squares];
}

/** The question for all harbours of a square, areas included: most marinas are areas. */
export function harbourQuestion(square: string): string {
  const [south = 0, west = 0] = square.split(',').map(Number);
  const box = [south, west, south + 1, west + 1].map((edge) => edge.toFixed(2)).join(',');
  const found = [
    '["seamark:type"~"^(harbour|anchorage|small_craft_facility|marina)$"]',
    '["harbour"="yes"]',
    '["leisure"="marina"]',
  ].map((tags) => `nwr${tags}(${box});`);
  return `?data=${encodeURIComponent(`[out:json][timeout:15];(${found.join('')});out center body;`)}`;
}
