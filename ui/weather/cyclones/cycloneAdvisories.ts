import { create } from 'zustand';
import { HOUR_MS } from '../../../common/utcTime';
import type { Answer } from '../../core/net/answer';
import { ask } from '../../core/net/ask';
import { cycloneBasinsOn } from '../../geo/climate/stormSeasons';
import { crossingsOf, cyclonesAfterForecast, cyclonesWithoutCone, type PlaceOnWay } from './conesOnRoute';
import { areOfOneRun, Cones, type CycloneRun, Cyclones, cyclonePath, Tracks, WarnedCoasts } from './cyclone';
import { nearPassOn } from './nearPass';

export interface CycloneAdvisories {
  /** The service's lists of cyclones, forecast cones, tracks and warned coasts. Null until one of them has loaded. */
  run: CycloneRun | null;
  /** Whether the run has all lists of the service, from the same update of its data. */
  isWhole: boolean;
  /** Time at which the oldest of its lists was fetched. */
  fetchedAt: number;
  /** Whether one of its lists is stale. */
  isOld: boolean;
  /** Whether the last request for a list failed. */
  hasFailed: boolean;
}

/** The advisories on the tropical cyclones of all oceans, for the layer and for whoever judges a passage. */
export const useCycloneAdvisories = create<CycloneAdvisories>()(() => ({
  run: null,
  isWhole: false,
  fetchedAt: 0,
  isOld: false,
  hasFailed: false,
}));

type Lists = { [list in keyof CycloneRun]: Answer<{ list: CycloneRun[list] }> };

/** Joins the service's lists into a run. An incomplete one is kept only until the first complete one has loaded. */
export function keepLists(lists: Lists): void {
  const answers = Object.values(lists);
  if (answers.some(({ phase }) => phase === 'loading')) return;
  const ready = answers.flatMap((answer) => (answer.phase === 'ready' ? answer : []));
  const isWhole = ready.length === answers.length && areOfOneRun(ready);
  useCycloneAdvisories.setState({ hasFailed: !isWhole });
  if (ready.length === 0 || (!isWhole && useCycloneAdvisories.getState().isWhole)) return;
  const listIn = <T>(answer: Answer<{ list: readonly T[] }>) =>
    answer.phase === 'ready' ? answer.value.list : [];
  const { cyclones, cones, forecastTracks, pastTracks, coasts } = lists;
  useCycloneAdvisories.setState({
    run: {
      cyclones: listIn(cyclones),
      cones: listIn(cones),
      forecastTracks: listIn(forecastTracks),
      pastTracks: listIn(pastTracks),
      coasts: listIn(coasts),
    },
    isWhole,
    fetchedAt: Math.min(...ready.map((answer) => answer.fetchedAt)),
    isOld: ready.some((answer) => answer.isOld),
  });
}

/** Time after which the advisories on board are requested again, and the pause after a failure. */
const FRESH_MS = 30 * 60_000;
const RETRY_MS = 2 * 60_000;
let lastRequest = { atMs: Number.NEGATIVE_INFINITY, answered: Promise.resolve() };

async function requestLists(): Promise<void> {
  const options = { waitForNew: true };
  const [cyclones, cones, forecastTracks, pastTracks, coasts] = await Promise.all([
    ask('cyclones', cyclonePath('positions'), Cyclones, options),
    ask('cyclones', cyclonePath('cones'), Cones, options),
    ask('cyclones', cyclonePath('forecastTracks'), Tracks, options),
    ask('cyclones', cyclonePath('pastTracks'), Tracks, options),
    ask('cyclones', cyclonePath('coasts'), WarnedCoasts, options),
  ]);
  keepLists({ cyclones, cones, forecastTracks, pastTracks, coasts });
}

/** Requests the advisories without the layer, if those on board aren't fresh. */
export function fetchCycloneAdvisories(): Promise<void> {
  const { isWhole, isOld, fetchedAt, hasFailed } = useCycloneAdvisories.getState();
  const atMs = Date.now();
  const isFresh = isWhole && !isOld && !hasFailed && Math.abs(atMs - fetchedAt) < FRESH_MS;
  if (!isFresh && Math.abs(atMs - lastRequest.atMs) >= RETRY_MS)
    lastRequest = { atMs, answered: requestLists() };
  return lastRequest.answered;
}

const MAX_ADVISORY_AGE_MS = 15 * HOUR_MS;

export const isOldAdvisory = (advisoryMs: number | null, now: number) =>
  advisoryMs !== null && now - advisoryMs > MAX_ADVISORY_AGE_MS;

/** What the advisories say of a way: a cyclone that it may meet, or why that isn't known. */
export interface CycloneRisk {
  reason: 'cyclone' | 'cycloneLater' | 'noAdvisories' | 'cyclonesUnchecked';
  /** Name of the cyclone; empty if it has none. */
  name?: string;
  /** When the boat is nearest to it, or enters its cone, or without advisories the waters in which it is the season. */
  atMs?: number;
  /** Distance from its forecast centre at that time. Only for a boat that comes so near that she should wait. */
  nm?: number;
}

/** Whether the way meets the cyclone itself, not just its forecast cone: then the boat should wait. */
export const isTooNear = (cyclone: CycloneRisk | null | undefined): boolean => cyclone?.nm !== undefined;

/** Where a way enters a basin of tropical cyclones in its season, so that it needs advisories. */
const seasonEntryOf = (way: readonly Required<PlaceOnWay>[]) =>
  way.find((place) => cycloneBasinsOn([place]).length > 0);

export const isInCycloneSeason = (way: readonly Required<PlaceOnWay>[]) => seasonEntryOf(way) !== undefined;

/** Compares a way with the advisories. Null if no cyclone threatens it. */
export function cycloneRiskOn(
  way: readonly Required<PlaceOnWay>[],
  { run, isWhole, fetchedAt, hasFailed }: CycloneAdvisories,
  nowMs: number,
): CycloneRisk | null {
  if (run) {
    const nearPass = nearPassOn(way, run.cyclones, nowMs);
    if (nearPass) return { reason: 'cyclone', ...nearPass };
    const [crossing] = crossingsOf(run, way);
    if (crossing)
      return { reason: 'cyclone', name: crossing.cyclone?.name ?? '', atMs: crossing.entry.time ?? nowMs };
    const [unsure] = [...cyclonesWithoutCone(run, way), ...cyclonesAfterForecast(run, way)];
    if (unsure) return { reason: 'cycloneLater', name: unsure.name };
  }
  const entry = seasonEntryOf(way);
  if (!entry) return null;
  if (!run || !isWhole) return { reason: hasFailed ? 'noAdvisories' : 'cyclonesUnchecked', atMs: entry.time };
  const newestMs = Math.max(...run.cyclones.flatMap(({ advisoryMs }) => advisoryMs ?? []));
  const isOld = [fetchedAt, newestMs].some(
    (timeMs) => Number.isFinite(timeMs) && isOldAdvisory(timeMs, nowMs),
  );
  return isOld ? { reason: 'noAdvisories', atMs: entry.time } : null;
}
