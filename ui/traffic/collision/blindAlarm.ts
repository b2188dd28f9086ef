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

/** Time after the program's start during which the known position may be an old one that a receiver without satellites repeats. */
const RECEIVER_CHECK_MS = 60_000;

/**
 * Time at which the boat's position was last certain. A receiver that has lost its satellites may repeat the last position for
 * half a minute, with a speed of 0. Just after the program's start, the position may be such a repetition. Therefore a time before
 * the start is returned then.
 */
function certainPositionAt({ position }: Boat, openMs: number, now: number): number {
  return Math.min(position?.at ?? now, openMs < RECEIVER_CHECK_MS ? now - openMs - STEERING_MAX_AGE_MS : now);
}

export interface BlindAlarm {
  /** Whether a crew under way relies on the watch. */
  isCountedOn(): boolean;
  /** Called at each check of the ships. `unavailableReason` says why the watch doesn't work; null while it does. */
  update(
    unavailableReason: Text | null,
    boat: Boat,
    isAtRest: boolean,
    isAnchored: boolean,
    now: number,
  ): void;
  close(): void;
}

/**
 * Opens the alarm that wakes the crew of a boat under way when the collision watch has been blind for a minute: without the
 * boat's position, speed or course, or without AIS.
 */
export function openBlindAlarm(): BlindAlarm {
  let sight = storedSight.read();
  let writtenAt = Number.NEGATIVE_INFINITY;
  let lastCheckAt: number | null = null;
  const openedAt = performance.now();
  const alarm = blindAlarm(silence);

  function setSight(next: Sight) {
    const isNews = next.isCountedOn !== sight.isCountedOn || next.isSilenced !== sight.isSilenced;
    sight = next;
    if (!isNews && performance.now() - writtenAt < WRITE_MS) return;
    writtenAt = performance.now();
    storedSight.write(sight);
  }

  /**
   * Silences the alarm until the watch has worked again for ten minutes. Other windows read this from the browser's storage.
   */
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
    update(unavailableReason, boat, isAtRest, isAnchored, now) {
      const sinceCheckMs = lastCheckAt === null ? 0 : now - lastCheckAt;
      const passedMs = sinceCheckMs > 0 && sinceCheckMs < ASLEEP_MS ? sinceCheckMs : 0;
      if (sight.isCountedOn) reportGap('collisions-not-watched', collision.notWatched, lastCheckAt, now);
      lastCheckAt = now;
      if (boat.isSimulated) return;
      const isFixJustLost = unavailableReason === collision.noPosition && sight.blindMs === 0 && passedMs > 0;
      const lostMs = isFixJustLost ? lostForMs(boat, now) : 0;
      // A receiver that loses its satellites reports 0 kn, like a boat at rest. Therefore the alarm also sounds if the crew relied
      // on the watch when the position was last certain.
      const certainAt = certainPositionAt(boat, performance.now() - openedAt, now);
      const wasCountedOn = isFixJustLost && !isAnchored && sight.countedOnAt >= certainAt;
      const before = wasCountedOn ? { ...sight, isCountedOn: true } : sight;
      setSight(nextSight(before, unavailableReason, isAtRest, now, Math.max(passedMs, lostMs)));
      const reason = unavailableReason ? textsIn(contentLanguage())(unavailableReason) : '';
      setAlarm(alarm, mustWake(sight), { reason });
    },
    close() {
      unsubscribe();
      setAlarm(alarm, false);
    },
  };
}
