const LITRES_PER_GALLON = 3.785;

/**
 * The fuel needed to motor the whole distance at a speed. It is never less than for the hours that the forecast already makes the boat
 * motor, which can be slower.
 */
export function fuelEstimate(
  litresPerHour: number,
  distanceNm: number,
  speedKn: number,
  forecastMotoringHours = 0,
) {
  const litres = litresPerHour * Math.max(distanceNm / speedKn, forecastMotoringHours);
  return { litres, gallons: litres / LITRES_PER_GALLON };
}

/** The month with a fraction for the day: 16 June is 6.5. */
export function fractionalMonth(timeMs: number): number {
  const date = new Date(timeMs);
  return date.getUTCMonth() + 1 + Math.min(date.getUTCDate() - 1, 29) / 30;
}
