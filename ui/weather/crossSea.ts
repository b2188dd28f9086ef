import { angleBetween } from '../../common/angles';

type Value = number | null | undefined;

export type CrossSeaRisk = 'none' | 'moderate' | 'high';

export interface CrossSea {
  angle: number;
  risk: CrossSeaRisk;
}

/** How swell and wind waves cross; low or unknown ones don't. */
export function crossSeaRisk(
  swellFromDeg: Value,
  windWaveFromDeg: Value,
  swellM: Value,
  windWaveM: Value,
): CrossSea {
  const lower = Math.min(swellM ?? 0, windWaveM ?? 0);
  if (lower < 0.3 || swellFromDeg == null || windWaveFromDeg == null) return { angle: 0, risk: 'none' };
  const angle = angleBetween(swellFromDeg, windWaveFromDeg);
  if (angle > 90 && lower >= 1.5) return { angle, risk: 'high' };
  return { angle, risk: angle > 45 && lower >= 0.8 ? 'moderate' : 'none' };
}

type SeaParts = 'swellDirection' | 'windWaveDirection' | 'swellHeight' | 'windWaveHeight';

export function crossSeaOf(sea: { [part in SeaParts]?: Value }): CrossSea {
  return crossSeaRisk(sea.swellDirection, sea.windWaveDirection, sea.swellHeight, sea.windWaveHeight);
}
