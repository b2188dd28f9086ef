import * as v from 'valibot';
import { create } from 'zustand';
import { isLand } from '../../../common/land/landTest';
import type { Box, LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import type { Told } from '../../core/i18n/texts';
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
import { FINEST_STEP_DEG, MOST_AT_ONCE, nodeKey, nodesIn, WIDEST_STEP_DEG } from './seasonalNodes';
import { seasonal as texts } from './seasonalTexts';

interface SeasonalStore {
  variable: SeasonalVariable;
  /** The month that the sailor chose. */
  month: number | null;
  forecast: SeasonalForecast | null;
  /** It comes from a file that was published for this installation. */
  isPublished: boolean;
  /** Places in view that are still to be asked for, so that the contours become finer. */
  toCome: number;
  state: AnswerState;
}

export const useSeasonal = create<SeasonalStore>()(() => ({
  variable: 'wind',
  month: null,
  forecast: null,
  isPublished: false,
  toCome: 0,
  state: { phase: 'loading' },
}));

const Manifest = v.object({ latest: v.string(), issues: v.array(v.string()) });

/** The newest published issue that has the variable; null without one. */
async function fetchSeasonalForecast(variable: SeasonalVariable): Promise<SeasonalForecast | null> {
  const manifest = await fetchClimateJson('seasonal/manifest.json', Manifest);
  for (const issue of new Set(manifest ? [manifest.latest, ...manifest.issues] : [])) {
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

const published = new Map<SeasonalVariable, { readAt: number; forecast: Promise<SeasonalForecast | null> }>();

function publishedForecast(variable: SeasonalVariable): Promise<SeasonalForecast | null> {
  const known = published.get(variable);
  if (known && Date.now() - known.readAt < HOUR_MS) return known.forecast;
  const forecast = fetchSeasonalForecast(variable);
  published.set(variable, { readAt: Date.now(), forecast });
  // The host may fetch one at any time.
  void forecast.then((found) => found ?? published.delete(variable));
  return forecast;
}

/** What the weather service has told of an issue, by place. It serves until the next one. */
const Nodes = v.object({
  months: v.array(v.number()),
  fetchedAt: v.number(),
  places: v.record(v.string(), v.record(v.string(), v.array(v.nullable(v.number())))),
});
type Nodes = v.InferOutput<typeof Nodes>;
const KEY = 'seasonal-nodes';
let nodes: Nodes | null = null;

async function storedNodes(): Promise<Nodes | null> {
  const stored = v.safeParse(Nodes, await kvGet(KEY));
  return stored.success ? stored.output : null;
}

const issueOf = ({ months }: Pick<Nodes, 'months'>) => months[0] ?? 0;
/** A late issue is looked for once a day, also after the computer's clock was put back. */
const isNewest = (known: Nodes, now: number) =>
  issueOf(known) >= expectedIssue(now) || Math.abs(now - known.fetchedAt) < DAY_MS;

/** All that is known of the Earth, so that nothing changes when the chart moves. */
function forecastFrom(known: Nodes, variable: SeasonalVariable): SeasonalForecast {
  const places = Object.entries(known.places).map(([key, values]) => {
    const [lat = 0, lng = 0] = key.split(',').map(Number);
    return { lat, lng, anomalies: values[variable] ?? [] };
  });
  const grid = { stepDeg: FINEST_STEP_DEG, widestDeg: WIDEST_STEP_DEG };
  return { variable, issue: issueOf(known), months: known.months, ...grid, places };
}

/**
 * The weather of the coming days needs the same 5000 calls an hour and the day's. A place costs five of them. Finer contours
 * can wait; first pictures of other seas may take more, and also leave enough.
 */
const FINER = { atOnce: 50, anHour: 400, shareOfDay: 0.5 };
const FIRST = { atOnce: MOST_AT_ONCE, anHour: 700, shareOfDay: 0.7 };
let requests: { atMs: number; places: number }[] = [];

/** How many places may be asked for now. */
function allowance({ atOnce, anHour, shareOfDay }: typeof FINER): number {
  const now = performance.now();
  requests = requests.filter(({ atMs }) => now - atMs < HOUR_MS);
  if (apiCallsToday() > shareOfDay * apiDailyLimit()) return 0;
  const left = anHour - requests.reduce((sum, { places }) => sum + places, 0);
  return Math.max(0, Math.min(atOnce, left));
}

function finerAllowance(): number {
  const last = requests.at(-1)?.atMs ?? Number.NEGATIVE_INFINITY;
  return performance.now() - last < MINUTE_MS ? 0 : allowance(FINER);
}

function learn(asked: readonly LatLng[], { months, points }: SeasonalAnswer, fetchedAt: number): Nodes {
  const isSame = nodes !== null && issueOf(nodes) === months[0];
  const learnt = Object.fromEntries(asked.map((node, i) => [nodeKey(node), points[i] ?? {}]));
  return { months, fetchedAt, places: { ...(isSame && nodes?.places), ...learnt } };
}

/** Another window learns places of its own. */
function withStored(told: Nodes, stored: unknown): Nodes {
  const isSame = v.is(Nodes, stored) && issueOf(stored) === issueOf(told);
  return isSame ? { ...told, places: { ...stored.places, ...told.places } } : told;
}

/**
 * Loads what the chart shows. A published file of the newest issue serves alone; without one the weather service is asked
 * for the places that it hasn't told yet. Gives false where it should be asked again.
 */
export async function loadSeasonal(
  view: Box & { zoom: number },
  variable: SeasonalVariable,
  signal: AbortSignal,
): Promise<boolean> {
  const now = Date.now();
  const show = (forecast: SeasonalForecast, isPublished: boolean, fetchedAt: number) => {
    if (signal.aborted) return;
    const isOld = forecast.issue < expectedIssue(now);
    useSeasonal.setState({ forecast, isPublished, state: { phase: 'ready', fetchedAt, isOld } });
  };
  const timeOf = (month: number) => Date.UTC(Math.floor(month / 12), month % 12, 1);
  const file = await publishedForecast(variable);
  if (file && file.issue >= expectedIssue(now)) {
    show(file, true, timeOf(file.issue));
    return true;
  }

  nodes ??= await storedNodes();
  const rounds = nodesIn(view, isLand);
  const known = nodes && isNewest(nodes, now) ? nodes.places : {};
  const missingIn = (round: readonly LatLng[]) => round.filter((node) => !(nodeKey(node) in known));
  const [first = [], ...finer] = rounds.map(missingIn);
  const next = finer.find((round) => round.length > 0) ?? [];
  // The first picture of a sea gets all that one answer can hold.
  const isFirst = first.length > 0 && first.length === rounds[0]?.length;
  const soon = new Map([...first, ...(isFirst ? next : [])].map((node) => [nodeKey(node), node]));
  const missing =
    soon.size > 0
      ? [...soon.values()].slice(0, allowance(FIRST))
      : next.slice(0, next.length && finerAllowance());
  if (missing.length > 0) requests.push({ atMs: performance.now(), places: missing.length });
  const toCome = [first, ...finer].at(-1)?.length ?? 0;
  // The file serves until the service has told of a newer issue, which a silent network holds up.
  const showFile = () => {
    if (!file || (nodes && file.issue < issueOf(nodes))) return false;
    show(file, true, timeOf(file.issue));
    return true;
  };
  const inView = rounds.flat();
  const isKnownHere = () =>
    nodes !== null && (inView.length === 0 || inView.some((node) => nodes && nodeKey(node) in nodes.places));
  if (!showFile() && nodes && isKnownHere()) show(forecastFrom(nodes, variable), false, nodes.fetchedAt);
  if (!signal.aborted) useSeasonal.setState({ toCome });
  const fail = (state: Partial<AnswerState>, reason: Told) =>
    signal.aborted || useSeasonal.setState({ forecast: null, state: { ...state, phase: 'failed', reason } });
  if (missing.length === 0 && !file && !isKnownHere())
    fail({}, { text: toCome > 0 ? texts.spared : texts.noSea });
  if (missing.length === 0 || signal.aborted) return toCome === 0;
  if (!nodes && !file) useSeasonal.setState({ state: { phase: 'loading' } });
  const answer = await ask('openMeteoSeasonal', seasonalPath(missing), SeasonalAnswer, {
    signal,
    isLowPriority: true,
  });
  // A shorter answer can't be told apart by place.
  const isTold = answer.phase === 'ready' && answer.value.points.length === missing.length;
  const told = isTold ? learn(missing, answer.value, answer.fetchedAt) : null;
  // Without a network the answer can be one of an earlier issue: it doesn't replace what is newer.
  if (told && (!nodes || issueOf(told) >= issueOf(nodes))) {
    nodes = told;
    void kvUpdate(KEY, (stored) => withStored(told, stored));
  }
  const isNew = isTold && !answer.isOld;
  const isWhole = isNew && toCome === missing.length;
  if (isNew && !signal.aborted) useSeasonal.setState({ toCome: toCome - missing.length });
  if (showFile()) return isWhole;
  const shown = isKnownHere() ? nodes : told;
  if (shown) show(forecastFrom(shown, variable), false, shown.fetchedAt);
  else fail(answer, ('reason' in answer && answer.reason) || { text: texts.missingTitle });
  return isWhole;
}
