import { create } from 'zustand';
import { keepAwake } from '../../core/alarm/keepAwake';
import type { Text } from '../../core/i18n/texts';
import { onChangeOf } from '../../core/kit/reportFaults';
import { setActiveWatch } from '../../core/session/activeWatches';
import { useOverlays } from '../../core/session/overlays';
import { useBoat } from '../../core/session/useBoat';
import { isDragConfirmed } from '../../safety/anchor/anchorWatch';
import { useAnchorAlarm } from '../../safety/anchor/useAnchorAlarm';
import { useManOverboard } from '../../safety/mob/useManOverboard';
import { deadReckoned } from '../ais/aisTarget';
import { aisUnavailableReason } from '../ais/aisUnavailable';
import { useAisVessels } from '../ais/useAisVessels';
import { collision } from '../texts';
import { openBlindAlarm } from './blindAlarm';
import { endCollisionAlarm, followSilencedShips, updateCollisionAlarm } from './collisionAlarm';
import { type Encounter, encountersOf } from './encounters';
import { OWN_MIN_KN } from './ownMinKn';
import { nextOwnMovement, type OwnMovement, unusableMovementReason } from './ownMovement';
import { isBlinding } from './sight';

interface Collisions {
  /** The ships that will come near, for the chart. */
  encounters: readonly Encounter[];
  /** Why the watch doesn't work; null while it does. Shown on the chart, which would otherwise look like an empty sea. */
  unavailableReason: Text | null;
}

/** The results of the collision watch. */
export const useCollisions = create<Collisions>()(() => ({ encounters: [], unavailableReason: null }));

const CHECK_MS = 2000;

interface Watch {
  /**
   * Called when a demonstration begins or ends, because another boat then takes the place of this one. Ends alarms and forgets
   * the boat's movement.
   */
  forget(): void;
  stop(): void;
}

/** Checks every two seconds which ships will come near, publishes them and sounds the alarms. */
function startWatch(): Watch {
  const blindAlarm = openBlindAlarm();
  let ownShip: OwnMovement | null = null;
  let encounters: readonly Encounter[] = [];

  function check() {
    const now = Date.now();
    const boat = useBoat.getState();
    ownShip = nextOwnMovement(ownShip, boat, now);
    const anchorAlarm = useAnchorAlarm.getState();
    const isAnchored = anchorAlarm.anchor !== null;
    const holds = isAnchored && !isDragConfirmed(anchorAlarm);
    const unusableReason = unusableMovementReason(ownShip, boat, holds, now);
    const unavailableReason = unusableReason ?? (boat.isSimulated ? null : aisUnavailableReason(now));
    const isAtRest = isAnchored || unusableReason === collision.tooSlow;
    blindAlarm.update(unavailableReason, boat, isAtRest, isAnchored, now);
    const isInUse = !boat.isSimulated && (unavailableReason === null || blindAlarm.isCountedOn());
    setActiveWatch('collision', isInUse ? collision.watch : null);
    // Also while AIS hasn't heard any ship yet: the first one may come at night.
    keepAwake('collision', !boat.isSimulated && !isAtRest && !isBlinding(unavailableReason));
    const isSlow = (ownShip?.smoothed.speed ?? boat.speed ?? OWN_MIN_KN) < OWN_MIN_KN;
    const { targets, silent } = useAisVessels.getState();
    encounters = ownShip
      ? encountersOf(deadReckoned(ownShip, now), [...targets, ...silent], now, encounters, {
          // The rules between vessels under way don't apply to a boat at anchor, even one that drags.
          isUnderWay: !isSlow && !isAnchored,
          isOwnUncertain: unusableReason !== null,
          isBlind: unavailableReason !== null,
          isRescuing: useManOverboard.getState().event !== null,
        })
      : [];
    // While the boat's movement is unknown or she lies still, earlier alarms continue by dead reckoning.
    updateCollisionAlarm(encounters);
    useCollisions.setState({
      encounters: unavailableReason ? encounters.filter(({ isThreat }) => isThreat) : encounters,
      unavailableReason,
    });
  }

  function forget() {
    ownShip = null;
    encounters = [];
    updateCollisionAlarm([]);
  }

  const timer = setInterval(check, CHECK_MS);
  check();
  return {
    forget,
    stop() {
      clearInterval(timer);
      endCollisionAlarm();
      blindAlarm.close();
      setActiveWatch('collision', null);
      keepAwake('collision', false);
      useCollisions.setState({ encounters: [], unavailableReason: null });
    },
  };
}

/** Runs the collision watch while its switch is on. Returns the clean-up. */
export function openCollisionWatch(): () => void {
  let watch: Watch | null = null;
  const update = () => {
    if (useOverlays.getState().showCPATCPA) watch ??= startWatch();
    else {
      watch?.stop();
      watch = null;
    }
  };
  update();
  const unsubscribe = [
    onChangeOf(useOverlays, update),
    // A demonstration's ships are no danger to the real boat, and real ships none to the demonstration's.
    onChangeOf(useBoat, ({ isSimulated }, before) => {
      if (isSimulated !== before.isSimulated) watch?.forget();
    }),
    followSilencedShips(),
  ];
  return () => {
    for (const stop of unsubscribe) stop();
    watch?.stop();
  };
}
