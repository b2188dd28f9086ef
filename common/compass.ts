const NAMES = 'N NNE NE ENE E ESE SE SSE S SSW SW WSW W WNW NW NNW'.split(' ');

/** The nearest of the sixteen points of the compass: "NNE". */
export function compass16(degrees: number): string {
  return NAMES[((Math.round(degrees / 22.5) % 16) + 16) % 16] as string;
}

/** The nearest of the eight main points: "NE". */
export function compass8(degrees: number): string {
  return compass16(Math.round(degrees / 45) * 45);
}

/** Where a vector points, in [0, 360). */
export function directionOf(east: number, north: number): number {
  return ((Math.atan2(east, north) * 180) / Math.PI + 360) % 360;
}

/** Degrees between two directions, at most 180. */
export function angleBetween(one: number, other: number): number {
  const turn = Math.abs(one - other) % 360;
  return Math.min(turn, 360 - turn);
}
