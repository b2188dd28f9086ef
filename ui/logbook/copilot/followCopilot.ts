import * as v from 'valibot';
import { contentLanguage } from '../../core/i18n/language';
import { lookUp, type Told } from '../../core/i18n/texts';
import { onChangeOf } from '../../core/kit/reportFaults';
import { isLlmReachable } from '../../core/net/languageModel';
import { takeModel } from '../../core/net/modelTurns';
import { storedValue, whatPasses } from '../../core/store/storedValue';
import { nextWaypointIndex } from '../../course/laylines';
import { useBarometer } from '../../onboard/instruments/useBarometer';
import { emptySignalKSnapshot } from '../../onboard/signalk/instrumentSnapshot';
import { paToHpa } from '../../onboard/signalk/units';
import { useSignalK } from '../../onboard/signalk/useSignalK';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { activePolar, usePolarSelection } from '../../routing/polar/usePolarSelection';
import { type LogEntry, readLogbookBackwards } from '../automatic/logbook';
import { loggedPosition } from '../automatic/loggedPosition';
import { useAutoLog } from '../automatic/useAutoLog';
import { type CopilotQuestion, streamCopilotAdvice } from './askModel';
import { buildCopilotConditions, formatConditions, type Observations } from './conditions';
import { type InstrumentHistorySample, sampleOf, withSample } from './instrumentHistory';
import { detectAnomalies, type Judgement, ruleBasedAdvice, worstOf } from './judge';
import type { PressureReading } from './pressureTrend';
import { Telling } from './telling';
import { type CopilotAdvice, IDLE, useCopilot } from './useCopilot';

const FIRST_LOOK_MS = 5000;
const LOOK_MS = 10_000;
/** What the program asks by itself while its card is seen. */
const ASK_AGAIN_MS = 15 * 60_000;
const MOST_ADVICE = 20;

const Severity = v.picklist(['info', 'caution', 'warning']);
const Pair: v.GenericSchema<unknown, Told> = v.object({ text: v.tuple([v.string(), v.string()]) });
const StoredAdvice: v.GenericSchema<unknown, CopilotAdvice> = v.object({
  id: v.string(),
  timestamp: v.number(),
  severity: Severity,
  findings: v.array(
    v.object({ about: v.string(), severity: Severity, text: Pair, value: v.optional(v.number()) }),
  ),
  text: v.string(),
  mcpToolsUsed: v.array(v.string()),
});
/** So that a restart neither loses what was told nor tells it again. */
const stored = storedValue(
  whatPasses('brivanta-copilot'),
  v.object({ sessionId: v.string(), adviceHistory: v.array(StoredAdvice) }),
  { sessionId: '', adviceHistory: [] },
);

interface Watch {
  sessionId: string;
  startedAt: number;
  history: readonly InstrumentHistorySample[];
  /** Of the entries that were recorded before this start of the program. */
  logged: readonly PressureReading[];
  telling: Telling;
  timers: ReturnType<typeof setTimeout>[];
  /** Ends the analysis under way. */
  analysis: AbortController | null;
  askedAt: number;
}

let watch: Watch | null = null;

/** Only what the boat has measured: a forecast's pressure has steps of its own. */
const measuredPressures = (entries: readonly LogEntry[]): PressureReading[] =>
  entries.flatMap(({ timestamp, pressure, pressureFrom }) =>
    pressure === null || pressureFrom ? [] : { at: Date.parse(timestamp), hpa: pressure },
  );

async function readLogged(sessionId: string): Promise<readonly PressureReading[]> {
  for await (const newest of readLogbookBackwards())
    return measuredPressures(newest.filter((entry) => entry.sessionId === sessionId).toReversed());
  return [];
}

const BAROMETER_MS = 3 * 3_600_000;

function barometerOf({ logged }: Watch, now: number): PressureReading[] {
  const kept = useBarometer.getState().map(({ at, pascal }) => ({ at, hpa: paToHpa(pascal) }));
  const since = kept[0]?.at ?? now;
  return [...logged.filter(({ at }) => at < since), ...kept].filter(
    ({ at }) => Math.abs(now - at) <= BAROMETER_MS,
  );
}

/** Of the real boat, also while a demonstration runs. */
function observe(current: Watch, now: number): Observations {
  const { data } = useSignalK.getState();
  if (data || current.history.length > 0)
    current.history = withSample(
      current.history,
      sampleOf(data ?? { ...emptySignalKSnapshot(), connected: false }, now),
    );
  const heardAt = Math.max(0, ...Object.values(data?.seenAt ?? {}));
  const position = loggedPosition(now);
  const waypoints = activeRoute(useUserRoutes.getState())?.waypoints ?? [];
  return {
    ...{ now, history: current.history, position },
    barometer: barometerOf(current, now),
    heardAt: heardAt >= current.startedAt ? heardAt : null,
    entry: useAutoLog.getState().last,
    destination: (position && waypoints[nextWaypointIndex(waypoints, position)]) ?? null,
    polar: activePolar(usePolarSelection.getState()),
  };
}

function keep(current: Watch, advice: Omit<CopilotAdvice, 'id' | 'timestamp'>, now: number) {
  const adviceHistory = [
    { id: `copilot-${now}`, timestamp: now, ...advice },
    ...useCopilot.getState().adviceHistory,
  ].slice(0, MOST_ADVICE);
  useCopilot.setState({ adviceHistory });
  stored.write({ sessionId: current.sessionId, adviceHistory });
}

const isSame = (one: Judgement | null, other: Judgement) => JSON.stringify(one) === JSON.stringify(other);

