import type { RoutingBarrier } from './barriers/barriers';
import type { SafetyLimits } from './isochroneConfig';
import type { Polar } from './polar/polar';

/** What a run goes by besides its route. */
export interface MadeFor {
  /** The speeds of the polar, as a text to compare. */
  boat: string;
  /** The outlines of the zones that it keeps out of. */
  zones: readonly string[];
  limits: SafetyLimits;
}

export const madeFor = (
  { tws, twa, speeds }: Polar,
  barriers: readonly RoutingBarrier[],
  limits: SafetyLimits,
): MadeFor => ({
  boat: JSON.stringify([tws, twa, speeds]),
  zones: barriers.map(({ points }) => JSON.stringify(points)),
  limits,
});

/** What speaks against the figures of a run since. */
export type Change = 'routeChanged' | 'boatChanged' | 'zonesAdded' | 'limitsLowered';

/** A zone that is gone, or a limit that is raised, makes no passage worse. */
export function changesSince(then: MadeFor, now: MadeFor): Change[] {
  const isLower = (['maxWindKts', 'maxWaveM'] as const).some(
    (limit) => now.limits[limit] < then.limits[limit],
  );
  return [
    ...(now.boat === then.boat ? [] : (['boatChanged'] as const)),
    ...(now.zones.every((zone) => then.zones.includes(zone)) ? [] : (['zonesAdded'] as const)),
    ...(isLower ? (['limitsLowered'] as const) : []),
  ];
}
