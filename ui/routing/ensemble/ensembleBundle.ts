import type { LatLng } from '../../../common/sphere';

export interface MemberRoute {
  memberIndex: number;
  points: (LatLng & { time: number })[];
  totalTimeHours: number;
  maxWind: number;
  maxWave: number;
}

/** What the members say of the wind at a place of the passage, when the boat is there. */
export interface RiskSample extends LatLng {
  time: number;
  /** The share of members with more than 25 and 35 knots, 0 to 1. */
  pWind25: number;
  pWind35: number;
  /** Between the tenth and the ninetieth percentile, knots. */
  windSpread: number;
  meanWind: number;
}

export type Confidence = 'high' | 'medium' | 'low';

/** The same passage, sailed through each member of an ensemble. */
export interface EnsembleBundle {
  /** Of the members in which the boat arrives. */
  routes: MemberRoute[];
  /** Those in which she isn't known to. */
  partialCount: number;
  riskMetrics: RiskSample[];
  spread: {
    minTimeHours: number;
    maxTimeHours: number;
    meanTimeHours: number;
    midpointSpreadNm: number;
    confidence: Confidence;
  };
  modelId: string;
  /** When the service gave the forecasts, or when those of a file were made. */
  forecastAt?: number;
  /** The trade-off that was sailed. */
  paretoIndex: number;
  computedAt: number;
}
