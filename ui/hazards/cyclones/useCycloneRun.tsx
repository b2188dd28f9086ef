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

interface Held {
  /** Null until there is any. */
  run: CycloneRun | null;
  /** Whether all lists of the service are in it. */
  isWhole: boolean;
  /** When the oldest of them came. */
  fetchedAt: number;
  /** Stale: no new run has come since. */
  isOld: boolean;
}

const useHeld = create<Held>()(() => ({ run: null, isWhole: false, fetchedAt: 0, isOld: false }));

const OLD_ADVISORY_MS = 15 * HOUR_MS;

export const isOldAdvisory = (advisoryMs: number | null, now: number) =>
  advisoryMs !== null && now - advisoryMs > OLD_ADVISORY_MS;

const listIn = <T,>(answer: Answer<{ list: readonly T[] }>) =>
  answer.phase === 'ready' ? answer.value.list : [];

/** What is told of all cyclones. A new run replaces the one before when all of it has come. */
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
    if (ready.length === 0 || (!isWhole && useHeld.getState().isWhole)) return;
    const run = {
      cyclones: listIn(positions),
      cones: listIn(cones),
      forecastTracks: listIn(forecastTracks),
      pastTracks: listIn(pastTracks),
      coasts: listIn(coasts),
    };
    const isOld = ready.some((answer) => answer.isOld);
    useHeld.setState({
      run,
      isWhole,
      fetchedAt: Math.min(...ready.map((answer) => answer.fetchedAt)),
      isOld,
    });
  }, [positions, cones, forecastTracks, pastTracks, coasts]);
  useReportState(useStateOfRun());
  return useHeld((s) => s.run);
}

const NOT_ALL = { phase: 'failed', reason: { text: texts.notAll }, isShort: true } as const;

/** While there are cyclones on the chart, a list that failed doesn't make the layer an unavailable one. */
export function useListReporter(): StateReporter {
  const hasRun = useHeld((s) => s.run !== null);
  const report = useContext(ReportState);
  return useCallback(
    (answer, state, retry) => {
      const isList = state?.phase === 'failed' && !state.isShort;
      report(answer, isList && hasRun ? NOT_ALL : state, retry);
    },
    [hasRun, report],
  );
}

/** What counts is when the warning centre wrote, not when it was fetched. */
function useStateOfRun(): AnswerState | null {
  const { run, isWhole, fetchedAt, isOld } = useHeld();
  const now = useNow(60_000);
  return useMemo(() => {
    if (!run) return null;
    if (run.cyclones.length + run.cones.length > 0) {
      const advisories = run.cyclones.flatMap(({ advisoryMs }) => advisoryMs ?? []);
      const oldest = advisories.length > 0 ? Math.min(...advisories) : null;
      return { phase: 'ready', fetchedAt: oldest, isOld: isOldAdvisory(oldest, now) };
    }
    if (!isWhole) return null; // what is missing tells so by itself
    const time = inBothLanguages((language) => dayAndClockText(fetchedAt, language));
    return isOld
      ? { phase: 'failed', reason: { text: texts.noneThen, values: { time } }, isShort: true }
      : { phase: 'nothing', reason: { text: texts.none }, isOfAll: true };
  }, [run, isWhole, fetchedAt, isOld, now]);
}
