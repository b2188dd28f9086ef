import { create } from 'zustand';
import type { Text } from '../../core/i18n/texts';
import { onChangeOf } from '../../core/kit/reportFaults';
import { setInEarnest } from '../../core/session/inEarnest';
import { useOverlays } from '../../core/session/overlays';
import { type Boat, useBoat } from '../../core/session/useBoat';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import { finePosition } from '../../safety/anchor/anchorWatch';
import { useAnchorAlarm } from '../../safety/anchor/useAnchorAlarm';
import { useManOverboard } from '../../safety/mob/useManOverboard';
import { reckonedOn } from '../ais/aisTarget';
import { lackOfAis } from '../ais/lackOfShips';
import { useAisVessels } from '../ais/useAisVessels';
import { collision } from '../texts';
import type { Moving } from './collision';
import { endRinging, followSilencedShips, isStanding, ringFor } from './collisionAlarm';
import { type Encounter, encountersOf } from './encounters';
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

/** The rules between vessels under way are none for a boat at anchor, even one that drags. */
const isUnderWay = (speed: number) => speed >= OWN_MIN_KN && !useAnchorAlarm.getState().anchor;

let own: Known | null = null;
let encounters: readonly Encounter[] = [];

function look() {
  const now = Date.now();
  const boat = useBoat.getState();
  own = lastKnown(own, boat, now);
  const lack = lackOfMovement(boat, now) ?? (boat.isSimulated ? null : lackOfAis(now));
  setInEarnest('collision', lack || boat.isSimulated ? null : collision.watch);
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
    useCollisions.setState({ encounters: [], lack: null });
  };
  const follow = () => {
    const isOn = useOverlays.getState().showCPATCPA;
    if (isOn && !timer) {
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
  ];
  return () => {
    for (const stop of unsubscribe) stop();
    end();
  };
}
