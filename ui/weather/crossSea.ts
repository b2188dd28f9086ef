import { angleBetween } from '../../common/angles';

type OptionalNumber = number | null | undefined;

export type CrossSeaRisk = 'none' | 'moderate' | 'high';

export interface CrossSea {
  /** Degrees between swell and wind waves; 0 if either of them is below 30 cm or unknown. */
  angle: number;
  risk: CrossSeaRisk;
}

const LOWEST_M = 0.3;

/** The angle between swell and wind waves, and its risk: "none" where either of them is below 30 cm or unknown. */
export function crossSeaRisk(
  swellFromDeg: OptionalNumber,
  windWaveFromDeg: OptionalNumber,
  swellM: OptionalNumber,
  windWaveM: OptionalNumber,
): CrossSea {
  const smallerM = Math.min(swellM ?? 0, windWaveM ?? 0);
  if (smallerM < LOWEST_M || swellFromDeg == null || windWaveFromDeg == null)
    return { angle: 0, risk: 'none' };
  const angle = angleBetween(swellFromDeg, windWaveFromDeg);
  if (angle > 90 && smallerM >= 1.5) return { angle, risk: 'high' };
  return { angle, risk: angle > 45 && smallerM >= 0.8 ? 'moderate' : 'none' };
}

type SeaParts = 'swellDirection' | 'windWaveDirection' | 'swellHeight' | 'windWaveHeight';

/** Whether enough is known of the sea for `crossSeaOf`: a part below 30 cm crosses nothing, whatever the other is. */
export function isCrossSeaKnown(sea: { [part in SeaParts]?: OptionalNumber }): boolean {
  const { swellHeight, windWaveHeight } = sea;
  const isLow = (heightM: OptionalNumber) => heightM != null && heightM < LOWEST_M;
  if (isLow(swellHeight) || isLow(windWaveHeight)) return true;
  return [swellHeight, windWaveHeight, sea.swellDirection, sea.windWaveDirection].every(
    (part) => part != null,
  );
}

/** Like `crossSeaRisk`, for a record of the sea. */
export function crossSeaOf(sea: { [part in SeaParts]?: OptionalNumber }): CrossSea {
  return crossSeaRisk(sea.swellDirection, sea.windWaveDirection, sea.swellHeight, sea.windWaveHeight);
}
