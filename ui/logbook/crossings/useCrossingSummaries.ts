import * as v from 'valibot';
import { create } from 'zustand';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedList } from '../../core/store/storedValue';

const nullableNumber = v.nullable(v.number());

const CrossingSummary = v.object({
  id: v.string(),
  /** Session id of its log entries; null if unknown. */
  sessionId: v.nullable(v.string()),
  stats: v.object({
    totalDistanceNm: v.number(),
    durationHours: v.number(),
    avgSpeedKts: v.number(),
    maxSpeedKts: v.number(),
    avgWindSpeed: nullableNumber,
    maxWindSpeed: nullableNumber,
    predominantWindDir: nullableNumber,
    pressureRange: v.nullable(v.object({ min: v.number(), max: v.number() })),
    entryCount: v.number(),
    startTime: v.string(),
    endTime: v.string(),
  }),
  polarComparison: v.nullable(v.object({ avgEfficiency: v.number(), samplesUsed: v.number() })),
  /** Markdown. */
  narrative: v.string(),
  createdAt: v.string(),
});
export type CrossingSummary = v.InferOutput<typeof CrossingSummary>;

const KEY = 'brivanta-crossing-summaries';
const stored = storedList(KEY, CrossingSummary);

interface CrossingSummaries {
  /** Newest first. */
  summaries: readonly CrossingSummary[];
  /** Adds a summary, or replaces the one with the same id. */
  addSummary(summary: CrossingSummary): void;
  /** Sets a crossing's report, unless the crossing was deleted. */
  describe(id: string, narrative: string): void;
  deleteSummary(id: string): void;
  /** Undoes a deletion. */
  restoreSummary(summary: CrossingSummary): void;
}

/** The summaries of past crossings. */
export const useCrossingSummaries = create<CrossingSummaries>()((set) => {
  /** Changes the stored list, which another window may have changed as well. */
  function change(edit: (summaries: CrossingSummary[]) => CrossingSummary[]) {
    const summaries = edit(stored.read());
    set({ summaries });
    stored.write(summaries);
  }
  return {
    summaries: stored.read(),
    addSummary: (summary) =>
      change((summaries) => [summary, ...summaries.filter(({ id }) => id !== summary.id)]),
    describe: (id, narrative) =>
      change((summaries) =>
        summaries.map((summary) => (summary.id === id ? { ...summary, narrative } : summary)),
      ),
    deleteSummary: (id) => change((summaries) => summaries.filter((summary) => summary.id !== id)),
    restoreSummary: (summary) =>
      change((summaries) => {
        const olderIndex = summaries.findIndex(({ createdAt }) => createdAt < summary.createdAt);
        return summaries.toSpliced(olderIndex < 0 ? summaries.length : olderIndex, 0, summary);
      }),
  };
});

/** Follows changes made in other windows. Returns the unsubscribe function. */
export const followCrossings = () =>
  followOtherWindows(KEY, () => useCrossingSummaries.setState({ summaries: stored.read() }));
