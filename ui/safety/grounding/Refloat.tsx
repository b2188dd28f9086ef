/*
 * Loads the tide around a stop and shows from when until when the boat may float. `useTide`
 * requests the prediction and repeats failed requests; `Refloat` turns it into one curve per
 * station, has a plan made from them, and hands that to `Plan` for display. Two clocks run: a slow
 * one that loads anew, and one of a minute that moves the plan and the countdown along between
 * loads.
 */
import { TrendingDown, TrendingUp } from 'lucide-react';
import { useCallback, useEffect, useState } from 'react';
import { METRES_PER_NM } from '../../../common/sphere';
import type { TidePrediction } from '../../../common/tideService';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { asyncEffect } from '../../core/asyncEffect';
import { formatDurationMinutes } from '../../core/i18n/durations';
import { formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import { Failed, Waiting } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { fetchLocalTidePrediction, heightsOf, TIDE_STEP_MS } from '../../ocean/tides/tideService';
import { formatClockTime } from '../formats';
import styles from '../safety.module.css';
import { groundingPanel } from './groundingTexts';
import { refloatPlanBetween } from './refloatPlan';
import type { Stop } from './standstill';
import { useGroundingDetection } from './useGroundingDetection';

const MINUTE_MS = 60_000;

/**
 * Loads the tide from when the boat stopped until a day from now. A failed request is repeated every minute; meanwhile
 * `tide` is the last one loaded, or null.
 */
function useTide({ lat, lng, at: stoppedAtMs }: Stop) {
  // As a dependency of the effect, this clock makes a new request at each step, so the data keep
  // reaching a day ahead.
  const now = useNow(TIDE_STEP_MS);
  // 'loading' lasts until the first answer, null means that no request has succeeded yet.
  const [tide, setTide] = useState<TidePrediction | null | 'loading'>('loading');
  // The number itself isn't used: a change of it runs the effect again.
  const [attempt, setAttempt] = useState(0);
  const retry = useCallback(() => setAttempt((count) => count + 1), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt requests anew
  useEffect(() => {
    // Declared outside the async function so that the cleanup can reach it.
    let retryTimer: ReturnType<typeof setTimeout> | undefined;
    const abort = asyncEffect(async (signal) => {
      // The curve has to begin before the stop, or the height at that moment can't be read from
      // it. For a stop at 14:20 and a `now` of 15:00, the request covers 13:20 today to 16:00
      // tomorrow.
      const fromMs = stoppedAtMs - HOUR_MS;
      const prediction = await fetchLocalTidePrediction(lat, lng, fromMs, now + DAY_MS + HOUR_MS);
      // The cleanup has already run by then; a timer started after it would never be cleared.
      if (signal.aborted) return;
      // A failed reload keeps the older prediction on show. Only a failure of the first request
      // leads to null, and so to the error with its retry button.
      setTide((before) => prediction ?? (before === 'loading' ? null : before));
      if (!prediction) retryTimer = setTimeout(retry, MINUTE_MS);
    });
    // Also runs before each new attempt, so pressing retry cancels the timer that is waiting.
    return () => {
      abort();
      clearTimeout(retryTimer);
    };
  }, [lat, lng, stoppedAtMs, now, attempt]);
  return { tide, retry };
}

/** Shows when the tide will refloat the boat, and from which tide station the prediction comes. */
export function Refloat({ stop }: { stop: Stop }) {
  const t = useText();
  const now = useNow(MINUTE_MS);
  const marginM = useGroundingDetection((s) => s.settings.safetyMarginM);
  const { tide, retry } = useTide(stop);
  // Must come before the test for null: 'loading' is a truthy text and would pass as a prediction.
  if (tide === 'loading') return <Waiting>{t(groundingPanel.loadingPlan)}</Waiting>;
  if (!tide) return <Failed title={t(groundingPanel.tideFailed)} onRetry={retry} />;
  const { station, remark, other_stations = [] } = tide;
  // The main prediction's curve comes first, then those of the other stations, if there are any.
  const curves = [tide, ...other_stations].map(heightsOf);
  const plan = refloatPlanBetween(curves, stop.at, marginM, now);
  if (!plan)
    return (
      <Notice signal="warn" title={remark && t(remark)}>
        {t(groundingPanel.noTides)}
      </Notice>
    );
  // Two doubts are kept apart. `isCertain` is about whether the boat floats, and being out of
  // range is enough to remove it; `isApproximate` only changes the wording of the time. The
  // distance is turned from kilometres into nautical miles: 10 km are 10,000 m, shown as 5 NM.
  return (
    <>
      {remark && <Notice signal="warn">{t(remark)}</Notice>}
      <Plan
        plan={{ ...plan, isCertain: plan.isCertain && !tide.is_out_of_range }}
        isApproximate={station?.is_elsewhere ?? false}
        now={now}
      />
      <p className={styles.soft}>
        {t(groundingPanel.goal, { margin: formatNumber(marginM, 2) })}{' '}
        {station &&
          t(station.is_elsewhere ? groundingPanel.elsewhere : groundingPanel.station, {
            name: station.name,
            nm: Math.round((1000 * station.distance_km) / METRES_PER_NM),
          })}
      </p>
    </>
  );
}

interface PlanProps {
  /**
   * Without null, since `Refloat` returns earlier when there is no plan.
   */
  plan: NonNullable<ReturnType<typeof refloatPlanBetween>>;
  isApproximate: boolean;
  /**
   * The same moment the plan was made for, so the countdown agrees with it.
   */
  now: number;
}

/** The tide now and the height needed, and when the boat can float. */
function Plan({ plan, isApproximate, now }: PlanProps) {
  const t = useText();
  const language = useContentLanguage();
  const { currentHeightM, requiredHeightM, refloatAt, windowEndAt, nextHighTide, isRising, isCertain } = plan;
  const clock = (timeMs: number) => formatClockTime(timeMs, language);
  // Never below 0: the plan keeps a start that has passed while the window is still open. A start
  // an hour ago gives 0, one in 90 minutes gives 90.
  const minutes = (ms: number) => formatDurationMinutes(Math.max(0, Math.round(ms / MINUTE_MS)));
  const Trend = isRising ? TrendingUp : TrendingDown;
  const trend = t(isRising ? groundingPanel.rising : groundingPanel.falling);
  // The duration of the window counts from its start, not from now: from 3:00 to 5:00 it is 120
  // minutes, even at 4:00. Without a known end that sentence is left out.
  return (
    <>
      <Figures
        underWay
        figures={[
          {
            label: `${t(groundingPanel.currentTide)}, ${trend}`,
            value: formatNumber(currentHeightM, 2),
            unit: 'm',
            icon: <Trend size={20} color={isRising ? 'var(--good)' : 'var(--danger)'} aria-hidden />,
          },
          { label: t(groundingPanel.required), value: formatNumber(requiredHeightM, 2), unit: 'm' },
        ]}
      />
      {refloatAt === null ? (
        <Notice signal="danger" title={t(groundingPanel.noWindow)}>
          {t(groundingPanel.noWindowHint)}
        </Notice>
      ) : (
        <Notice
          signal={isCertain ? 'good' : 'warn'}
          title={t(isCertain ? groundingPanel.refloatWindow : groundingPanel.refloatUnsure)}
        >
          {t(isApproximate ? groundingPanel.refloatAbout : groundingPanel.refloatAt, {
            time: clock(refloatAt),
            in: minutes(refloatAt - now),
          })}{' '}
          {windowEndAt !== null &&
            t(groundingPanel.windowEnds, {
              time: clock(windowEndAt),
              duration: minutes(windowEndAt - refloatAt),
            })}
          {!isCertain && <div>{t(groundingPanel.unsureWhy)}</div>}
        </Notice>
      )}
      {nextHighTide && (
        <div>
          {t(groundingPanel.nextHighTide, {
            time: clock(nextHighTide.timeMs),
            height: formatNumber(nextHighTide.heightM, 2),
          })}
        </div>
      )}
    </>
  );
}
