/*
 * Lets the sailor choose an arrival time and lists how the compared departures fare against it.
 * The chosen time is the state kept here; arriveBySlots derives the slots and the recommendation
 * from it, the entries and the current time on each render. The notice on top explains the
 * recommendation, and the rows below pair an icon for feasibility with the outcome in words.
 * Departures that have passed keep their row but are marked as such.
 */
import { CircleX } from 'lucide-react';
import { useState } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import { formatSailSegmentDuration } from '../../core/i18n/durations';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { DateTimeField } from '../../core/kit/DateTimeField';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Notice, signalIcon } from '../../core/kit/signals';
import { common } from '../../core/kit/texts';
import { useNow } from '../../core/kit/useNow';
import { VERDICT_SIGNALS } from '../departures/DeparturesTable';
import { formatUtcSlotLabel, hasPassed, labelOnBothClocks } from '../departures/departureTimes';
import { isAdvisable } from '../departures/rankedDepartures';
import { reasonText } from '../departures/reasonText';
import styles from '../routing.module.css';
import { departures, arriveBy as texts, verdicts } from '../texts';
import type { DepartureVerdict } from '../verdicts';
import { type ArriveBySlot, arriveBySlots, type DeparturePlanEntry } from './departurePlan';

/** The earliest arrival of the departures ahead, or this time tomorrow if there is none. Rounded up to a full hour. */
function earliestArrival(entries: readonly DeparturePlanEntry[], now: number): number {
  // Passed departures are dropped first, or the proposed time could be one that no remaining
  // departure can make.
  const ahead = entries.filter((entry) => !hasPassed(entry, now));
  // Only the arrival times are read from these slots, so the target passed in is merely the
  // current time. Slots without an arrival vanish through the empty array.
  const arrivals = arriveBySlots(ahead, now, now).slots.flatMap(({ arrivalTime }) => arrivalTime ?? []);
  // The minimum of an empty list would be Infinity, hence the fallback. An arrival at 14:20 gives
  // 15:00, while one at exactly 14:00 stays.
  return Math.ceil((arrivals.length > 0 ? Math.min(...arrivals) : now + 24 * HOUR_MS) / HOUR_MS) * HOUR_MS;
}

/**
 * Zero slack counts as early. The sign is dropped from the duration because the wording already
 * tells the direction.
 */
const slackText = (hours: number, t: TextLookup) =>
  t(hours >= 0 ? texts.early : texts.late, { hm: formatSailSegmentDuration(Math.abs(hours)) });

/** Shows which of the compared departures arrive by a chosen time, and recommends one. */
export function ArriveByPlanner({ entries }: { entries: readonly DeparturePlanEntry[] }) {
  const t = useText();
  const now = useNow(60_000);
  // The initialiser runs on the first render only, so neither the clock nor new entries move a
  // target once it is set.
  const [target, setTarget] = useState(() => new Date(earliestArrival(entries, now)));
  const plan = arriveBySlots(entries, target.getTime(), now);
  // The plan names its recommendation by timestamp, so the entry is looked up again for its
  // verdict and reason. If none matches, the notice still gives the time, with the signal of WAIT.
  const recommended = entries.find(
    ({ departureTime }) => departureTime.getTime() === plan.recommendedDeparture,
  );
  const reason = recommended && reasonText(recommended, t);
  const label = (time: number) => formatUtcSlotLabel(new Date(time));
  return (
    <Section title={t(texts.title)}>
      <div className={styles.stack}>
        <DateTimeField inUtc label={t(texts.targetLabel)} value={target} onChange={setTarget} />
        {plan.recommendedDeparture === null ? (
          <Notice signal="danger">{t(texts.noneFeasible)}</Notice>
        ) : (
          <Notice
            signal={VERDICT_SIGNALS[recommended?.verdict ?? 'WAIT']}
            title={`${t(texts.leaveBy)}${t(common.colon)} ${labelOnBothClocks(new Date(plan.recommendedDeparture))}`}
          >
            {recommended && reason && <div>{`${t(verdicts[recommended.verdict])} · ${reason}`}</div>}
            {plan.latestDeparture !== null && t(texts.idealAround, { time: label(plan.latestDeparture) })}
          </Notice>
        )}
        {plan.slots.map(({ entry, slackHours, feasible }) => (
          <div key={entry.departureTime.getTime()} className={styles.chips}>
            {feasible ? (
              <InTime verdict={entry.verdict} />
            ) : (
              <CircleX size={16} color="var(--danger)" aria-label={t(texts.notInTime)} />
            )}
            <span className={feasible ? undefined : kit.note}>{label(entry.departureTime.getTime())}</span>
            <Outcome entry={entry} slackHours={slackHours} now={now} />
          </div>
        ))}
      </div>
    </Section>
  );
}

/** How early or late the boat arrives, and what speaks against the departure. One that is not advised is never called early. */
function Outcome({ entry, slackHours, now }: Pick<ArriveBySlot, 'entry' | 'slackHours'> & { now: number }) {
  const t = useText();
  // Comes before the slack is looked at: a departure that has passed can no longer arrive early or
  // late.
  if (hasPassed(entry, now)) return <span className={kit.note}>{t(departures.passed)}</span>;
  // Needs a reason as well, since the reason is what replaces the words about being early.
  const isHeldBack = !isAdvisable(entry) && entry.reason !== undefined;
  const isEarly = !isHeldBack && slackHours !== null && slackHours >= 0;
  // Lateness is told even for a departure that is held back; only earliness is suppressed.
  const isLate = slackHours !== null && slackHours < 0;
  // Held back with 3 hours to spare, only the reason is told; held back and 2 hours late, both
  // are. Without an arrival time the reason stands alone, or the text for unknown if there is
  // none. A GO adds its remark, if it has one, after the slack.
  const told = [
    (isEarly || isLate) && slackText(slackHours, t),
    slackHours === null && !entry.reason && t(texts.unknown),
    (isHeldBack || slackHours === null || entry.verdict === 'GO') && reasonText(entry, t),
  ];
  // Whatever isn't plainly early takes the other style, including an unknown arrival.
  return <span className={isEarly ? styles.better : styles.worse}>{told.filter(Boolean).join(' · ')}</span>;
}

function InTime({ verdict }: { verdict: DepartureVerdict }) {
  const t = useText();
  // The icon and colour follow the verdict, so being in time doesn't make a doubtful departure
  // look good. The label carries both facts for screen readers.
  const signal = VERDICT_SIGNALS[verdict];
  const Icon = signalIcon[signal];
  return (
    <Icon size={16} color={`var(--${signal})`} aria-label={`${t(texts.inTime)}, ${t(verdicts[verdict])}`} />
  );
}
