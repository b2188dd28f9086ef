import type { LatLng } from '../../../common/sphere';
import { playOnce } from '../../core/alarm/alarmSound';
import type { Text } from '../../core/i18n/texts';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { isSunUp } from '../../geo/time/sun';
import { logDarkVessel } from '../../logbook/automatic/logDarkVessel';
import { attitudeNow } from '../../onboard/ship/attitudeNow';
import { useSignalK } from '../../onboard/signalk/useSignalK';
import { aisUnavailableReason } from '../../traffic/ais/aisUnavailable';
import { useAisVessels } from '../../traffic/ais/useAisVessels';
import { type Detection, fetchShipDetections } from '../camera/detectionService';
import { comparison } from '../lookoutTexts';
import { type AisMatch, compareWithAis } from './compareWithAis';
import { lookoutState } from './lookoutState';
import { isWithoutAis, NONE_UNMATCHED, newToSailor, updateUnmatchedShips } from './shipsWithoutAis';
import { type SeenShip, type Sight, useShipDetections } from './useShipDetections';

/** Minimum number of images that show a ship before it is reported. A wave can look like a ship in a single image. */
const CERTAIN_FRAMES = 5;
/** Time within which every ship with a transponder reports, also one at anchor. */
const AIS_ROUND_MS = 3 * 60_000;
/** Time without any AIS reception after which the receiver may be broken. */
const AIS_SILENCE_MS = 4 * 60_000;

const DARK_TONE = {
  gain: 0.25,
  tones: [
    [520, 140],
    [0, 60],
    [520, 140],
  ],
} as const;

/** Fetches the ships that the camera sees, and finds out which of them have no AIS. */
export async function searchShips(signal: AbortSignal): Promise<void> {
  await useSignalK.getState().catchUp(); // in a swell, a second changes the heading by several degrees
  const now = Date.now();
  const boat = useBoat.getState();
  const position = positionNow(boat, now);
  const attitude = attitudeNow(now);
  const { heading } = attitude;
  // An old position is good enough to tell whether the sun is up, but not a simulated one: the camera isn't there.
  const cameraPosition = boat.isSimulated ? null : boat.position;
  const hasSun = cameraPosition && isSunUp(cameraPosition.lat, cameraPosition.lng, now);
  const detections = await fetchShipDetections(attitude, hasSun);
  if (signal.aborted) return;
  if (!detections) {
    lookoutState.setState({ unmatchedShips: NONE_UNMATCHED });
    // The next health check finds the reason. Until then this must not look like an empty sea.
    useShipDetections.setState(({ health }) => ({
      sight: null,
      health: health && { ...health, blind: health.blind ?? 'starting' },
    }));
    return;
  }

  const isReal = !boat.isSimulated && !useShipDetections.getState().health?.isDemonstration;
  const noBearings = missingBearingsReason(heading, detections);
  const notCompared = isReal ? notComparedReason(noBearings, position, now) : comparison.demonstration;
  const matches = isReal && position ? aisMatches(detections, position, now) : new Map<string, AisMatch>();
  const unmatched = detections.filter(
    ({ id, framesSeen }) => !matches.has(id) && framesSeen >= CERTAIN_FRAMES,
  );
  const { unmatchedShips: before } = lookoutState.getState();
  const unmatchedShips = updateUnmatchedShips(before, unmatched, notCompared ? null : heading, now);
  lookoutState.setState({ unmatchedShips });
  const { heardAt } = useAisVessels.getState();
  const ships = detections.map((detection): SeenShip => {
    const { id } = detection;
    const isDark = isWithoutAis(unmatchedShips.get(id), heardAt);
    return { ...detection, ais: matches.get(id) ?? null, isDark };
  });
  useShipDetections.setState(({ health }) => ({
    sight: { ships, boatPosition: position, heading, noBearings, notCompared },
    health: health && { ...health, blind: null }, // with a blind camera the request would have failed
  }));
  reportDarkShips({ ships, boatPosition: position }, now);
}

/** Why the ships have no true bearing; null when they have one. */
function missingBearingsReason(heading: number | null, detections: readonly Detection[]): Text | null {
  const { camera, demonstration } = useShipDetections.getState();
  if (!demonstration && !camera?.viewAngleDeg) return comparison.noAngle;
  return heading === null || detections.some(({ bearing }) => bearing === null) ? comparison.noHeading : null;
}

/** Why a ship without an AIS match may still have a transponder; null if it certainly has none. */
function notComparedReason(noBearings: Text | null, position: LatLng | null, now: number): Text | null {
  const { heardAt, heardSince } = useAisVessels.getState();
  const isSilent = now - (heardAt ?? 0) > AIS_SILENCE_MS;
  const aisReason = aisUnavailableReason(now) ?? (isSilent ? comparison.silent : null);
  if (aisReason) {
    lookoutState.setState({ aisFailedAt: now });
    return aisReason;
  }
  if (noBearings) return noBearings;
  if (!position) return comparison.noPosition;
  const listeningSince = Math.max(lookoutState.getState().aisFailedAt, heardSince ?? now);
  return now - listeningSince < AIS_ROUND_MS ? comparison.listening : null;
}

/** The AIS match of each ship that has one, by the camera's id for the ship. */
function aisMatches(detections: readonly Detection[], boatPosition: LatLng, now: number) {
  const withBearing = detections.flatMap(({ id, bearing, farthestNm }) =>
    bearing === null ? [] : [{ id, bearing, farthestNm }],
  );
  const matches = compareWithAis(withBearing, boatPosition, useAisVessels.getState().targets, now);
  return new Map(withBearing.flatMap(({ id }, i) => (matches[i] ? [[id, matches[i]] as const] : [])));
}

/** Counts and logs the ships without AIS that are new to the sailor, and sounds a tone for them. */
function reportDarkShips({ ships, boatPosition }: Pick<Sight, 'ships' | 'boatPosition'>, now: number) {
  const { startedAt, reportedShips: before } = lookoutState.getState();
  // The detection program numbers the ships from 1 at each start. `startedAt` makes the ids unique.
  const withBearing = ships.flatMap(({ id, bearing, isDark }) =>
    bearing === null ? [] : [{ id: `${startedAt}-${id}`, bearing, isDark }],
  );
  const { newShips, reportedShips } = newToSailor(before, withBearing, now);
  lookoutState.setState({ reportedShips });
  if (newShips.length === 0) return;
  useShipDetections.setState(({ darkCount }) => ({ darkCount: darkCount + newShips.length }));
  if (useShipDetections.getState().hasSound) playOnce(DARK_TONE);
  if (boatPosition) for (const ship of newShips) void logDarkVessel(ship, boatPosition.lat, boatPosition.lng);
}
