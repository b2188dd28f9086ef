import * as v from 'valibot';
import { create } from 'zustand';
import { isLand } from '../../../common/land/landTest';
import type { Box, LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import type { Message } from '../../core/i18n/texts';
import type { AnswerState } from '../../core/net/answer';
import { apiCallsToday, apiDailyLimit } from '../../core/net/apiCount';
import { ask } from '../../core/net/ask';
import { kvGet, kvUpdate } from '../../core/store/keyValueStore';
import { fetchClimateJson } from '../climateFiles';
import {
  expectedIssue,
  SeasonalAnswer,
  type SeasonalForecast,
  type SeasonalVariable,
  seasonalFile,
  seasonalPath,
} from './seasonal';
import { FINEST_STEP_DEG, MAX_PER_REQUEST, nodeKey, nodesIn, WIDEST_STEP_DEG } from './seasonalNodes';
import { seasonal as texts } from './seasonalTexts';

interface SeasonalStore {
  variable: SeasonalVariable;
  /** The month chosen in the panel, numbered from January of year 0. */
  month: number | null;
  forecast: SeasonalForecast | null;
  /** Whether the forecast comes from a published file. */
  isPublished: boolean;
  /** Number of places in view that the finest grid still lacks. */
  missingPlaces: number;
  state: AnswerState;
}

/** What the seasonal layer and its panel show. `loadSeasonal` fills it. */
export const useSeasonal = create<SeasonalStore>()(() => ({
  variable: 'wind',
  month: null,
  forecast: null,
  isPublished: false,
  missingPlaces: 0,
  state: { phase: 'loading' },
}));

const Manifest = v.object({ latest: v.string(), issues: v.array(v.string()) });

/** Fetches the newest published forecast of the variable; null if there is none. A new issue is published each month. */
async function fetchSeasonalForecast(variable: SeasonalVariable): Promise<SeasonalForecast | null> {
  const manifest = await fetchClimateJson('seasonal/manifest.json', Manifest);
  for (const issue of new Set(manifest ? [manifest.latest, ...manifest.issues] : [])) {
    // A file of the wind forecast may be named after its issue alone.
    const names = [`${issue}-${variable}`, ...(variable === 'wind' ? [issue] : [])];
    for (const name of names) {
      const file = await fetchClimateJson(`seasonal/${name}.json`, seasonalFile(variable));
      if (file) return file;
    }
  }
  return null;
}

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;

/** Published forecasts, read anew every hour. */
const published = new Map<SeasonalVariable, { readAt: number; forecast: Promise<SeasonalForecast | null> }>();

function publishedForecast(variable: SeasonalVariable): Promise<SeasonalForecast | null> {
  const cached = published.get(variable);
  if (cached && Date.now() - cached.readAt < HOUR_MS) return cached.forecast;
  const forecast = fetchSeasonalForecast(variable);
  published.set(variable, { readAt: Date.now(), forecast });
  void forecast.then((file) => {
    if (!file) published.delete(variable); // the host may download one at any time
  });
  return forecast;
}

/** The weather service's values for one issue: by the key of the place, then by variable. */
const Nodes = v.object({
  months: v.array(v.number()),
  fetchedAt: v.number(),
  places: v.record(v.string(), v.record(v.string(), v.array(v.nullable(v.number())))),
});
type Nodes = v.InferOutput<typeof Nodes>;
const KEY = 'seasonal-nodes';
/** Cache in memory, with a copy in the browser's database. It is replaced by the next issue. */
let cachedNodes: Nodes | null = null;

async function storedNodes(): Promise<Nodes | null> {
  const stored = v.safeParse(Nodes, await kvGet(KEY));
  return stored.success ? stored.output : null;
}

const issueOf = ({ months }: Pick<Nodes, 'months'>) => months[0] ?? 0;

/**
 * Whether the cached places are recent enough: of the newest issue, or fetched less than a day ago, so that a late issue is
 * requested once a day. `Math.abs` covers a clock that was put back.
 */
const isCurrent = (nodes: Nodes, nowMs: number) =>
  issueOf(nodes) >= expectedIssue(nowMs) || Math.abs(nowMs - nodes.fetchedAt) < DAY_MS;

/** A forecast from all cached places of the Earth, so that its contours don't change when the chart moves. */
function forecastFrom(nodes: Nodes, variable: SeasonalVariable): SeasonalForecast {
  const places = Object.entries(nodes.places).map(([key, values]) => {
    const [lat = 0, lng = 0] = key.split(',').map(Number);
    return { lat, lng, anomalies: values[variable] ?? [] };
  });
  return {
    variable,
    issue: issueOf(nodes),
    months: nodes.months,
    stepDeg: FINEST_STEP_DEG,
    widestDeg: WIDEST_STEP_DEG,
    places,
  };
}

/** The cache with a new response added. Places of an earlier issue are dropped. */
function withAnswer(places: readonly LatLng[], { months, points }: SeasonalAnswer, fetchedAt: number): Nodes {
  const isSameIssue = cachedNodes !== null && issueOf(cachedNodes) === months[0];
  const newPlaces = Object.fromEntries(places.map((place, i) => [nodeKey(place), points[i] ?? {}]));
  return { months, fetchedAt, places: { ...(isSameIssue && cachedNodes?.places), ...newPlaces } };
}

/** The cache as it is stored: merged with the places of the same issue that another window has stored. */
function withStored(nodes: Nodes, stored: unknown): Nodes {
  const isSameIssue = v.is(Nodes, stored) && issueOf(stored) === issueOf(nodes);
  return isSameIssue ? { ...nodes, places: { ...stored.places, ...nodes.places } } : nodes;
}

/**
 * Quotas, counted in places. The request for one place counts as five calls. The service allows 5000 calls an hour, and the
 * weather forecast draws on them too. Finer grids can wait, so they get a smaller share than the first, coarse contours of a
 * sea.
 */
const FINER_QUOTA = { atOnce: 50, anHour: 400, shareOfDay: 0.5 };
const FIRST_QUOTA = { atOnce: MAX_PER_REQUEST, anHour: 700, shareOfDay: 0.7 };
/** The requests that this window has sent in the last hour. */
let recentRequests: { atMs: number; places: number }[] = [];

/** Number of places that a quota allows to request now. */
function allowance({ atOnce, anHour, shareOfDay }: typeof FINER_QUOTA): number {
  const now = performance.now();
  recentRequests = recentRequests.filter(({ atMs }) => now - atMs < HOUR_MS);
  if (apiCallsToday() > shareOfDay * apiDailyLimit()) return 0;
  const remaining = anHour - recentRequests.reduce((sum, { places }) => sum + places, 0);
  return Math.max(0, Math.min(atOnce, remaining));
}

/** Number of places that may be requested now to make the contours finer. There is one such request a minute at most. */
function finerAllowance(): number {
  const latestMs = recentRequests.at(-1)?.atMs ?? Number.NEGATIVE_INFINITY;
  return performance.now() - latestMs < MINUTE_MS ? 0 : allowance(FINER_QUOTA);
}

/** The places to request next, and how many the finest grid still lacks. `grids` go from coarse to fine. */
function nextRequest(grids: readonly (readonly LatLng[])[], nowMs: number) {
  const cached = cachedNodes && isCurrent(cachedNodes, nowMs) ? cachedNodes.places : {};
  const missingIn = (grid: readonly LatLng[]) => grid.filter((node) => !(nodeKey(node) in cached));
  const [coarse = [], ...finer] = grids.map(missingIn);
  const next = finer.find((grid) => grid.length > 0) ?? [];
  const missingPlaces = [coarse, ...finer].at(-1)?.length ?? 0;
  if (coarse.length === 0) return { places: next.slice(0, finerAllowance()), missingPlaces };
  // The first request for a sea is filled up with places of the next grid.
  const isFirst = coarse.length === grids[0]?.length;
  const urgent = new Map([...coarse, ...(isFirst ? next : [])].map((node) => [nodeKey(node), node]));
  return { places: [...urgent.values()].slice(0, allowance(FIRST_QUOTA)), missingPlaces };
}

const startOfMonth = (month: number) => Date.UTC(Math.floor(month / 12), month % 12, 1);

/**
 * Loads the forecast for a view into the store. A published file of the newest issue is enough; without one, places that aren't
 * cached yet are requested from the weather service. Returns whether the forecast is complete; if not, call the function again.
 */
export async function loadSeasonal(
  view: Box & { zoom: number },
  variable: SeasonalVariable,
  signal: AbortSignal,
): Promise<boolean> {
  const nowMs = Date.now();
  const show = (forecast: SeasonalForecast, isPublished: boolean, fetchedAt: number) => {
    if (signal.aborted) return;
    const isOld = forecast.issue < expectedIssue(nowMs);
    useSeasonal.setState({ forecast, isPublished, state: { phase: 'ready', fetchedAt, isOld } });
  };
  const file = await publishedForecast(variable);
  if (file && file.issue >= expectedIssue(nowMs)) {
    show(file, true, startOfMonth(file.issue));
    return true;
  }
  /** An older file is shown until the service has sent a newer issue. */
  const showFile = () => {
    if (!file || (cachedNodes && file.issue < issueOf(cachedNodes))) return false;
    show(file, true, startOfMonth(file.issue));
    return true;
  };

  cachedNodes ??= await storedNodes();
  const grids = nodesIn(view, isLand);
  const { places, missingPlaces } = nextRequest(grids, nowMs);
  if (places.length > 0) recentRequests.push({ atMs: performance.now(), places: places.length });
  const nodesInView = grids.flat();
  const coversView = () =>
    nodesInView.length === 0 ||
    nodesInView.some((node) => cachedNodes && nodeKey(node) in cachedNodes.places);
  const fail = (state: Partial<AnswerState>, reason: Message) =>
    signal.aborted || useSeasonal.setState({ forecast: null, state: { ...state, phase: 'failed', reason } });
  if (!showFile()) {
    if (cachedNodes && coversView()) show(forecastFrom(cachedNodes, variable), false, cachedNodes.fetchedAt);
    else if (places.length === 0) fail({}, { text: missingPlaces > 0 ? texts.spared : texts.noSea });
  }
  if (!signal.aborted) useSeasonal.setState({ missingPlaces });
  if (places.length === 0 || signal.aborted) return missingPlaces === 0;

  if (!cachedNodes && !file) useSeasonal.setState({ state: { phase: 'loading' } });
  const answer = await ask('openMeteoSeasonal', seasonalPath(places), SeasonalAnswer, {
    signal,
    isLowPriority: true,
  });
  // Points are matched by their order, so a response that lacks one is useless.
  const isUsable = answer.phase === 'ready' && answer.value.points.length === places.length;
  const answeredNodes = isUsable ? withAnswer(places, answer.value, answer.fetchedAt) : null;
  // Without a network the response can be a stored one of an earlier issue, which doesn't replace a newer cache.
  if (answeredNodes && (!cachedNodes || issueOf(answeredNodes) >= issueOf(cachedNodes))) {
    cachedNodes = answeredNodes;
    void kvUpdate(KEY, (stored) => withStored(answeredNodes, stored));
  }
  const isFresh = isUsable && !answer.isOld;
  const isComplete = isFresh && missingPlaces === places.length;
  if (isFresh && !signal.aborted) useSeasonal.setState({ missingPlaces: missingPlaces - places.length });
  if (showFile()) return isComplete;

  const shownNodes = coversView() ? cachedNodes : answeredNodes;
  if (shownNodes) show(forecastFrom(shownNodes, variable), false, shownNodes.fetchedAt);
  else fail(answer, ('reason' in answer && answer.reason) || { text: texts.missingTitle });
  return isComplete;
}
