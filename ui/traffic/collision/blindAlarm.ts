import { type Alarm, setAlarm } from '../../core/alarm/alarms';
import { contentLanguage } from '../../core/i18n/language';
import { type Text, textsIn } from '../../core/i18n/texts';
import { type Boat, lostForMs } from '../../core/session/useBoat';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedValue, transientKey } from '../../core/store/storedValue';
import { STEERING_MAX_AGE_MS } from '../../onboard/signalk/readingAge';
import { ASLEEP_MS, reportGap } from '../../safety/reportGap';
import { collision } from '../texts';
import { mustWake, NEVER_SEEN, nextSight, Sight } from './sight';

const KEY = 'brivanta-collision-sight';
const storedSight = storedValue(transientKey(KEY), Sight, NEVER_SEEN);
const WRITE_MS = 10_000;

const blindAlarm = (silence: () => void): Alarm => ({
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
  strip: { text: collision.blind, mainButton: { label: collision.silence, press: silence } },
});

/** For this time after its start the program may know only a lost receiver's repeated position. */
const RECEIVER_CHECK_MS = 60_000;

/**
 * When the boat's position was last certain. A receiver that has lost its satellites may repeat the last one at 0 kn for half
 * a minute, and a program that started meanwhile has heard nothing else.
 */
function certainPositionAt({ position }: Boat, openMs: number, now: number): number {
  return Math.min(position?.at ?? now, openMs < RECEIVER_CHECK_MS ? now - openMs - STEERING_MAX_AGE_MS : now);
}

export interface BlindAlarm {
  /** Whether a crew under way relies on the watch. */
  isCountedOn(): boolean;
  /** Called at each look, with the reason why the watch is blind, if it is. */
  update(obstacle: Text | null, boat: Boat, isAtRest: boolean, isAnchored: boolean, now: number): void;
  close(): void;
}

/** Wakes the crew of a boat under way when the collision watch has been blind for a minute. */
export function openBlindAlarm(): BlindAlarm {
  let sight = storedSight.read();
  let writtenAt = Number.NEGATIVE_INFINITY;
  let lastLookAt: number | null = null;
  const openedAt = performance.now();
  const alarm = blindAlarm(silence);

  function setSight(next: Sight) {
    const isNews = next.isCountedOn !== sight.isCountedOn || next.isSilenced !== sight.isSilenced;
    sight = next;
    if (!isNews && performance.now() - writtenAt < WRITE_MS) return;
    writtenAt = performance.now();
    storedSight.write(sight);
  }

  /** Silences the alarm until the watch has seen again for ten minutes. Other windows read that from the store. */
  function silence() {
    setSight({ ...sight, isSilenced: true });
    setAlarm(alarm, false);
  }

  const unsubscribe = followOtherWindows(KEY, () => {
    const { isSilenced } = storedSight.read();
    if (!isSilenced) return;
    sight = { ...sight, isSilenced };
    setAlarm(alarm, false);
  });

  return {
    isCountedOn: () => sight.isCountedOn,
    update(obstacle, boat, isAtRest, isAnchored, now) {
      const sinceLookMs = lastLookAt === null ? 0 : now - lastLookAt;
      const passedMs = sinceLookMs > 0 && sinceLookMs < ASLEEP_MS ? sinceLookMs : 0;
      if (sight.isCountedOn) reportGap('collisions-not-watched', collision.notWatched, lastLookAt, now);
      lastLookAt = now;
      if (boat.isSimulated) return;
      const isFixJustLost = obstacle === collision.noPosition && sight.blindMs === 0 && passedMs > 0;
      const lostMs = isFixJustLost ? lostForMs(boat, now) : 0;
      // A lost receiver's 0 kn looked like a boat at rest. What counts is what the boat did before.
      const certainAt = certainPositionAt(boat, performance.now() - openedAt, now);
      const wasCountedOn = isFixJustLost && !isAnchored && sight.countedOnAt >= certainAt;
      const before = wasCountedOn ? { ...sight, isCountedOn: true } : sight;
      setSight(nextSight(before, obstacle, isAtRest, now, Math.max(passedMs, lostMs)));
      const reason = obstacle ? textsIn(contentLanguage())(obstacle) : '';
      setAlarm(alarm, mustWake(sight), { reason });
    },
    close() {
      unsubscribe();
      setAlarm(alarm, false);
    },
  };
}
