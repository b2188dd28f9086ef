import { RAD } from '../../../common/angles';

/** A boat's measures in metres, square metres and kilograms. Missing ones are replaced by those of a typical cruiser. */
interface HullAndSails {
  displacement?: number;
  beam?: number;
  loa?: number;
  mainSail?: number;
  genoa?: number;
  spinnaker?: number;
}

/** A cruiser of 38 feet. */
const TYPICAL: Required<HullAndSails> = {
  displacement: 8000,
  beam: 3.8,
  loa: 11.5,
  mainSail: 35,
  genoa: 30,
  spinnaker: 80,
};

/** The sail area in square metres that a crew sets in this wind. */
export function effectiveSailArea(specs: HullAndSails | undefined, twaDeg: number, twsKts: number): number {
  const { mainSail, genoa, spinnaker } = { ...TYPICAL, ...specs };
  if (twsKts > 35) return 0.3 * mainSail;
  if (twsKts > 25) return 0.6 * mainSail;
  const hasSpinnaker = twaDeg >= 90 && twsKts < 15 && spinnaker > 0;
  return mainSail + (hasSpinnaker ? 0.7 * spinnaker : genoa);
}

const AIR_KG_M3 = 1.225;
const LIFT_COEFFICIENT = 1.2;
const MPS_PER_KN = 0.51444;
/** Height of the sails' centre of effort, as a part of the boat's length: at 40 % of a mast that is 1.3 lengths high. */
const EFFORT_HEIGHT = 1.3 * 0.4;
/** The righting arm as a part of the beam. */
const RIGHTING_ARM = 0.12;
const MAX_HEEL_DEG = 45;

/** Estimates the heel in degrees from hull, sails and wind. No boat speed depends on it. */
export function estimateHeelAngle(twsKts: number, twaDeg: number, specs?: HullAndSails): number {
  if (twsKts <= 0 || twaDeg <= 0 || twaDeg >= 180) return 0;
  const { loa, beam, displacement } = { ...TYPICAL, ...specs };
  const area = effectiveSailArea(specs, twaDeg, twsKts);
  const force = 0.5 * AIR_KG_M3 * LIFT_COEFFICIENT * area * (twsKts * MPS_PER_KN) ** 2;
  const moment = force * Math.sin(twaDeg * RAD) * loa * EFFORT_HEIGHT;
  return Math.min(MAX_HEEL_DEG, Math.atan(moment / (displacement * 9.81 * beam * RIGHTING_ARM)) / RAD);
}
