/**
 * Returns an Overpass query about a square degree, which is given by its southwest corner: "48,-5". `statements` gets the box that
 * follows each filter.
 */
export function squareQuery(square: string, timeoutS: number, statements: (box: string) => string): string {
  const [south = 0, west = 0] = square.split(',').map(Number);
  const box = [south, west, south + 1, west + 1].map((edge) => edge.toFixed(2)).join(',');
  return `?data=${encodeURIComponent(`[out:json][timeout:${timeoutS}];${statements(`(${box})`)}`)}`;
}
