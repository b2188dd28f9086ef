import { HOUR_MS } from '../../../common/utcTime';
import { formatDate } from '../../core/i18n/format';
import { useNow } from '../../core/kit/useNow';
import { crewNames } from './exportWatches';
import styles from './watches.module.css';
import { isCritical, type WatchSlot } from './watchSlots';
import type { WatchCrewMember } from './watchSystem';

interface WatchTimelineProps {
  slots: readonly WatchSlot[];
  crew: readonly WatchCrewMember[];
  departureMs: number;
  arrivalMs: number;
}

/** A bar that takes at least this fraction of the width has room for the names. */
const NAMED_SHARE = 0.07;
/** From this fraction on there is also room for the start time. */
const TIMED_SHARE = 0.14;
/** Narrower bars have no frame. */
const FRAMED_SHARE = 0.02;

/** A time line of all watches, each a bar in the colour of the crew member who leads it. */
export function WatchTimeline({ slots, crew, departureMs, arrivalMs }: WatchTimelineProps) {
  const now = useNow(60_000);
  const totalMs = arrivalMs - departureMs;
  const percent = (ms: number) => `${(100 * ms) / totalMs}%`;
  const clock = (timeMs: number) =>
    formatDate(timeMs, {
      ...(totalMs > 24 * HOUR_MS && { day: 'numeric', month: 'short' }),
      hour: '2-digit',
      minute: '2-digit',
    });
  return (
    <div className={styles.timeline} aria-hidden>
      <div className={styles.bars}>
        {slots.map((slot) => {
          const { startTime, endTime, isNight, weatherSeverity } = slot;
          const share = (endTime - startTime) / totalMs;
          const colour = crew.find(({ id }) => id === slot.crewIds[0])?.color ?? 'var(--edge)';
          return (
            <div
              key={startTime}
              className={styles.bar}
              style={{
                left: percent(startTime - departureMs),
                width: percent(endTime - startTime),
                ['--crew' as string]: colour,
              }}
              data-framed={share > FRAMED_SHARE || undefined}
              data-night={isNight || undefined}
              data-critical={isCritical(slot) || undefined}
              data-severity={weatherSeverity}
            >
              {share > NAMED_SHARE && <span>{crewNames(slot, crew).join(', ')}</span>}
              {share > TIMED_SHARE && startTime > departureMs && (
                <small>{formatDate(startTime, { hour: '2-digit', minute: '2-digit' })}</small>
              )}
            </div>
          );
        })}
        {now > departureMs && now < arrivalMs && (
          <div className={styles.now} style={{ left: percent(now - departureMs) }} />
        )}
      </div>
      <div className={styles.ends}>
        <span>{clock(departureMs)}</span>
        <span>{clock(arrivalMs)}</span>
      </div>
    </div>
  );
}
