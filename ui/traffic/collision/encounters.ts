import type { Text } from '../../core/i18n/texts';
import { normalizeAngle180, normalizeAngle360 } from '../../onboard/signalk/units';
import { WATCH_NM } from '../ais/aisBoxes';
import { AIS_FADED_AGE_MS, type AisTarget, distressBeacon, reckonedOn } from '../ais/aisTarget';
import { passing } from '../texts';
import { CPA_DANGER_NM, type CpaResult, computeCpaTcpa, type Moving } from './collision';
import { adviceFor, type ColregAssessment, type Judgement, judgeEncounter, NO_SIDE_NM } from './colregs';
import { type Steadied, steadied } from './steadied';

/** A ship that comes closest within the hour, or is still near. */
export interface Encounter extends AisTarget, CpaResult, ColregAssessment {
  cog: number;
  sog: number;
  /** "0.30 NM to starboard": on which side it will pass. */
  passing: Text;
  /** Its last report is so old that it alarms no more. */
  isFaded: boolean;
  judgement: Judgement | null;
  steady: Steadied;
  /** Since when it has gone beside the boat at no distance, as the own transponder does. */
  besideSince: number | null;
}

const CPA_MAX_TCPA_MIN = 60;
const TARGET_MIN_KN = 0.3;
/** A yaw may look like a course for some seconds: nobody is told to stand on by that. */
const PLAIN_MS = 20_000;

const SIDES = [passing.ahead, passing.toStarboard, passing.astern, passing.toPort];
const sideOf = (own: Moving, { cpa, cpaBearing }: CpaResult): Text =>
  (cpa >= NO_SIDE_NM && SIDES[Math.round(normalizeAngle360(cpaBearing - own.cog) / 90) % 4]) || passing.near;

const BESIDE_NM = 0.05;
const isBeside = (own: Moving, { cog, sog }: Moving, rangeNm: number) =>
  rangeNm < BESIDE_NM && Math.abs(sog - own.sog) < 1 && Math.abs(normalizeAngle180(cog - own.cog)) < 20;

/**
 * The ships that matter to the boat, and who gives way while it is under way. `before` is what the last look found: an
 * encounter remembers what it was, and how the ship has moved. The own movement comes steadied.
 */
export function encountersOf(
  own: Moving,
  targets: readonly AisTarget[],
  now: number,
  before: readonly Encounter[] = [],
  isUnderWay = true,
): Encounter[] {
  const known = new Map(before.map((one) => [one.mmsi, one]));
  return targets.flatMap((reported) => {
    const target = reckonedOn(reported, now);
    const { mmsi, cog, sog, liesStill } = target;
    if (cog === null || sog === null || sog < TARGET_MIN_KN || liesStill || distressBeacon(mmsi)) return [];
    const last = known.get(mmsi);
    const steady = steadied(last?.steady ?? null, { cog, sog }, now);
    const moving = { ...target, cog: steady.cog, sog: steady.sog };
    const closest = computeCpaTcpa(own, moving);
    const { rangeNm, tcpa } = closest;
    // In company the minutes jump up and down, and the other one stays as near as it is.
    if (rangeNm > WATCH_NM || (tcpa > CPA_MAX_TCPA_MIN && rangeNm > CPA_DANGER_NM)) return [];
    const judgement = judgeEncounter(last?.judgement ?? null, own, moving, closest);
    const isPlain = judgement?.encounter.isGiveWay || now - steady.since >= PLAIN_MS;
    const advice = adviceFor(isUnderWay && isPlain ? judgement : null, own, moving, closest, last?.ownAction);
    return [
      {
        ...{ ...target, cog, sog, ...closest, ...advice, judgement, steady },
        passing: sideOf(own, closest),
        isFaded: now - target.timestamp > AIS_FADED_AGE_MS,
        besideSince: isBeside(own, moving, rangeNm) ? (last?.besideSince ?? now) : null,
      },
    ];
  });
}
