import type { LatLng } from '../../../common/sphere';
import type { StreamTable } from '../../ocean/streams/streamField';
import type { RoutingBarrier } from '../barriers/barriers';
import type { IsochroneConfig, SafetyLimits } from '../isochroneConfig';
import type { Polar } from '../polar/polar';
import type { ObjectiveWeights } from '../scores';

/** A passage to route. A plain record, so that it can be handed to a worker. */
export interface RoutingTask {
  /** The ways by water from the start to the goal, the shortest first. Each begins and ends on the water. */
  ways: readonly (readonly LatLng[])[];
  polar: Polar;
  config: IsochroneConfig;
  /** Replaces the weights of the objective. */
  weights?: ObjectiveWeights;
  /** Replaces the sailor's limits in the search: see `limitsForForecast`. */
  searchLimits?: SafetyLimits;
  barriers: readonly RoutingBarrier[];
  /** The tidal streams on the ways, where any are known. */
  streams?: StreamTable;
  /**
   * The boat is at sea already. So she can't wait in harbour for better weather: where all ways lead through weather beyond her
   * limits, she takes the one that leads out of it soonest.
   */
  isUnderWay?: boolean;
  /** Litres an hour; 0 when unknown. */
  fuelLph: number;
  /** Epoch milliseconds. The earliest possible departure. */
  now: number;
}

export interface RunOptions {
  onProgress?(step: number, total: number): void;
  signal?: AbortSignal;
}
