/*
 * Turns an alarm's event and the boat's present place into a stack of warnings. While the event
 * still waits for a position, one notice replaces all others and gives the reason if there is one.
 * After that the conditions are tested side by side, so several notices can stand together. Only
 * two pairs exclude each other: a mark set too late or too early, and a boat placed by reckoning
 * or by a rough fix.
 */
import { formatElapsed } from '../../core/i18n/durations';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { FINE_ACCURACY_M, formatAccuracy, formatClockTime, formatShortDistance } from '../formats';
import { mob } from '../texts';
import { useNoPositionReason } from '../useNoPositionReason';
import { correctedTimeMs, isAwaitingPosition, type MobEvent, markOf } from './mobEvent';
import { useBoatNow } from './useMobSearch';

/** A shorter delay between alarm and mark isn't mentioned, because the boat hardly moves in this time. */
const LATE_S = 10;

/** The panel's notices on what makes the mark, or the boat's own position, uncertain. The most important comes first. */
export function MobCautions({ event }: { event: MobEvent }) {
  const t = useText();
  const language = useContentLanguage();
  const boat = useBoatNow();
  const noPositionReason = useNoPositionReason();
  // Stands below the hooks, because React needs the same hooks in the same order on every render,
  // also when this returns early.
  if (isAwaitingPosition(event)) {
    return (
      <Notice signal="warn" title={t(mob.waiting)}>
        {noPositionReason && t(noPositionReason)}
      </Notice>
    );
  }
  const { checkIn, triggeredAt, markedAt, accuracyM } = event;
  const accuracy = formatAccuracy(boat?.accuracyM ?? null);
  // Positive when the mark was set after the alarm, negative when before it. An alarm at 12:00:00
  // with a mark at 12:00:25 gives 25, which is above `LATE_S`, so the delay is shown. If either
  // time is missing, 0 keeps both notices away.
  const lateS = triggeredAt && markedAt ? (Date.parse(markedAt) - Date.parse(triggeredAt)) / 1000 : 0;
  return (
    <>
      {!markOf(event) && <Notice signal="danger">{t(mob.markLost)}</Notice>}
      {checkIn && (
        <Notice signal="warn">
          {t(mob.checkIn, { time: formatClockTime(correctedTimeMs(event, checkIn.at), language) })}
        </Notice>
      )}
      {lateS > LATE_S && (
        <Notice signal="warn">{t(mob.markedLater, { late: formatElapsed(Math.round(lateS)) })}</Notice>
      )}
      {lateS < -LATE_S && (
        <Notice signal="warn">{t(mob.markedBefore, { early: formatElapsed(Math.round(-lateS)) })}</Notice>
      )}
      {boat && !accuracy && !boat.fixAt && accuracyM !== null && accuracyM > FINE_ACCURACY_M && (
        <Notice signal="warn">{t(mob.markRough, { distance: formatShortDistance(accuracyM) })}</Notice>
      )}
      {!boat && <Notice signal="warn">{t(mob.boatLost)}</Notice>}
      {boat?.fixAt ? (
        <Notice signal="warn">
          {t(mob.byReckoning, { time: formatClockTime(boat.fixAt, language), accuracy })}
        </Notice>
      ) : (
        accuracy && <Notice signal="warn">{t(mob.boatRough, { accuracy })}</Notice>
      )}
    </>
  );
}
