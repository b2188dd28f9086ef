import { type Box, boxAround, type LatLng, shiftsIntoView } from '../../common/sphere';
import type { RoutingBarrier } from './barriers/barriers';
import type { SafetyLimits } from './isochroneConfig';
import { type Polar, speedsKey } from './polar/polar';

/** What a run goes by besides its route. */
export interface RunInputs {
  /** The speeds of the polar, as a text to compare. */
  boat: string;
  /** Unknown in runs of earlier versions. */
  boatName?: string;
  /** The outlines of the zones that it keeps out of. */
  zones: readonly string[];
  limits: SafetyLimits;
  /** Where it looked for its passages. Unknown in runs of earlier versions: then it may have been anywhere. */
  sea?: Box | null;
}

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

/** The run has looked here, too. */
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

/** What speaks against the figures of a run since. */
export type Change = 'routeChanged' | 'boatChanged' | 'zonesAdded' | 'limitsLowered';

function liesIn(sea: Box, zone: string): boolean {
  const box = boxAround(JSON.parse(zone));
  if (!box || box.north < sea.south || box.south > sea.north) return false;
  return shiftsIntoView(sea, box.west, box.east).length > 0;
}

/** A zone elsewhere or one that is gone, or a limit that is raised, makes no passage worse. */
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
