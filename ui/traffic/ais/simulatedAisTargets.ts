import { normalizeAngle360 } from '../../../common/angles';
import { destinationPointNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { SIM_TIME_FACTOR, useSimulatedSignalK } from '../../onboard/simulation/useSimulatedSignalK';
import type { AisTarget } from './aisTarget';

/**
 * The ships of a demonstration: name, MMSI, AIS type (cargo 71, tanker 80, fishing 30, passenger 60, sailing 36), miles ahead and
 * to starboard of the boat at the start, course in degrees from the boat's, speed in knots, heading in degrees from the boat's
 * course.
 */
const SHIPS = [
  ['ATLANTIC TRADER', 211000001, 71, 2, 0.1, 180, 12.5, 178],
  ['GULF SPIRIT', 636000002, 80, 0.8, 1.8, -70, 8.2, -68],
  ['MARIE-JEANNE', 227000003, 30, 1.2, -1.5, 90, 3.5, 85],
  ['COASTAL FERRY', 228000004, 60, -1.5, 0.3, 5, 18, 4],
  ['ESCAPADE', 227000005, 36, 0.5, 0.6, 15, 5.8, 12],
] as const;

/** Position and course of the demonstration's boat. */
interface Origin extends LatLng {
  cog: number;
}

/**
 * The ships' positions `elapsedMs` after the start. Time runs `SIM_TIME_FACTOR` times as fast, as for the demonstration's
 * boat.
 */
export function simulatedAisTargets(origin: Origin, elapsedMs: number, now: number): AisTarget[] {
  return SHIPS.map(([name, mmsi, vesselType, ahead, starboard, course, sog, heading]) => {
    const cog = normalizeAngle360(origin.cog + course);
    const pointAhead = destinationPointNm(origin.lat, origin.lng, origin.cog, ahead);
    const start = destinationPointNm(...pointAhead, origin.cog + 90, starboard);
    const [lat, lng] = destinationPointNm(...start, cog, (sog * SIM_TIME_FACTOR * elapsedMs) / HOUR_MS);
    return {
      mmsi,
      name,
      vesselType,
      lat,
      lng,
      cog,
      sog,
      state: null,
      timestamp: now,
      heading: normalizeAngle360(origin.cog + heading),
    };
  });
}

/** The running demonstration and its start time. At most one runs at a time. */
let runningDemonstration: { scenario: object; startedAt: number } | null = null;

/** The ships of the running demonstration, or an empty list if it shows none. Null if no demonstration is running. */
export function demonstrationShips(now: number): AisTarget[] | null {
  const { scenario, data } = useSimulatedSignalK.getState();
  if (!scenario || !data) {
    runningDemonstration = null;
    return null;
  }
  if (runningDemonstration?.scenario !== scenario)
    runningDemonstration = { scenario, startedAt: performance.now() };
  const hasShips = scenario.overlays.some((key) => key === 'showAIS' || key === 'showCPATCPA');
  return hasShips
    ? simulatedAisTargets(scenario.signalK, performance.now() - runningDemonstration.startedAt, now)
    : [];
}
