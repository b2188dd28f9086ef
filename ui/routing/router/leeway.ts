import { RAD } from '../../../common/angles';

/** The hull dimensions that determine heel and leeway. */
export interface HullParameters {
  /** Metres. */
  keelDepth: number;
  /** Tonnes. */
  displacement: number;
  /** Metres. */
  beamMax: number;
}

export const DEFAULT_HULL_PARAMETERS: Readonly<HullParameters> = {
  keelDepth: 1.8,
  displacement: 8,
  beamMax: 3.5,
};

const clamp = (value: number, max: number) => Math.min(max, Math.max(0, value));

/** Degrees of heel: they grow with the square of the wind, and are fewer for a heavy or broad hull, and on a run. */
export function heelAngle(twaDeg: number, twsKn: number, hull: HullParameters): number {
  if (twsKn < 1 || twaDeg < 5) return 0;
  const angle = Math.min(180, Math.abs(twaDeg));
  const raw = (0.018 * twsKn ** 2 * Math.sin(angle * RAD)) / (hull.displacement * hull.beamMax);
  const pointOfSail = angle > 150 ? 0.5 : angle > 120 ? 0.75 : 1;
  return clamp(raw * pointOfSail, 35);
}

/** Degrees by which the boat slips to leeward of her heading: fewer at speed, and with a deep keel. */
export function leewayAngle(heelDeg: number, boatSpeedKn: number, hull: HullParameters): number {
  if (heelDeg < 0.5 || boatSpeedKn < 0.5 || hull.keelDepth <= 0) return 0;
  const grip = 0.63 * (hull.keelDepth / DEFAULT_HULL_PARAMETERS.keelDepth);
  return clamp(heelDeg / (grip * boatSpeedKn ** 2), 15);
}

/** Heel and leeway of a hull with typical dimensions, except for those given. */
export function heelAndLeeway(
  twaDeg: number,
  twsKn: number,
  boatSpeedKn: number,
  overrides: Partial<HullParameters> = {},
) {
  const hull = { ...DEFAULT_HULL_PARAMETERS, ...overrides };
  const heelDeg = heelAngle(twaDeg, twsKn, hull);
  const leewayDeg = leewayAngle(heelDeg, boatSpeedKn, hull);
  return { heelDeg, leewayDeg, leewayKts: boatSpeedKn * Math.sin(leewayDeg * RAD) };
}
