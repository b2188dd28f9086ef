import { contentLanguage } from '../../core/i18n/language';
import { lookUp, type Message } from '../../core/i18n/texts';
import { onChangeOf } from '../../core/kit/reportFaults';
import { isLlmReachable } from '../../core/net/languageModel';
import { acquireModel } from '../../core/net/modelQueue';
import { whenClockIsSet } from '../../core/session/whenClockIsSet';
import { useSignalK } from '../../onboard/signalk/useSignalK';
import { useAutoLog } from '../automatic/useAutoLog';
import { type CopilotQuestion, streamCopilotAdvice } from './askModel';
import { buildCopilotConditions, formatConditions, type Observations } from './conditions';
import { detectAnomalies, type Judgement, ruleBasedAdvice, type Severity, worstOf } from './judge';
import { followClock, type Observer, observe, readLoggedPressures } from './observe';
import { silentSensors } from './silence';
import { storedAdvice } from './storedAdvice';
import { Telling } from './telling';
import { type CopilotAdvice, type CopilotStore, IDLE, useCopilot } from './useCopilot';

const FIRST_LOOK_MS = 5000;
const LOOK_MS = 10_000;
/** What the program asks by itself while its card is seen. */
const ASK_AGAIN_MS = 15 * 60_000;
const MOST_ADVICE = 20;
/** Of a model that comes to no end. A few sentences were asked for. */
const MOST_CHARS = 2000;

interface Watch extends Observer {
  sessionId: string;
  silent: ReturnType<typeof silentSensors>;
  telling: Telling;
  timers: ReturnType<typeof setTimeout>[];
  ignoreClock(): void;
  /** Ends the analysis under way. */
  analysis: AbortController | null;
  askedAt: number;
}

let watch: Watch | null = null;

function keep(
  { sessionId, silent }: Watch,
  change: Partial<Pick<CopilotStore, 'adviceHistory' | 'isUnseen'>>,
) {
  useCopilot.setState(change);
  const { adviceHistory, isUnseen } = useCopilot.getState();
  storedAdvice.write({ sessionId, adviceHistory, isUnseen, silent });
}

function withAdvice(advice: Omit<CopilotAdvice, 'id' | 'timestamp'>): readonly CopilotAdvice[] {
  const now = Date.now();
  const { adviceHistory } = useCopilot.getState();
  return [{ id: `copilot-${now}`, timestamp: now, ...advice }, ...adviceHistory].slice(0, MOST_ADVICE);
}

const isSame = (one: Judgement | null, other: Judgement) => JSON.stringify(one) === JSON.stringify(other);

const namesOf = (silent: Watch['silent']) => silent.map(({ sensor }) => sensor).join();

/** The rules look at everything anew, and tell what is new. */
function look(current: Watch): { observed: Observations; judgement: Judgement } {
  const now = Date.now();
  const observed = observe(current, now);
  const judgement = ruleBasedAdvice(observed, buildCopilotConditions(observed));
  const { now: before, mcpActive } = useCopilot.getState();
  const isConnected = useSignalK.getState().data?.connected ?? false;
  if (!isSame(before, judgement) || mcpActive !== isConnected)
    useCopilot.setState({ now: judgement, mcpActive: isConnected });
  const silent = silentSensors(observed.heard, now);
  if (namesOf(silent) !== namesOf(current.silent)) {
    current.silent = silent;
    keep(current, {});
  }
  const findings = current.telling.news(judgement.findings, now);
  if (findings.length > 0) {
    const severity = worstOf(findings);
    keep(current, {
      adviceHistory: withAdvice({ findings, severity, text: '', mcpToolsUsed: [] }),
      ...(severity === 'warning' && { isUnseen: true }),
    });
  }
  return { observed, judgement };
}

const inEnglish = (told: Message) => lookUp(told, 'en');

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
        ? {
            ...{ data, sample, conditions, pressureReadings: observed.barometer.length },
            anomalies: detectAnomalies(observed, conditions),
          }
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
  if (!current) return;
  if (current.analysis) {
    if (isAsked) useCopilot.setState({ isAsked });
    return;
  }
  const analysis = new AbortController();
  current.analysis = analysis;
  current.askedAt = Date.now();
  useCopilot.setState({ writing: '', isAsked, hasNoModel: false });
  const { signal } = analysis;
  const round = new AbortController();
  let text = '';
  let severity: Severity = 'info';
  const mcpToolsUsed: string[] = [];
  try {
    look(current);
    if (!(await isLlmReachable())) throw new TypeError('No language model answers');
    const interrupt = isAsked ? undefined : () => round.abort();
    const release = await acquireModel(signal, { isFromSailor: isAsked, interrupt });
    try {
      const { observed, judgement } = look(current); // its turn may have come late
      severity = worstOf(judgement.findings);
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
    keep(current, {
      adviceHistory: withAdvice({ findings: [], severity, text: text.slice(0, MOST_CHARS), mcpToolsUsed }),
    });
  } catch {
    if (!signal.aborted) useCopilot.setState((s) => ({ hasNoModel: s.isAsked && !round.signal.aborted }));
  } finally {
    if (current.analysis === analysis) {
      current.analysis = null;
      useCopilot.setState({ writing: null });
    }
  }
  const isAskedMeanwhile = !isAsked && useCopilot.getState().isAsked;
  if (round.signal.aborted && isAskedMeanwhile && !signal.aborted) return analyzeNow();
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
  if (useCopilot.getState().isUnseen) keep(watch, { isUnseen: false });
  if (useCopilot.getState().now && Math.abs(Date.now() - watch.askedAt) >= ASK_AGAIN_MS)
    void analyzeNow({ isAsked: false });
}

function end() {
  stopAnalysis();
  for (const timer of watch?.timers ?? []) clearTimeout(timer);
  watch?.ignoreClock();
  watch = null;
  useCopilot.setState(IDLE);
}

function begin({ sessionId, startedAt }: { sessionId: string; startedAt: number }) {
  const current: Watch = {
    ...{ sessionId, startedAt, history: [], heard: {}, silent: [], logged: [], analysis: null, askedAt: 0 },
    telling: new Telling(),
    timers: [],
    ignoreClock: whenClockIsSet((byMs) => followClock(current, byMs)),
  };
  watch = current;
  const before = storedAdvice.read();
  if (before.sessionId === sessionId) {
    current.silent = [...before.silent];
    current.heard = Object.fromEntries(before.silent.map(({ sensor, heardAt }) => [sensor, heardAt]));
    for (const { findings, timestamp } of before.adviceHistory)
      for (const finding of findings) current.telling.remember(finding, timestamp);
    useCopilot.setState({ adviceHistory: before.adviceHistory, isUnseen: before.isUnseen });
  }
  void readLoggedPressures(sessionId)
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
    if (watch) {
      end();
      storedAdvice.remove();
    }
    if (recording) begin(recording);
  };
  follow();
  const unfollow = onChangeOf(useAutoLog, follow);
  return () => {
    unfollow();
    if (watch) end();
  };
}
