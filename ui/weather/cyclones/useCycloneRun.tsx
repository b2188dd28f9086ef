import { useCallback, useContext, useEffect, useMemo } from 'react';
import { inBothLanguages } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { useNow } from '../../core/kit/useNow';
import type { AnswerState } from '../../core/net/answer';
import { ReportState, type StateReporter, useReportState } from '../../core/net/reportState';
import { useAnswer } from '../../core/net/useAnswer';
import { Cones, type CycloneRun, Cyclones, cyclonePath, Tracks, WarnedCoasts } from './cyclone';
import { isOldAdvisory, keepLists, useCycloneAdvisories } from './cycloneAdvisories';
import { cyclones as texts } from './cycloneTexts';

/** The newest complete run of the service. An incomplete one is used only until the first complete one has loaded. */
export function useCycloneRun(): CycloneRun | null {
  const cyclones = useAnswer('cyclones', cyclonePath('positions'), Cyclones);
  const cones = useAnswer('cyclones', cyclonePath('cones'), Cones);
  const forecastTracks = useAnswer('cyclones', cyclonePath('forecastTracks'), Tracks);
  const pastTracks = useAnswer('cyclones', cyclonePath('pastTracks'), Tracks);
  const coasts = useAnswer('cyclones', cyclonePath('coasts'), WarnedCoasts);
  useEffect(
    () => keepLists({ cyclones, cones, forecastTracks, pastTracks, coasts }),
    [cyclones, cones, forecastTracks, pastTracks, coasts],
  );
  useReportState(useStateOfRun());
  return useCycloneAdvisories((s) => s.run);
}

const INCOMPLETE = { phase: 'failed', reason: { text: texts.notAll }, isShort: true } as const;

/**
 * Reporter for the lists' states: once a run is on the chart, a failed list is reported as "not everything could be
 * renewed".
 */
export function useListReporter(): StateReporter {
  const hasRun = useCycloneAdvisories((s) => s.run !== null);
  const report = useContext(ReportState);
  return useCallback(
    (answer, state, retry) => {
      const hasListFailed = state?.phase === 'failed' && !state.isShort;
      report(answer, hasListFailed && hasRun ? INCOMPLETE : state, retry);
    },
    [hasRun, report],
  );
}

/** The state to report for the run. Its age is that of the oldest advisory, not of the download. */
function useStateOfRun(): AnswerState | null {
  const { run, isWhole, fetchedAt, isOld } = useCycloneAdvisories();
  const now = useNow(60_000);
  return useMemo(() => {
    if (!run) return null;
    if (run.cyclones.length + run.cones.length > 0) {
      const advisories = run.cyclones.flatMap(({ advisoryMs }) => advisoryMs ?? []);
      const oldest = advisories.length > 0 ? Math.min(...advisories) : null;
      return { phase: 'ready', fetchedAt: oldest, isOld: isOldAdvisory(oldest, now) };
    }
    if (!isWhole) return null; // the failed lists report themselves
    const time = inBothLanguages((language) => dayAndClockText(fetchedAt, language));
    return isOld
      ? { phase: 'failed', reason: { text: texts.noneThen, values: { time } }, isShort: true }
      : { phase: 'nothing', reason: { text: texts.none }, isViewEmpty: true };
  }, [run, isWhole, fetchedAt, isOld, now]);
}
