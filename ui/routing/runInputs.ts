import { type Box, boxAround, type LatLng, shiftsIntoView } from '../../common/sphere';
import type { RoutingBarrier } from './barriers/barriers';
import type { SafetyLimits } from './isochroneConfig';
import { type Polar, speedsKey } from './polar/polar';

/**
 * The boat, forbidden zones, limits and searched area of a routing run. Stored with the result, so that later changes
 * are detected.
 */
export interface RunInputs {
  /** The `speedsKey` of the polar. */
  boat: string;
  boatName: string;
  /** The outlines of the forbidden zones, as JSON. */
  zones: readonly string[];
  limits: SafetyLimits;
  /** Bounds of the water that was searched. */
  sea?: Box | null;
}

/** The inputs of a routing run that starts now. */
export const runInputs = (
  polar: Polar,
  barriers: readonly RoutingBarrier[],
  limits: SafetyLimits,
): RunInputs => ({
  boat: speedsKey(polar),
  boatName: polar.name,
  zones: barriers.map(({ points }) => JSON.stringify(points)),
  limits,
});

/** Extends the searched area to these places. */
export function withSearchedArea(inputs: RunInputs, places: readonly LatLng[]): RunInputs {
  const { sea } = inputs;
  const corners = sea
    ? [
        { lat: sea.south, lng: sea.west },
        { lat: sea.north, lng: sea.east },
      ]
    : [];
  return { ...inputs, sea: boxAround([...corners, ...places]) };
}

/**
 * A change that makes the figures of an earlier routing run doubtful. `useChangesSinceRun` detects a changed route, and a boat that lies
 * elsewhere on her way.
 */
export type Change = 'routeChanged' | 'boatMoved' | 'boatChanged' | 'zonesAdded' | 'limitsLowered';

function liesIn(sea: Box, zone: string): boolean {
  const box = boxAround(JSON.parse(zone));
  if (!box || box.north < sea.south || box.south > sea.north) return false;
  return shiftsIntoView(sea, box.west, box.east).length > 0;
}

/**
 * Lists the changes since a routing run that can make its passages worse. A new zone outside the searched area, a
 * removed zone or a raised limit can't.
 */
export function changesSince(inputsOfRun: RunInputs, currentInputs: RunInputs): Change[] {
  const isLower = (['maxWindKts', 'maxWaveM'] as const).some(
    (limit) => currentInputs.limits[limit] < inputsOfRun.limits[limit],
  );
  const { sea } = inputsOfRun;
  const isNew = (zone: string) => !inputsOfRun.zones.includes(zone) && (!sea || liesIn(sea, zone));
  return [
    ...(currentInputs.boat === inputsOfRun.boat ? [] : (['boatChanged'] as const)),
    ...(currentInputs.zones.some(isNew) ? (['zonesAdded'] as const) : []),
    ...(isLower ? (['limitsLowered'] as const) : []),
  ];
}
