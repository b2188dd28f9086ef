import { formatNumber } from '../../core/i18n/format';

/** Classes of visibility, worst first. */
export const VISIBILITY_CLASSES = [
  { id: 'denseFog', belowM: 200, colour: '#ef4444', opacity: 0.7 },
  { id: 'fog', belowM: 1000, colour: '#f97316', opacity: 0.55 },
  { id: 'mist', belowM: 5000, colour: '#fbbf24', opacity: 0.4 },
  { id: 'haze', belowM: 10_000, colour: '#94a3b8', opacity: 0.25 },
  { id: 'good', belowM: Number.POSITIVE_INFINITY, colour: '#4ade80', opacity: 0.15 },
] as const;
export type VisibilityClass = (typeof VISIBILITY_CLASSES)[number];

export const visibilityClass = (metres: number) =>
  VISIBILITY_CLASSES.find(({ belowM }) => metres < belowM) as VisibilityClass;

/** Formats a visibility as "150 m", "1.0 km" or "12 km". */
export function formatVisibilityDistance(metres: number): string {
  if (metres < 1000) return `${Math.round(metres)} m`;
  return `${formatNumber(metres / 1000, metres < 10_000 ? 1 : 0)} km`;
}
