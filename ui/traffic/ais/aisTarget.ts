import { destinationPoint, type LatLng, METRES_PER_NM } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Text } from '../../core/i18n/texts';
import { vesselTypes } from '../texts';

/** Another vessel, as its transponder reports it. Figures that it doesn't send are null. */
export interface AisTarget extends LatLng {
  mmsi: number;
  /** Empty while unknown. */
  name: string;
  /** Degrees true, over ground. */
  cog: number | null;
  /** Knots. */
  sog: number | null;
  /** Degrees true. */
  heading: number | null;
  /** AIS code of the type of ship and cargo; 0 while unknown. */
  vesselType: number;
  /** Navigational status: "fishing", "sailing", "restricted manouverability". */
  state: string | null;
  /** Time of the position, in epoch milliseconds. */
  timestamp: number;
  /** Moored or at anchor, even if its receiver reports some speed there. */
  liesStill?: boolean;
}

const TYPES: readonly { from: number; to: number; label: Text; colour: string }[] = [
  { from: 70, to: 79, label: vesselTypes.cargo, colour: '#94a3b8' },
  { from: 80, to: 89, label: vesselTypes.tanker, colour: '#f87171' },
  { from: 60, to: 69, label: vesselTypes.passenger, colour: '#60a5fa' },
  { from: 36, to: 37, label: vesselTypes.sailing, colour: '#ffffff' },
  { from: 30, to: 39, label: vesselTypes.fishing, colour: '#4ade80' },
  { from: 40, to: 49, label: vesselTypes.highSpeed, colour: '#a78bfa' },
  { from: 50, to: 59, label: vesselTypes.pilot, colour: '#a78bfa' },
];
/** Colour of ships of all other types, and of tracks. */
export const OTHER_COLOUR = '#a78bfa';

const typeOf = (code: number) => TYPES.find(({ from, to }) => code >= from && code <= to);
export const aisVesselTypeLabel = (code: number): Text => typeOf(code)?.label ?? vesselTypes.other;
export const aisVesselColor = (code: number): string => typeOf(code)?.colour ?? OTHER_COLOUR;

const BEACONS: Readonly<Record<string, Text>> = {
  970: vesselTypes.searchTransmitter,
  972: vesselTypes.manOverboard,
  974: vesselTypes.emergencyBeacon,
};

/** The kind of distress beacon that an MMSI belongs to; null for a ship. */
export const distressBeacon = (mmsi: number): Text | null =>
  BEACONS[String(mmsi).padStart(9, '0').slice(0, 3)] ?? null;

/** Whether a beacon is only being tested: then it sends the default state. One without a state is a real distress call. */
export const isBeaconTest = ({ mmsi, state }: Pick<AisTarget, 'mmsi' | 'state'>) =>
  state === 'default' && distressBeacon(mmsi) !== null;

/** Age from which a position is drawn faded. */
export const AIS_FADED_AGE_MS = 6 * 60_000;
/** Age from which a position is useless, and the ship is dropped. */
export const AIS_STALE_AGE_MS = 10 * 60_000;

/** Moves a vessel by dead reckoning: to where it is now if it has held the course and speed of its last report. */
export function deadReckoned<T extends Pick<AisTarget, 'lat' | 'lng' | 'cog' | 'sog' | 'timestamp'>>(
  target: T,
  now: number,
): T {
  const { lat, lng, cog, sog, timestamp } = target;
  if (!cog && cog !== 0) return target;
  const metres = ((sog ?? 0) * METRES_PER_NM * Math.max(0, now - timestamp)) / HOUR_MS;
  return metres > 0 ? { ...target, ...destinationPoint(lat, lng, cog, metres) } : target;
}
