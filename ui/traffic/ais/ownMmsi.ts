import { loadOfficialLogVessel } from '../../logbook/official/vesselInfo';
import { useVhfDsc } from '../../safety/distress/useVhfDsc';

/** Learned from the boat's own transponder and server. */
const learned = new Set<number>();

export const learnOwnMmsi = (mmsi: number) => learned.add(mmsi);

const NINE_DIGITS = /^\d{9}$/;
/** The logbook's vessel is read from the store, so not for every ship. */
const READ_AGAIN_MS = 10_000;
let registration = { number: 0, readAt: Number.NEGATIVE_INFINITY };

function registeredMmsi(): number {
  const now = performance.now();
  if (now - registration.readAt > READ_AGAIN_MS) {
    const text = loadOfficialLogVessel().registration.replace(/\s/g, '');
    registration = { number: NINE_DIGITS.test(text) ? Number(text) : 0, readAt: now };
  }
  return registration.number;
}

/**
 * Whether a ship that is heard is the boat itself. Its own transponder comes back as one more ship, at no distance: an
 * alarm for ever.
 */
export const isOwnMmsi = (mmsi: number): boolean =>
  learned.has(mmsi) || Number(useVhfDsc.getState().config.mmsi) === mmsi || registeredMmsi() === mmsi;
