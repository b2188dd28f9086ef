import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { WATCH_NM } from './aisBoxes';
import { AIS_STALE_AGE_MS, type AisTarget, deadReckoned } from './aisTarget';

/** What AIS has received near the boat. It shows whether silence means an empty sea or a broken receiver. */
export interface AisReception {
  /** When another vessel's or a shore station's transponder was last heard. */
  heardAt: number | null;
  /** The boat's position then. */
  heardFrom: LatLng | null;
  /** When the boat's own transponder was last heard. It is heard even while the receiver is deaf. */
  ownHeardAt: number | null;
  /** Start of the reception, without a gap of an hour. A receiver that was just switched on doesn't know all ships yet. */
  heardSince: number | null;
  /** Since when nothing is heard although a ship under way must still be near: the receiver is deaf. Otherwise null. */
  silentSince: number | null;
}

export const NOTHING_HEARD: AisReception = {
  heardAt: null,
  heardFrom: null,
  ownHeardAt: null,
  heardSince: null,
  silentSince: null,
};

/** The reception after a report from near the boat; the same record when a newer report was already heard. */
export function afterReport(
  reception: AisReception,
  reportedAt: number,
  isOwnTransponder: boolean,
  boat: LatLng,
  now: number,
): AisReception {
  const { heardAt, ownHeardAt, heardSince } = reception;
  const lastHeardAt = (isOwnTransponder ? ownHeardAt : heardAt) ?? 0;
  // A report of this moment always counts: the clock may have been set back since the last one.
  if (reportedAt <= lastHeardAt && reportedAt < now) return reception;
  if (isOwnTransponder) return { ...reception, ownHeardAt: reportedAt };
  const isAfterGap = heardAt === null || Math.abs(reportedAt - heardAt) > HOUR_MS;
  return {
    ...reception,
    heardAt: reportedAt,
    heardFrom: boat,
    heardSince: isAfterGap ? reportedAt : heardSince,
  };
}

/** Ships under way report every half minute, a polled service every two minutes. */
const SILENCE_MS = 4 * 60_000;
/** Distance within which every ship is heard. */
export const SURELY_HEARD_NM = 6;
const UNDER_WAY_KN = 2;

/**
 * The reception after a look at the clock: finds out whether the receiver has gone deaf. Only a missing ship under way
 * proves that. Moored ships switch off one by one, or disappear together behind a headland.
 */
export function afterSilence(
  reception: AisReception,
  targets: readonly AisTarget[],
  boat: LatLng | null,
  now: number,
): AisReception {
  const { heardFrom } = reception;
  // A spoofed GPS puts the boat into another sea, of which the last reports say nothing.
  const isElsewhere =
    boat && heardFrom && haversineNm(boat.lat, boat.lng, heardFrom.lat, heardFrom.lng) > WATCH_NM;
  if (isElsewhere) return { ...reception, heardAt: null, heardFrom: null, silentSince: null };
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
