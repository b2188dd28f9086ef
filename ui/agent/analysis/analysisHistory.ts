/*
 * Keeps the latest analyses in a zustand store and writes them as one list under a single key. The
 * store starts as null and is filled once by loadAnalysisHistory, which adding awaits first.
 * Additions, deletions and undo all go through keep, which updates the store and then writes the
 * whole list. The order, newest first, matters: the cut to the maximum drops entries from the end.
 */
import * as v from 'valibot';
import { create } from 'zustand';
import { offerUndo } from '../../core/kit/undo';
import { kvGet, kvSet } from '../../core/store/keyValueStore';
import { reportProblem } from '../../core/store/problems';
import { tellsToLeave, verdictInWords } from '../../routing/words/verdictInWords';
import { analysis as texts } from '../agentTexts';
import { parseProposedRoutes } from '../plan/proposals';

const KEY = 'brivanta-analysis-history';
const ANALYSIS_HISTORY_MAX = 20;
const ANALYSIS_TEXT_MAX_CHARS = 10_000;

const Proposed = v.object({
  name: v.string(),
  waypoints: v.array(v.object({ name: v.string(), lat: v.number(), lng: v.number() })),
  unreadable: v.array(v.string()),
});

/**
 * Checks stored data and also gives the type. Stored entries that lack a newly required field
 * would fail the check and be dropped on loading.
 */
const AnalysisHistoryEntry = v.object({
  routeName: v.string(),
  waypointCount: v.number(),
  text: v.string(),
  proposedRoutes: v.array(Proposed),
  /** "analysis-1766582400000" */
  id: v.string(),
  /** ISO 8601. */
  timestamp: v.string(),
  routeId: v.string(),
  /** Names the waypoints and the planned departure. */
  madeFor: v.string(),
  departureMs: v.number(),
  /** When the oldest forecast in it came; null without any. */
  forecastAtMs: v.nullable(v.number()),
});
export type AnalysisHistoryEntry = v.InferOutput<typeof AnalysisHistoryEntry>;

/** The last ones, the newest first; null until they are read. */
export const useAnalysisHistory = create<{ entries: readonly AnalysisHistoryEntry[] | null }>()(() => ({
  entries: null,
}));

/** What can't be read is left out. */
export async function loadAnalysisHistory() {
  if (useAnalysisHistory.getState().entries) return;
  const stored = await kvGet<unknown>(KEY);
  const entries = (Array.isArray(stored) ? stored : []).flatMap((one) => {
    const read = v.safeParse(AnalysisHistoryEntry, one);
    return read.success ? [read.output] : [];
  });
  // Two loads can overlap while they wait for the storage. The first to finish wins, so a later
  // one can't overwrite an analysis added in between.
  useAnalysisHistory.setState((s) => ({ entries: s.entries ?? entries }));
}

async function keep(entries: readonly AnalysisHistoryEntry[]) {
  // Set before the write, so the list changes at once and stays in memory even if the write fails.
  useAnalysisHistory.setState({ entries });
  if (!(await kvSet(KEY, entries))) reportProblem({ id: KEY, text: texts.notKept });
}

const known = () => useAnalysisHistory.getState().entries ?? [];

type Written = Omit<AnalysisHistoryEntry, 'id' | 'timestamp' | 'proposedRoutes'>;

export async function addAnalysisHistory(written: Written, now = Date.now()) {
  // Without this, known() could still be empty, and keep would overwrite the stored history with
  // the new entry alone.
  await loadAnalysisHistory();
  // The text is cut, but the routes are parsed from the full one, since the prompt asks for them
  // at the very end.
  const entry = {
    ...written,
    text: written.text.slice(0, ANALYSIS_TEXT_MAX_CHARS),
    proposedRoutes: parseProposedRoutes(written.text).map((route) => ({
      ...route,
      waypoints: [...route.waypoints],
      unreadable: [...route.unreadable],
    })),
    id: `analysis-${now}`,
    timestamp: new Date(now).toISOString(),
  };
  await keep([entry, ...known()].slice(0, ANALYSIS_HISTORY_MAX));
}

function removeEntries(isRemoved: (entry: AnalysisHistoryEntry) => boolean) {
  const removed = known().filter(isRemoved);
  if (removed.length === 0) return;
  void keep(known().filter((entry) => !isRemoved(entry)));
  // Undo merges into the list as it is by then, so analyses added since the deletion stay. ISO
  // timestamps in UTC sort correctly as text.
  offerUndo({ text: texts.deleted, values: { count: removed.length } }, () =>
    keep([...known(), ...removed].sort((a, b) => (a.timestamp < b.timestamp ? 1 : -1))),
  );
}

export const deleteAnalysisHistory = (id: string) => removeEntries((entry) => entry.id === id);
export const clearAnalysisHistory = () => removeEntries(() => true);

/** A kept analysis recommends nothing: the sentences that do are left out. */
export const withoutAdvice = (text: string): string =>
  text
    .split('\n')
    .map((line) => {
      // Splits at white space after a sentence mark and keeps the mark. "2.5 m" stays whole, as no
      // space follows its point.
      const sentences = line.split(/(?<=[.!?])\s+/);
      return sentences.filter((one) => verdictInWords(one) === null && !tellsToLeave(one)).join(' ');
    })
    .join('\n');
