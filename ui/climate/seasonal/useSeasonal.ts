import * as v from 'valibot';
import { create } from 'zustand';
import { isLand } from '../../../common/land/landTest';
import type { Box, LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import type { AnswerState } from '../../core/net/answer';
import { ask } from '../../core/net/ask';
import { kvGet, kvSet } from '../../core/store/keyValueStore';
import { fetchClimateJson } from '../climateFiles';
import {
  expectedIssue,
  SeasonalAnswer,
  type SeasonalForecast,
  type SeasonalVariable,
  seasonalFile,
  seasonalPath,
} from './seasonal';
import { nodeKey, nodesIn } from './seasonalNodes';
import { seasonal as texts } from './seasonalTexts';

interface SeasonalStore {
  variable: SeasonalVariable;
  /** The month that the sailor chose. */
  month: number | null;
  forecast: SeasonalForecast | null;
  /** It comes from a file that was published for this installation. */
  isPublished: boolean;
  state: AnswerState;
}

export const useSeasonal = create<SeasonalStore>()(() => ({
  variable: 'wind',
  month: null,
  forecast: null,
  isPublished: false,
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

const published = new Map<SeasonalVariable, { readAt: number; forecast: Promise<SeasonalForecast | null> }>();
const HOUR = DAY_MS / 24;

function publishedForecast(variable: SeasonalVariable): Promise<SeasonalForecast | null> {
  const known = published.get(variable);
  if (known && Date.now() - known.readAt < HOUR) return known.forecast;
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
/** A late issue is looked for once a day. */
const isNewest = (known: Nodes, now: number) =>
  issueOf(known) >= expectedIssue(now) || now - known.fetchedAt < DAY_MS;

function forecastFrom(known: Nodes, variable: SeasonalVariable, stepDeg: number): SeasonalForecast {
  const places = Object.entries(known.places).flatMap(([key, values]) => {
    const [lat = 0, lng = 0] = key.split(',').map(Number);
    const isOnGrid = lat % stepDeg === 0 && lng % stepDeg === 0;
    return isOnGrid ? [{ lat, lng, anomalies: values[variable] ?? [] }] : [];
  });
  return { variable, issue: issueOf(known), months: known.months, stepDeg, places };
}

function learn(asked: readonly LatLng[], { months, points }: SeasonalAnswer, fetchedAt: number): Nodes {
  const isSame = nodes !== null && issueOf(nodes) === months[0];
  const learnt = Object.fromEntries(asked.map((node, i) => [nodeKey(node), points[i] ?? {}]));
  return { months, fetchedAt, places: { ...(isSame && nodes?.places), ...learnt } };
}

/**
 * Loads what the chart shows. A published file of the newest issue serves alone; without one the weather service is asked
 * for the places that it hasn't told yet. Gives false where it should be asked again.
 */
export async function loadSeasonal(
  view: Box,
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
  const { stepDeg, nodes: wanted } = nodesIn(view, isLand);
  const known = nodes && isNewest(nodes, now) ? nodes.places : {};
  const missing = wanted.filter((node) => !(nodeKey(node) in known));
  // The file serves until the service has told of a newer issue, which a silent network holds up.
  const showFile = () => {
    if (!file || (nodes && file.issue < issueOf(nodes))) return false;
    show(file, true, timeOf(file.issue));
    return true;
  };
  if (!showFile() && nodes) show(forecastFrom(nodes, variable, stepDeg), false, nodes.fetchedAt);
  if (missing.length === 0 || signal.aborted) return true;
  if (!nodes && !file) useSeasonal.setState({ state: { phase: 'loading' } });
  const answer = await ask('openMeteoSeasonal', seasonalPath(missing), SeasonalAnswer, {
    signal,
    givesWay: true,
  });
  // A shorter answer can't be told apart by place.
  const isTold = answer.phase === 'ready' && answer.value.points.length === missing.length;
  const told = isTold ? learn(missing, answer.value, answer.fetchedAt) : null;
  // Without a network the answer can be one of an earlier issue: it doesn't replace what is newer.
  if (told && (!nodes || issueOf(told) >= issueOf(nodes))) {
    nodes = told;
    void kvSet(KEY, nodes);
  }
  const isWhole = isTold && !answer.isOld;
  if (showFile()) return isWhole;
  const isKnownHere = wanted.some((node) => nodes && nodeKey(node) in nodes.places);
  const shown = isKnownHere ? nodes : told;
  if (shown) show(forecastFrom(shown, variable, stepDeg), false, shown.fetchedAt);
  else if (!signal.aborted) {
    const reason = 'reason' in answer && answer.reason ? answer.reason : { text: texts.missingTitle };
    useSeasonal.setState({ forecast: null, state: { ...answer, phase: 'failed', reason } });
  }
  return isWhole;
}
