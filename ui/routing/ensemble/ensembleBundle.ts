import type { LatLng } from '../../../common/sphere';

/**
 * The route through one member of an ensemble: a set of forecasts for the same days, whose differences show how certain they are.
 */
export interface MemberRoute {
  memberIndex: number;
  points: (LatLng & { time: number })[];
  totalTimeHours: number;
  maxWind: number;
  maxWave: number;
}

/** Wind in the ensemble at a point of the passage, at the time when the boat is there. */
export interface RiskSample extends LatLng {
  time: number;
  /** Share of members with more than 25 knots, 0 to 1. */
  pWind25: number;
  /** Share of members with more than 35 knots, 0 to 1. */
  pWind35: number;
  /** Difference between the 10th and the 90th percentile of the wind speed, in knots. */
  windSpread: number;
  /** Mean wind speed in knots. */
  meanWind: number;
}

/** Reliability of a computed passage: high if the boat's way is similar in nearly all members of an ensemble. */
export type Confidence = 'high' | 'medium' | 'low';

/** The same passage, routed through each member of an ensemble. */
export interface EnsembleBundle {
  /** Routes of the members in which the boat arrives. */
  routes: MemberRoute[];
  /** Number of members without a complete route: the boat doesn't arrive, or there is no data. */
  partialCount: number;
  riskMetrics: RiskSample[];
  spread: {
    minTimeHours: number;
    maxTimeHours: number;
    meanTimeHours: number;
    /** Largest distance between any two boats half-way through the passage: those of the members, and the one that was routed. */
    midpointSpreadNm: number;
    confidence: Confidence;
  };
  modelId: string;
  /** When the forecast was fetched, or when the GRIB file was made. */
  forecastAt?: number;
  /** Index of the route variant for which this was computed; -1 for a route of the departure planner, which has no variants. */
  paretoIndex: number;
  computedAt: number;
}
