// Colours of ocean currents and of the sea level on the chart.

/** Minimum speed of a current that is drawn. */
export const MIN_CURRENT_KN = 0.02;

const CURRENT_BANDS = [
  { below: 0.3, colour: '#4ade80', strength: 'negligible' },
  { below: 0.7, colour: '#60a5fa', strength: 'light' },
  { below: 1.2, colour: '#fbbf24', strength: 'moderate' },
  { below: 2, colour: '#fb923c', strength: 'strong' },
  { below: Number.POSITIVE_INFINITY, colour: '#f87171', strength: 'veryStrong' },
] as const;

export const currentBand = (knots: number) =>
  CURRENT_BANDS.find(({ below }) => knots < below) ?? CURRENT_BANDS[4];

/** The colour for a height above or below mean sea level. */
export function seaLevelColor(metres: number): string {
  if (metres > 1) return '#4ade80';
  if (metres > 0.3) return '#60a5fa';
  if (metres > -0.3) return '#94a3b8';
  return metres > -1 ? '#fbbf24' : '#f87171';
}
