import { RAD } from '../../../common/angles';

/** Metres, square metres and kilograms; what is missing is taken from a usual cruiser. */
interface HullAndSails {
  displacement?: number;
  beam?: number;
  loa?: number;
  mainSail?: number;
  genoa?: number;
  spinnaker?: number;
}

/** A cruiser of 38 feet, where the polar names no hull. */
const USUAL: Required<HullAndSails> = {
  displacement: 8000,
  beam: 3.8,
  loa: 11.5,
  mainSail: 35,
  genoa: 30,
  spinnaker: 80,
};

/** Square metres that are set in such a wind. */
export function effectiveSailArea(specs: HullAndSails | undefined, twaDeg: number, twsKts: number): number {
  const { mainSail, genoa, spinnaker } = { ...USUAL, ...specs };
  if (twsKts > 35) return 0.3 * mainSail;
  if (twsKts > 25) return 0.6 * mainSail;
  const hasSpinnaker = twaDeg >= 90 && twsKts < 15 && spinnaker > 0;
  return mainSail + (hasSpinnaker ? 0.7 * spinnaker : genoa);
}

const AIR_KG_M3 = 1.225;
const LIFT = 1.2;
const MPS_PER_KN = 0.51444;
/** The mast's height in lengths of the hull, and where on it the sails pull. */
const PULL_AT = 1.3 * 0.4;
/** In beams. */
const RIGHTING_ARM = 0.12;
const MOST_DEG = 45;

/** Degrees, estimated from hull and sails: a reason to reef, and no part of any speed. */
export function estimateHeelAngle(twsKts: number, twaDeg: number, specs?: HullAndSails): number {
  if (twsKts <= 0 || twaDeg <= 0 || twaDeg >= 180) return 0;
  const { loa, beam, displacement } = { ...USUAL, ...specs };
  const area = effectiveSailArea(specs, twaDeg, twsKts);
  const force = 0.5 * AIR_KG_M3 * LIFT * area * (twsKts * MPS_PER_KN) ** 2;
  const moment = force * Math.sin(twaDeg * RAD) * loa * PULL_AT;
  return Math.min(MOST_DEG, Math.atan(moment / (displacement * 9.81 * beam * RIGHTING_ARM)) / RAD);
}
