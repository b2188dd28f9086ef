import { create } from 'zustand';
import { type Alarm, setAlarm } from '../../core/alarm/alarms';
import { keepAwake } from '../../core/alarm/keepAwake';
import { contentLanguage } from '../../core/i18n/language';
import { type Text, textsIn } from '../../core/i18n/texts';
import { onChangeOf } from '../../core/kit/reportFaults';
import { setInEarnest } from '../../core/session/inEarnest';
import { useOverlays } from '../../core/session/overlays';
import { type Boat, finePosition, unknownSinceMs, useBoat } from '../../core/session/useBoat';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedValue, whatPasses } from '../../core/store/storedValue';
import { QUICK_MS } from '../../onboard/signalk/readingAge';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import { useAnchorAlarm } from '../../safety/anchor/useAnchorAlarm';
import { useManOverboard } from '../../safety/mob/useManOverboard';
import { ASLEEP_MS, reportGap } from '../../safety/reportGap';
import { reckonedOn } from '../ais/aisTarget';
import { lackOfAis } from '../ais/lackOfShips';
import { useAisVessels } from '../ais/useAisVessels';
import { collision } from '../texts';
import type { Moving } from './collision';
import { endRinging, followSilencedShips, isStanding, ringFor } from './collisionAlarm';
import { type Encounter, encountersOf } from './encounters';
import { isBlindFor, mustWake, NEVER_SEEN, nextSight, Sight } from './sight';
import { type Steadied, steadied } from './steadied';

interface Collisions {
  encounters: readonly Encounter[];
  /** Why nobody watches. Without ships and without a watch the chart looks the same. */
  lack: Text | null;
}

export const useCollisions = create<Collisions>()(() => ({ encounters: [], lack: null }));

const OWN_MIN_KN = 0.5;

/** The bow's, unless only a compass tells it whose variation nobody knows. */
function trueHeading({ heading }: Boat): number | null {
  const { headingTrue, magneticVariation } = useInstruments.getState().data?.navigation ?? {};
  return headingTrue != null || magneticVariation != null ? heading : null;
}

/** Why the own movement can't be reckoned with; null when it can. */
function lackOfMovement(boat: Boat, now: number): Text | null {
  if (!finePosition(boat, now)) return collision.noPosition;
  if (boat.speed === null) return collision.noSpeed;
  // A boat that drifts at just that speed would watch and not watch in turn.
  if ((own?.steady.speed ?? boat.speed) < OWN_MIN_KN) return collision.tooSlow;
  return boat.course === null && trueHeading(boat) === null ? collision.noCourse : null;
}

interface Known extends Moving {
  timestamp: number;
  steady: Steadied;
}

/** How the boat last moved, steadied, as far as anybody knows. */
function lastKnown(before: Known | null, boat: Boat, now: number): Known | null {
  const position = finePosition(boat, now);
  const course = boat.course ?? trueHeading(boat) ?? before?.cog;
  const speed = boat.speed ?? before?.sog;
  if (!position || course === undefined || speed === undefined) return before;
  const steady = steadied(before?.steady ?? null, { cog: course, sog: speed }, now);
  const { cog, sog } = steady;
  return { lat: position.lat, lng: position.lng, cog, sog, timestamp: now, steady };
}

const isAnchored = () => useAnchorAlarm.getState().anchor !== null;

/** The rules between vessels under way are none for a boat at anchor, even one that drags. */
const isUnderWay = (speed: number) => speed >= OWN_MIN_KN && !isAnchored();

const BLIND: Alarm = {
  id: 'collision-blind',
  urgency: 50,
  sound: {
    gain: 0.25,
    tones: [
      [660, 400],
      [0, 100],
      [440, 400],
      [0, 1100],
    ],
  },
  vibrates: true,
  notification: { title: collision.watchNotification, body: collision.blindReason, tag: 'collision-blind' },
  strip: { text: collision.blind, answer: { label: collision.silence, press: silenceBlindness } },
};

const KEY = 'brivanta-collision-sight';
const storedSight = storedValue(whatPasses(KEY), Sight, NEVER_SEEN);
let sight = NEVER_SEEN;
let keptAt = Number.NEGATIVE_INFINITY;
const KEEP_MS = 10_000;

function setSight(next: Sight) {
  const isNews = next.isCountedOn !== sight.isCountedOn || next.isSilenced !== sight.isSilenced;
  sight = next;
  if (!isNews && performance.now() - keptAt < KEEP_MS) return;
  keptAt = performance.now();
  storedSight.write(sight);
}

/** It stays silent until the watch has seen again for a while, in every window. */
function silenceBlindness() {
  setSight({ ...sight, isSilenced: true });
  setAlarm(BLIND, false);
}

