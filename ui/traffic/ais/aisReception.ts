import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { WATCH_NM } from './aisBoxes';
import { AIS_STALE_AGE_MS, type AisTarget, deadReckoned } from './aisTarget';

/** What AIS has received near the boat. It shows whether a chart without ships is an empty sea or due to a broken receiver. */
export interface AisReception {
  /** Time of the last report from another vessel or a shore station. */
  heardAt: number | null;
  /** The boat's position at that time. */
  boatWhenHeard: LatLng | null;
  /** Time of the last report from the boat's own transponder. These arrive even if the aerial is broken. */
  ownHeardAt: number | null;
  /**
   * Time of the first report after the last gap of over an hour. Shortly after it, a ship in sight may just not have reported
   * yet, so the camera's lookout doesn't call it a ship without AIS.
   */
  heardSince: number | null;
  /** Time of the last report if the receiver has failed since, otherwise null. `afterSilence` detects that. */
  silentSince: number | null;
}

export const NOTHING_HEARD: AisReception = {
  heardAt: null,
  boatWhenHeard: null,
  ownHeardAt: null,
  heardSince: null,
  silentSince: null,
};

/** A last report that lies farther in the future than this is from before the clock was set back. */
const FUTURE_MS = 60_000;

/** The time that a new report must not precede. */
export const lastTime = (lastAt: number | null, now: number): number =>
  lastAt === null || lastAt - now > FUTURE_MS ? Number.NEGATIVE_INFINITY : lastAt;

/** Updates the reception after a report from near the boat. Returns the same record if a newer report was already received. */
export function afterReport(
  reception: AisReception,
  reportedAt: number,
  isOwnTransponder: boolean,
  boat: LatLng,
  now: number,
): AisReception {
  const { heardAt, ownHeardAt, heardSince } = reception;
  if (reportedAt <= lastTime(isOwnTransponder ? ownHeardAt : heardAt, now)) return reception;
  if (isOwnTransponder) return { ...reception, ownHeardAt: reportedAt };
  const isAfterGap = heardAt === null || Math.abs(reportedAt - heardAt) > HOUR_MS;
  return {
    ...reception,
    heardAt: reportedAt,
    boatWhenHeard: boat,
    heardSince: isAfterGap ? reportedAt : heardSince,
  };
}

/** Time without reports that is still normal: ships under way report every half minute, a polled service every two minutes. */
const SILENCE_MS = 4 * 60_000;
/** Distance within which every ship is received. */
export const SURELY_HEARD_NM = 6;
const UNDER_WAY_KN = 2;

/**
 * Updates the reception as time passes, and detects a failed receiver. Only the silence of a ship under way proves a failure:
 * moored ships switch off one by one, or disappear together behind a headland.
 */
export function afterSilence(
  reception: AisReception,
  targets: readonly AisTarget[],
  boat: LatLng | null,
  now: number,
): AisReception {
  const { boatWhenHeard } = reception;
  // A spoofed GPS can put the boat into another sea, for which the last reports prove nothing.
  const isElsewhere =
    boat && boatWhenHeard && haversineNm(boat.lat, boat.lng, boatWhenHeard.lat, boatWhenHeard.lng) > WATCH_NM;
  if (isElsewhere) return { ...reception, heardAt: null, boatWhenHeard: null, silentSince: null };
  const { heardAt } = reception;
  if (heardAt === null || now - heardAt < SILENCE_MS) return { ...reception, silentSince: null };
  const isShipMissing =
    boat !== null &&
    targets.some((target) => {
      if ((target.sog ?? 0) <= UNDER_WAY_KN || now - target.timestamp > AIS_STALE_AGE_MS) return false;
      const { lat, lng } = deadReckoned(target, now);
      return haversineNm(boat.lat, boat.lng, lat, lng) <= SURELY_HEARD_NM;
    });
  return isShipMissing ? { ...reception, silentSince: heardAt } : reception;
}
