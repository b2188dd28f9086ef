const NAMES = 'N NNE NE ENE E ESE SE SSE S SSW SW WSW W WNW NW NNW'.split(' ');

/** The nearest of the sixteen points of the compass: "NNE". */
export function compass16(degrees: number): string {
  return NAMES[((Math.round(degrees / 22.5) % 16) + 16) % 16] as string;
}

/** The nearest of the eight main points: "NE". */
export function compass8(degrees: number): string {
  return compass16(Math.round(degrees / 45) * 45);
}

/** An arrow character that points to the nearest of the eight main points. */
export function arrowTowards(degrees: number): string {
  return '↑↗→↘↓↙←↖'[((Math.round(degrees / 45) % 8) + 8) % 8] as string;
}
