import { model } from 'geomagnetism';

/** The Earth's magnetic field at a place: angles in degrees, strengths in nanotesla. */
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

/** End of the five years for which the World Magnetic Model of 2025 is valid. */
const OUTDATED_MS = Date.UTC(2030, 0, 1);

export const isMagneticModelOutdated = (timeMs: number) => timeMs >= OUTDATED_MS;

export function computeMagneticField(lat: number, lng: number, timeMs: number, heightKm = 0): MagneticField {
  const field = model(new Date(timeMs), { allowOutOfBoundsModel: true }).point([lat, lng, heightKm]);
  const { decl: declination, incl: inclination, h: horizontal, f: total, x: north, y: east, z: down } = field;
  return { declination, inclination, horizontal, total, north, east, down };
}
