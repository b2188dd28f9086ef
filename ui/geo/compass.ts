const POINTS_16 = [
  ...['N', 'NNE', 'NE', 'ENE', 'E', 'ESE', 'SE', 'SSE'],
  ...['S', 'SSW', 'SW', 'WSW', 'W', 'WNW', 'NW', 'NNW'],
];

/** The nearest of sixteen compass points; half-way between two, the next one clockwise. */
export function compass16(directionDeg: number): string {
  return POINTS_16[Math.round(directionDeg / 22.5) % 16] ?? '';
}

export function compass8(directionDeg: number): string {
  return POINTS_16[(Math.round(directionDeg / 45) % 8) * 2] ?? '';
}
