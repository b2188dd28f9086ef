import { Button, Progress } from '@mantine/core';
import { Star } from 'lucide-react';
import { useEffect, useMemo, useState } from 'react';
import { asyncEffect } from '../../core/asyncEffect';
import { formatLatLng2, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { UNKNOWN } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { Card } from '../../core/kit/lists';
import { Waiting } from '../../core/kit/phases';
import { Chip } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { showTime } from '../../core/session/useShown';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { VERDICT_SIGNALS } from '../../routing/departures/DeparturesTable';
import { hasPassed } from '../../routing/departures/departureTimes';
import { NoneGo } from '../../routing/departures/NoneGo';
import { adviceOn } from '../../routing/departures/rankedDepartures';
import { reasonText } from '../../routing/departures/reasonText';
import type { PassageInput, PassageMoment } from '../../routing/passage/simulatePassage';
import { usePassageJudging } from '../../routing/passage/useJudgedPassage';
import { useForecastOnTheWay } from '../../routing/passage/usePassage';
import { departures, verdicts } from '../../routing/texts';
import { figuresOf } from '../../weather/reachedLimits';
import { compareDepartureTimes, type DepartureTime, firstDepartureToCompare } from './compareDepartureTimes';
import { timeline } from './texts';
import styles from './timeline.module.css';

const MINUTE_MS = 60_000;

/**
 * Compares the passage for several departures. `times` is null until the first result, which then stays while a new one is
 * calculated.
 */
function useDepartureTimes(planned: PassageInput): {
  times: readonly DepartureTime[] | null;
  plannedMs: number;
} {
  const judging = usePassageJudging();
  const plannedMs = planned.departureMs;
  const [previousFirstMs, setPreviousFirstMs] = useState(plannedMs);
  const firstMs = firstDepartureToCompare(previousFirstMs, plannedMs, judging.nowMs);
  if (firstMs !== previousFirstMs) setPreviousFirstMs(firstMs);
  const [times, setTimes] = useState<readonly DepartureTime[] | null>(null);
  const passageInput = useMemo(() => ({ ...planned, departureMs: firstMs }), [planned, firstMs]);
  useEffect(
    () => asyncEffect(async (signal) => setTimes(await compareDepartureTimes(passageInput, judging, signal))),
    [passageInput, judging],
  );
  return { times, plannedMs };
}

/**
 * Departures six hours apart, each with its verdict and worst hours. Under way they start at the boat's position, as if she
 * waited there.
 */
export function DepartureTimes({ passageInput }: { passageInput: PassageInput }) {
  const t = useText();
  const now = useNow(MINUTE_MS);
  const { times, plannedMs } = useDepartureTimes(passageInput);
  const inOrder = [...(times ?? [])].sort((a, b) => a.passage.departureMs - b.passage.departureMs);
  useForecastOnTheWay(inOrder.at(-1)?.passage ?? null); // the last departure needs the longest forecast
  if (!times) return <Waiting>{t(timeline.comparing)}</Waiting>;
  const isChecking = times.some(({ verdict }) => verdict === 'CHECKING');
  const { best, mildest } = isChecking ? {} : adviceOn(times, now);
  return (
    <>
      {!best && !isChecking && (
        <NoneGo
          windows={times}
          mildest={mildest}
          onAgain={
            passageInput.isUnderWay
              ? undefined
              : (departureMs) => useUserRoutes.getState().planPassage({ departureMs })
          }
        />
      )}
      {inOrder.map((time) => (
        <Departure
          key={time.passage.departureMs}
          time={time}
          isBest={time === best}
          isPlanned={time.passage.departureMs === plannedMs}
          isUnderWay={passageInput.isUnderWay ?? false}
          isPast={hasPassed(time, now)}
        />
      ))}
      {times.some(({ weatherScore }) => weatherScore !== null) && (
        <small className={kit.soft}>{t(timeline.windowHint)}</small>
      )}
    </>
  );
}

interface DepartureProps {
  time: DepartureTime;
  isBest: boolean;
  isPlanned: boolean;
  isUnderWay: boolean;
  isPast: boolean;
}

function Departure({ time, isBest, isPlanned, isUnderWay, isPast }: DepartureProps) {
  const t = useText();
  const language = useContentLanguage();
  const { passage, worst, verdict, weatherScore } = time;
  const { departureMs, arrivalMs } = passage;
  const name = dayAndClockText(departureMs, language);
  const reason = reasonText(time, t);
  const planDeparture = () => {
    useUserRoutes.getState().planPassage({ departureMs });
    showTime(departureMs);
  };
  return (
    <Card name={name} chosen={isPlanned}>
      <div className={styles.departureHead}>
        <b>{name}</b>
        {isBest && <Star size={14} aria-label={t(departures.isBest)} color="var(--chosen)" />}
        {isPast ? (
          <Chip>{t(departures.passed)}</Chip>
        ) : (
          <Chip signal={VERDICT_SIGNALS[verdict]}>{t(verdicts[verdict])}</Chip>
        )}
        <span className={styles.spacer} />
        {isPlanned ? (
          <span className={kit.soft}>{t(isUnderWay ? timeline.fromHere : departures.planned)}</span>
        ) : (
          !isPast &&
          !isUnderWay &&
          verdict !== 'WAIT' && (
            <Button size="xs" onClick={planDeparture}>
              {t(departures.leaveThen)}
            </Button>
          )
        )}
      </div>
      {reason && <div>{reason}</div>}
      {worst.map((moment) => (
        <WorstHour key={moment.timeMs} moment={moment} />
      ))}
      <div className={styles.departureEnd}>
        <span>{t(timeline.arrives, { time: dayAndClockText(arrivalMs, language) })}</span>
        {weatherScore !== null && <Score score={weatherScore} verdict={verdict} />}
      </div>
    </Card>
  );
}

function WorstHour({ moment: { weather, timeMs, lat, lng } }: { moment: PassageMoment }) {
  const t = useText();
  const language = useContentLanguage();
  const { gustKn } = figuresOf(weather);
  const wind = weather.wind ? `${Math.round(weather.wind.value.speed)} kts` : UNKNOWN;
  const gusts = gustKn ? `${t(departures.ofGusts, { knots: Math.round(gustKn) })} · ` : '';
  const sea = weather.sea ? `${formatNumber(weather.sea.value.height, 1)} m` : UNKNOWN;
  return (
    <div className={kit.soft}>
      {t(timeline.worst)} <b>{`${wind} · ${gusts}${sea}`}</b>{' '}
      {`${dayAndClockText(timeMs, language)} · ${formatLatLng2(lat, lng)}`}
    </div>
  );
}

/** The weather score as a bar. Its colour is never better than the verdict's. */
function Score({ score, verdict }: { score: number; verdict: DepartureTime['verdict'] }) {
  const t = useText();
  const isRed = verdict === 'WAIT' || score <= 40;
  const isGreen = verdict === 'GO' && score > 70;
  return (
    <span className={styles.score}>
      <Progress
        value={score}
        color={isRed ? 'red' : isGreen ? 'green' : 'orange'}
        size={6}
        aria-label={t(timeline.score)}
      />
      <b>{score}</b>
    </span>
  );
}
