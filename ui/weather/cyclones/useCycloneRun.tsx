import { useCallback, useContext, useEffect, useMemo } from 'react';
import { create } from 'zustand';
import { HOUR_MS } from '../../../common/utcTime';
import { inBothLanguages } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { useNow } from '../../core/kit/useNow';
import type { Answer, AnswerState } from '../../core/net/answer';
import { ReportState, type StateReporter, useReportState } from '../../core/net/reportState';
import { useAnswer } from '../../core/net/useAnswer';
import { areOfOneRun, Cones, type CycloneRun, Cyclones, cyclonePath, Tracks, WarnedCoasts } from './cyclone';
import { cyclones as texts } from './cycloneTexts';

interface RunStore {
  /** The service's lists of cyclones, forecast cones, tracks and warned coasts. Null until one of them has loaded. */
  run: CycloneRun | null;
  /** Whether the run has all lists of the service, from the same update of its data. */
  isWhole: boolean;
  /** Time at which the oldest of its lists was fetched. */
  fetchedAt: number;
  /** Whether one of its lists is stale. */
  isOld: boolean;
}

const useRunStore = create<RunStore>()(() => ({ run: null, isWhole: false, fetchedAt: 0, isOld: false }));

const MAX_ADVISORY_AGE_MS = 15 * HOUR_MS;

export const isOldAdvisory = (advisoryMs: number | null, now: number) =>
  advisoryMs !== null && now - advisoryMs > MAX_ADVISORY_AGE_MS;

const listIn = <T,>(answer: Answer<{ list: readonly T[] }>) =>
  answer.phase === 'ready' ? answer.value.list : [];

/** The newest complete run of the service. An incomplete one is used only until the first complete one has loaded. */
export function useCycloneRun(): CycloneRun | null {
  const positions = useAnswer('cyclones', cyclonePath('positions'), Cyclones);
  const cones = useAnswer('cyclones', cyclonePath('cones'), Cones);
  const forecastTracks = useAnswer('cyclones', cyclonePath('forecastTracks'), Tracks);
  const pastTracks = useAnswer('cyclones', cyclonePath('pastTracks'), Tracks);
  const coasts = useAnswer('cyclones', cyclonePath('coasts'), WarnedCoasts);
  useEffect(() => {
    const answers = [positions, cones, forecastTracks, pastTracks, coasts];
    if (answers.some(({ phase }) => phase === 'loading')) return;
    const ready = answers.flatMap((answer) => (answer.phase === 'ready' ? answer : []));
    const isWhole = ready.length === answers.length && areOfOneRun(ready);
    if (ready.length === 0 || (!isWhole && useRunStore.getState().isWhole)) return;
    const run = {
      cyclones: listIn(positions),
      cones: listIn(cones),
      forecastTracks: listIn(forecastTracks),
      pastTracks: listIn(pastTracks),
      coasts: listIn(coasts),
    };
    const isOld = ready.some((answer) => answer.isOld);
    useRunStore.setState({
      run,
      isWhole,
      fetchedAt: Math.min(...ready.map((answer) => answer.fetchedAt)),
      isOld,
    });
  }, [positions, cones, forecastTracks, pastTracks, coasts]);
  useReportState(useStateOfRun());
  return useRunStore((s) => s.run);
}

const INCOMPLETE = { phase: 'failed', reason: { text: texts.notAll }, isShort: true } as const;

/**
 * Reporter for the lists' states: once a run is on the chart, a failed list is reported as "not everything could be
 * renewed".
 */
export function useListReporter(): StateReporter {
  const hasRun = useRunStore((s) => s.run !== null);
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
  const { run, isWhole, fetchedAt, isOld } = useRunStore();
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
