import { destinationPoint, type LatLng, METRES_PER_NM } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Text } from '../../core/i18n/texts';
import { vesselTypes } from '../texts';

/** Another vessel as its transponder tells. What it doesn't tell is null. */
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
  /** The type of ship and cargo; 0 while unknown. */
  vesselType: number;
  /** What it is doing: "fishing", "sailing", "restricted manouverability". */
  state: string | null;
  /** When it was at its position. */
  timestamp: number;
  /** Whatever speed its receiver makes up at the berth. */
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
export const OTHER_COLOUR = '#a78bfa';

const typeOf = (code: number) => TYPES.find(({ from, to }) => code >= from && code <= to);
export const aisVesselTypeLabel = (code: number): Text => typeOf(code)?.label ?? vesselTypes.other;
export const aisVesselColor = (code: number): string => typeOf(code)?.colour ?? OTHER_COLOUR;

const BEACONS: Readonly<Record<string, Text>> = {
  970: vesselTypes.searchTransmitter,
  972: vesselTypes.manOverboard,
  974: vesselTypes.emergencyBeacon,
};

/** A beacon that calls for help, named as what it is; null for a ship. */
export const distressBeacon = (mmsi: number): Text | null =>
  BEACONS[String(mmsi).padStart(9, '0').slice(0, 3)] ?? null;

/** Tests are sent with the state that stands for none. A beacon that tells no state calls for help. */
export const isBeaconTest = ({ mmsi, state }: Pick<AisTarget, 'mmsi' | 'state'>) =>
  state === 'default' && distressBeacon(mmsi) !== null;

/** Age from which a position is shown as an old one. */
export const AIS_FADED_AGE_MS = 6 * 60_000;
/** Then nobody knows any more where it is. */
export const AIS_STALE_AGE_MS = 10 * 60_000;

/** Where a ship, or the boat itself, is by now if it has gone on as it last told. */
export function reckonedOn<T extends Pick<AisTarget, 'lat' | 'lng' | 'cog' | 'sog' | 'timestamp'>>(
  target: T,
  now: number,
): T {
  const { lat, lng, cog, sog, timestamp } = target;
  if (!cog && cog !== 0) return target;
  const metres = ((sog ?? 0) * METRES_PER_NM * Math.max(0, now - timestamp)) / HOUR_MS;
  return metres > 0 ? { ...target, ...destinationPoint(lat, lng, cog, metres) } : target;
}
