/**
 * Advice on a departure: leave, leave with caution, or wait. CHECKING is none: weather is still being loaded, or the way checked for
 * land, and no danger is known so far.
 */
export type DepartureVerdict = 'GO' | 'CAUTION' | 'WAIT' | 'CHECKING';

const CARE: Record<DepartureVerdict, number> = { GO: 0, CHECKING: 0, CAUTION: 1, WAIT: 2 };
export const isMoreCareful = (a: DepartureVerdict, b: DepartureVerdict) => CARE[a] > CARE[b];

/** Limits of a verdict. It applies if the safety score is lower, or if the wind or the waves are higher. */
type VerdictLimits = readonly [safety: number, windKn: number, waveM: number];

const VERDICT_LIMITS: Record<'forecast' | 'climatology', { wait: VerdictLimits; caution: VerdictLimits }> = {
  forecast: { wait: [30, 40, 5], caution: [60, 30, 3] },
  climatology: { wait: [20, 55, 8], caution: [40, 40, 6] },
};

/** The highest safety scores with which a passage is no GO, and with which it is a WAIT. */
export const MAX_CAUTION_SAFETY = VERDICT_LIMITS.forecast.caution[0] - 1;
export const MAX_WAIT_SAFETY = VERDICT_LIMITS.forecast.wait[0] - 1;

const isBeyond = (limits: VerdictLimits, safety: number, windKn: number, waveM: number) =>
  safety < limits[0] || windKn > limits[1] || waveM > limits[2];

/** The verdict on a passage with these extremes. Climate data has its own, more lenient limits. */
export function departureVerdict(
  safety: number,
  maxWindKn: number,
  maxWaveM: number,
  climatology = false,
): DepartureVerdict {
  const { wait, caution } = VERDICT_LIMITS[climatology ? 'climatology' : 'forecast'];
  if (isBeyond(wait, safety, maxWindKn, maxWaveM)) return 'WAIT';
  return isBeyond(caution, safety, maxWindKn, maxWaveM) ? 'CAUTION' : 'GO';
}

const ALL_LIMITS = Object.values(VERDICT_LIMITS).flatMap(({ wait, caution }) => [wait, caution]);

/**
 * Caps a route's safety score. If its worst hour exceeds the limits of a verdict, the score falls below that verdict's
 * bound, so that score and verdict agree.
 */
export function cappedSafety(
  safety: number,
  maxWindKn: number,
  maxWaveM: number,
  worstHourSafety = safety,
): number {
  const exceededLimits = ALL_LIMITS.filter((limits) =>
    isBeyond(limits, worstHourSafety, maxWindKn, maxWaveM),
  );
  return exceededLimits.length === 0
    ? safety
    : Math.min(safety, worstHourSafety, ...exceededLimits.map(([bound]) => bound - 1));
}
