import { CPA_DANGER_NM, CPA_WARNING_NM } from './collision';
import { PAST_KN } from './colregs';
import { type Encounter, isSoon } from './encounters';
import { STILL_SOON_MIN } from './lyingStill';

/** The alarm sounds for a ship when the closest approach is this many minutes away, once each. */
const CALLS_MIN = [20, 10, 4];

/** The record of a ship whose alarm was silenced. */
export interface Silencing {
  /** How many of the times in `CALLS_MIN` had been reached. */
  calls: number;
  /** In monotonic milliseconds. A call that is due before then waits. */
  quietUntilMs: number;
  /** When it was to pass, in monotonic milliseconds: unaffected when the user sets the clock. */
  passesAtMs: number;
  rangeNm: number;
  relativeKn: number;
  cpa: number;
}

const callsReached = (tcpa: number) => CALLS_MIN.filter((minutes) => tcpa <= minutes).length;
const passesAtMs = ({ tcpa }: Encounter) => performance.now() + 60_000 * tcpa;

/** Whether a ship will come dangerously near. */
export const isDanger = ({ isThreat, isStill, cpa, tcpa, rangeNm, dangerNm, openingKn }: Encounter) =>
  isThreat &&
  cpa < dangerNm &&
  openingKn < PAST_KN &&
  (isStill ? tcpa < STILL_SOON_MIN : isSoon({ tcpa, rangeNm }));

/**
 * Hysteresis: whether an alarm that sounds continues. Its limit is wider than the one that starts it, and grows with the time to
 * the closest approach, because the CPA is then less certain.
 */
export const remainsDanger = ({ isThreat, cpa, tcpa, dangerNm, openingKn }: Encounter) =>
  isThreat && cpa < (1.2 + tcpa / 100) * dangerNm && openingKn < 2 * PAST_KN;

/**
 * While the alarm sounds for one ship, another whose time comes soon joins it, so that one press answers both: at this fraction
 * of its TCPA.
 */
const JOINING_FACTOR = 0.8;

/** A press ends the sound for at least this time, even if a ship that gets its last call is less than four minutes off. */
const QUIET_MS = 20_000;

/** The record of a ship that is silenced now. One whose name the sailor hasn't read still gets the last call for itself. */
export const silencingOf = (encounter: Encounter, isNamed = true): Silencing => ({
  calls: Math.min(
    isNamed ? CALLS_MIN.length : CALLS_MIN.length - 1,
    Math.max(1, callsReached(JOINING_FACTOR * encounter.tcpa)),
  ),
  quietUntilMs: performance.now() + QUIET_MS,
  passesAtMs: passesAtMs(encounter),
  rangeNm: encounter.rangeNm,
  relativeKn: encounter.relativeKn,
  cpa: encounter.cpa,
});

/** A ship with a lower relative speed sails alongside: then its TCPA and CPA vary by chance. */
const ALONGSIDE_KN = 1.5;
/** Below this relative speed it comes nearer so slowly that its TCPA may never get short. */
const KEEPS_DISTANCE_KN = 0.5;
/** The alarm for a ship alongside, once silenced, sounds again only when it has come nearer by a quarter. */
const NEARER_FACTOR = 0.75;
/** For a ship that was silenced at less than this distance, the receivers' errors look like a change of the distance. */
const BESIDE_NM = 0.03;
/**
 * The alarm sounds at once when the CPA has shrunk by this much to less than half of `CPA_DANGER_NM`. For a ship farther off it
 * must shrink more, because a yaw changes its CPA.
 */
const shrunkNm = (tcpa: number) => 0.2 + Math.max(0, tcpa - 10) / 50;

/**
 * Whether the alarm must begin to sound for a dangerous ship. `silencing` is null if it hasn't sounded for it yet. `isOn`: it
 * sounds for another ship.
 */
export function mustSound(encounter: Encounter, silencing: Silencing | null, isOn: boolean): boolean {
  const { cpa, tcpa, rangeNm, relativeKn } = encounter;
  const calls = callsReached(isOn ? JOINING_FACTOR * tcpa : tcpa);
  if (!silencing) return calls > 0 || rangeNm < CPA_DANGER_NM;
  const isDue = calls > silencing.calls && performance.now() >= silencing.quietUntilMs;
  const hasTurnedTowardsUs = cpa < CPA_DANGER_NM / 2 && cpa <= silencing.cpa - shrunkNm(tcpa);
  const isAlongside = relativeKn < ALONGSIDE_KN;
  if (isAlongside || silencing.relativeKn < ALONGSIDE_KN) {
    if (isAlongside && silencing.rangeNm < BESIDE_NM) return false;
    const isSlow = isAlongside && relativeKn >= KEEPS_DISTANCE_KN;
    const hasComeNearer = rangeNm < NEARER_FACTOR * silencing.rangeNm && (isDue || !isSlow);
    return hasComeNearer || (!isAlongside && hasTurnedTowardsUs);
  }
  return isDue || hasTurnedTowardsUs;
}

/** A ship that passes this much later than it was to, in minutes, has altered course or speed. */
const ALTERED_MIN = 1.5;

/** Updates the record of a silenced ship after each check: one that turns away sounds the alarm again when it turns back. */
export function silencingAfter(silencing: Silencing, encounter: Encounter): Silencing {
  const { cpa, tcpa, openingKn } = encounter;
  const delayMin = (passesAtMs(encounter) - silencing.passesAtMs) / 60_000;
  const hasAltered = openingKn < 0 && delayMin > ALTERED_MIN + tcpa / 10;
  return {
    ...silencing,
    cpa: cpa > CPA_WARNING_NM ? cpa : silencing.cpa,
    ...(hasAltered && {
      calls: Math.min(2, Math.max(1, callsReached(tcpa))),
      passesAtMs: passesAtMs(encounter),
    }),
  };
}
