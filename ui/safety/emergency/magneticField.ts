import { model } from 'geomagnetism';

/** Degrees and nanotesla. */
export interface MagneticField {
  /** From true north, east positive. */
  declination: number;
  /** Below the horizontal. */
  inclination: number;
  horizontal: number;
  total: number;
  north: number;
  east: number;
  down: number;
}

/** The World Magnetic Model holds for five years. */
const OUTDATED_MS = Date.UTC(2030, 0, 1);

export const isMagneticModelOutdated = (timeMs: number) => timeMs >= OUTDATED_MS;

export function computeMagneticField(lat: number, lng: number, timeMs: number, heightKm = 0): MagneticField {
  const field = model(new Date(timeMs), { allowOutOfBoundsModel: true }).point([lat, lng, heightKm]);
  const { decl: declination, incl: inclination, h: horizontal, f: total, x: north, y: east, z: down } = field;
  return { declination, inclination, horizontal, total, north, east, down };
}