/** The rules look at everything anew, and tell what is new. */
function look(current: Watch): { observed: Observations; judgement: Judgement } {
  const now = Date.now();
  const observed = observe(current, now);
  const judgement = ruleBasedAdvice(observed, buildCopilotConditions(observed));
  const { now: before, mcpActive } = useCopilot.getState();
  const isConnected = useSignalK.getState().data?.connected ?? false;
  if (!isSame(before, judgement) || mcpActive !== isConnected)
    useCopilot.setState({ now: judgement, mcpActive: isConnected });
  const findings = current.telling.news(judgement.findings, now);
  if (findings.length > 0) {
    const severity = worstOf(findings);
    keep(current, { findings, severity, text: '', mcpToolsUsed: [] }, now);
    if (severity === 'warning') useCopilot.setState({ isUnseen: true });
  }
  return { observed, judgement };
}

const inEnglish = (told: Told) => lookUp(told, 'en');

function questionAbout(observed: Observations, judgement: Judgement): Omit<CopilotQuestion, 'signal'> {
  const conditions = buildCopilotConditions(observed);
  const { data } = useSignalK.getState();
  const sample = observed.history.at(-1);
  const told = [...judgement.findings.map(({ text }) => text), judgement.unknown].filter(
    (text) => text !== null,
  );
  return {
    conditions: [
      formatConditions(conditions),
      ...(told.length > 0
        ? ['', 'The sailor already reads this; add to it, never contradict it:', ...told.map(inEnglish)]
        : []),
    ].join('\n'),
    instruments:
      data?.connected && sample
        ? { data, sample, conditions, anomalies: detectAnomalies(observed, conditions) }
        : null,
    language: contentLanguage(),
  };
}

/**
 * Looks at everything at once, and lets the language model add its words. Without one the rules stand alone. What the
 * program asks by itself makes way for the sailor's questions, and leaves no word when it fails.
 */
export async function analyzeNow({ isAsked = true } = {}): Promise<void> {
  const current = watch;
  if (!current || current.analysis) return;
  const analysis = new AbortController();
  current.analysis = analysis;
  current.askedAt = Date.now();
  useCopilot.setState({ writing: '', hasNoModel: false });
  const { signal } = analysis;
  const round = new AbortController();
  let text = '';
  const mcpToolsUsed: string[] = [];
  try {
    const { observed, judgement } = look(current);
    if (!(await isLlmReachable())) throw new TypeError('No language model answers');
    const makeWay = isAsked ? undefined : () => round.abort();
    const release = await takeModel(signal, { isAsked, makeWay });
    try {
      const question = questionAbout(observed, judgement);
      const events = streamCopilotAdvice({ ...question, signal: AbortSignal.any([signal, round.signal]) });
      for await (const { type, data } of events) {
        if (signal.aborted) return;
        if (type === 'mcp_tool') mcpToolsUsed.push(data);
        else text += data;
        useCopilot.setState({ writing: text });
      }
    } finally {
      release();
    }
    if (signal.aborted) return;
    if (!text.trim()) throw new TypeError('The language model said nothing');
    const severity = worstOf(judgement.findings);
    keep(current, { findings: [], severity, text, mcpToolsUsed }, Date.now());
  } catch {
    if (!signal.aborted && isAsked) useCopilot.setState({ hasNoModel: true });
  } finally {
    if (current.analysis === analysis) {
      current.analysis = null;
      useCopilot.setState({ writing: null });
    }
  }
}

/** Ends the analysis under way, which leaves nothing. */
export function stopAnalysis(): void {
  if (!watch?.analysis) return;
  watch.analysis.abort();
  watch.analysis = null;
  useCopilot.setState({ writing: null });
}

/** The card is seen: what was told is known, and the language model may be asked for its words from time to time. */
export function tellSeen(): void {
  if (!watch) return;
  if (useCopilot.getState().isUnseen) useCopilot.setState({ isUnseen: false });
  if (useCopilot.getState().now && Math.abs(Date.now() - watch.askedAt) >= ASK_AGAIN_MS)
    void analyzeNow({ isAsked: false });
}

function end() {
  stopAnalysis();
  for (const timer of watch?.timers ?? []) clearTimeout(timer);
  watch = null;
  useCopilot.setState(IDLE);
}

function begin({ sessionId, startedAt }: { sessionId: string; startedAt: number }) {
  const current: Watch = {
    ...{ sessionId, startedAt, history: [], logged: [], analysis: null, askedAt: 0 },
    telling: new Telling(),
    timers: [],
  };
  watch = current;
  const before = stored.read();
  if (before.sessionId === sessionId) {
    for (const { findings, timestamp } of before.adviceHistory)
      for (const finding of findings) current.telling.remember(finding, timestamp);
    useCopilot.setState({ adviceHistory: before.adviceHistory });
  } else stored.remove();
  void readLogged(sessionId)
    .then((logged) => {
      current.logged = logged;
    })
    .catch((error) => console.error('[copilot]', error));
  current.timers = [setTimeout(look, FIRST_LOOK_MS, current), setInterval(look, LOOK_MS, current)];
}

/** Looks after the boat while the logbook records, and does nothing else. Returns the clean-up. */
export function followCopilot(): () => void {
  const follow = () => {
    const { recording } = useAutoLog.getState();
    if (recording?.sessionId === watch?.sessionId) return;
    if (watch) end();
    if (recording) begin(recording);
  };
  follow();
  const unfollow = onChangeOf(useAutoLog, follow);
  return () => {
    unfollow();
    if (watch) end();
  };
}