/** Another window was told that the sailor knows. */
function heedOtherWindows() {
  const { isSilenced } = storedSight.read();
  if (!isSilenced) return;
  sight = { ...sight, isSilenced };
  setAlarm(BLIND, false);
}

/** When it last looked; null before it did. */
let lookedAt: number | null = null;

/** When the program began to watch, in monotonic milliseconds. */
let openedAt = Number.NEGATIVE_INFINITY;
/** By then a receiver that had lost its satellites before that is found out. */
const FOUND_OUT_MS = 60_000;

/**
 * When the boat's place was last surely known. A lost receiver may repeat it at 0 kn for half a minute; a program that
 * began meanwhile has heard nothing else.
 */
function surelyKnownAt({ position }: Boat, now: number): number {
  const openMs = performance.now() - openedAt;
  return Math.min(position?.at ?? now, openMs < FOUND_OUT_MS ? now - openMs - QUICK_MS : now);
}

/** Wakes the crew of a boat under way when nobody watches any more. */
function heedSight(lack: Text | null, boat: Boat, now: number) {
  const sinceLookMs = lookedAt === null ? 0 : now - lookedAt;
  const passedMs = sinceLookMs > 0 && sinceLookMs < ASLEEP_MS ? sinceLookMs : 0;
  const hasJustGone = lack === collision.noPosition && sight.blindMs === 0 && passedMs > 0;
  if (sight.isCountedOn) reportGap('collisions-not-watched', collision.notWatched, lookedAt, now);
  lookedAt = now;
  if (boat.isSimulated) return;
  // A single reading of a slow boat tells nothing.
  const isAtRest = (own?.steady.speed ?? boat.speed ?? OWN_MIN_KN) < OWN_MIN_KN || isAnchored();
  const lostMs = hasJustGone ? unknownSinceMs(boat, now) : 0;
  const wasCountedOn = hasJustGone && !isAnchored() && sight.countedOnAt >= surelyKnownAt(boat, now);
  const before = wasCountedOn ? { ...sight, isCountedOn: true } : sight;
  setSight(nextSight(before, lack, isAtRest, now, Math.max(passedMs, lostMs)));
  const reason = lack ? textsIn(contentLanguage())(lack) : '';
  setAlarm(BLIND, mustWake(sight), { reason });
}

let own: Known | null = null;
let encounters: readonly Encounter[] = [];

function look() {
  const now = Date.now();
  const boat = useBoat.getState();
  own = lastKnown(own, boat, now);
  const lack = lackOfMovement(boat, now) ?? (boat.isSimulated ? null : lackOfAis(now));
  heedSight(lack, boat, now);
  const isKept = !boat.isSimulated && (lack === null || sight.isCountedOn);
  setInEarnest('collision', isKept ? collision.watch : null);
  keepAwake('collision', isKept && !isBlindFor(lack));
  const { targets } = useAisVessels.getState();
  encounters = own
    ? encountersOf(reckonedOn(own, now), targets, now, encounters, {
        isUnderWay: isUnderWay(own.steady.speed),
        isBlind: lack !== null,
        isRescuing: useManOverboard.getState().event !== null,
      })
    : [];
  // A watch that goes blind, or a boat that stops, ends no alarm: it goes on by what was last known.
  ringFor(encounters, lack !== null);
  // What is still to come stays on the chart, too.
  useCollisions.setState({ encounters: lack ? encounters.filter(isStanding) : encounters, lack });
}

const LOOK_MS = 2000;

/** Watches while the sailor has it switched on. Returns the clean-up. */
export function openCollisionWatch(): () => void {
  let timer: ReturnType<typeof setInterval> | undefined;
  const forget = () => {
    own = null;
    encounters = [];
    ringFor([]);
  };
  const end = () => {
    clearInterval(timer);
    timer = undefined;
    forget();
    endRinging();
    setInEarnest('collision', null);
    keepAwake('collision', false);
    setAlarm(BLIND, false);
    lookedAt = null;
    useCollisions.setState({ encounters: [], lack: null });
  };
  const follow = () => {
    const isOn = useOverlays.getState().showCPATCPA;
    if (isOn && !timer) {
      sight = storedSight.read();
      openedAt = performance.now();
      timer = setInterval(look, LOOK_MS);
      look();
    } else if (!isOn && timer) end();
  };
  follow();
  const unsubscribe = [
    onChangeOf(useOverlays, follow),
    // What rang for the one boat has nothing to do with the other.
    onChangeOf(useBoat, ({ isSimulated }, before) => isSimulated !== before.isSimulated && timer && forget()),
    followSilencedShips(),
    followOtherWindows(KEY, heedOtherWindows),
  ];
  return () => {
    for (const stop of unsubscribe) stop();
    end();
  };
}
