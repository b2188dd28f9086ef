export type TimelineMetric = 'wind' | 'waves' | 'currents';

/** Background and text colours of a cell, from calm to storm. */
const TIMELINE_COLOR_BANDS = [
  ['#1e2d40', '#e8eaf0'],
  ['#0e7c4a', '#e8eaf0'],
  ['#12a35e', '#0B1D14'],
  ['#2dc97a', '#0B1D14'],
  ['#e8c432', '#0B1D14'],
  ['#e87a18', '#0B1D14'],
  ['#e84118', '#fff5f5'],
  ['#c41408', '#fff5f5'],
  ['#8b1460', '#fff5f5'],
] as const;
const MISSING = ['#1e2d40', '#8fa0b8'] as const;

/** Lowest value of each band after the first, in knots or metres. Waves use only every second band. */
const BANDS_FROM: Record<TimelineMetric, readonly number[]> = {
  wind: [4, 7, 11, 15, 19, 23, 28, 33],
  waves: [0.5, 0.5, 1, 1, 2, 2, 3, 3],
  currents: [0.3, 1, 2, 3, 4, 5, 7, 10],
};

/** Background and text colour for a value. */
export function timelineCellColors(metric: TimelineMetric, value: number | null): readonly [string, string] {
  if (value === null) return MISSING;
  const band = BANDS_FROM[metric].filter((from) => value >= from).length;
  return TIMELINE_COLOR_BANDS[band] ?? MISSING;
}

type Sky = 'clear' | 'fair' | 'cloudy' | 'overcast' | 'fog' | 'drizzle' | 'rain' | 'snow' | 'thunder';

/** The sky for a WMO weather code; null if it has no icon. */
export function skyOf(code: number): Sky | null {
  if (code === 0) return 'clear';
  if (code === 1) return 'fair';
  if (code === 2) return 'cloudy';
  if (code === 3) return 'overcast';
  if (code === 45 || code === 48) return 'fog';
  if (code >= 51 && code <= 57) return 'drizzle';
  if ((code >= 61 && code <= 67) || (code >= 80 && code <= 82)) return 'rain';
  if ((code >= 71 && code <= 77) || code === 85 || code === 86) return 'snow';
  return code >= 95 ? 'thunder' : null;
}
