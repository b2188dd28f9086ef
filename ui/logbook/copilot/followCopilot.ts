import { contentLanguage } from '../../core/i18n/language';
import { lookUp, type Message } from '../../core/i18n/texts';
import { onChangeOf } from '../../core/kit/reportFaults';
import { isLlmReachable } from '../../core/net/languageModel';
import { acquireModel } from '../../core/net/modelQueue';
import { whenClockIsSet } from '../../core/session/whenClockIsSet';
import { useSignalK } from '../../onboard/signalk/useSignalK';
import { useAutoLog } from '../automatic/useAutoLog';
import { buildCopilotConditions, formatConditions, type Observations } from './conditions';
import { NewsFilter } from './newsFilter';
import { type ObserverState, observe, readLoggedPressures, shiftTimes } from './observe';
import { detectAnomalies, type Judgement, ruleBasedAdvice, worstOf } from './ruleBasedAdvice';
import { silentSensors } from './silentSensors';
import { storedAdvice } from './storedAdvice';
import { type CopilotQuestion, streamCopilotAdvice } from './streamCopilotAdvice';
import { type CopilotAdvice, type CopilotStore, IDLE, useCopilot } from './useCopilot';

const FIRST_CHECK_MS = 5000;
const CHECK_MS = 10_000;
/** Interval of the automatic requests to the language model while the sailor looks at the panel. */
const MODEL_INTERVAL_MS = 15 * 60_000;
const MAX_ADVICE = 20;
/** Maximum length of the model's text, for a model that doesn't stop. It is asked for a few sentences. */
const MAX_TEXT_CHARS = 2000;

/** The state of the copilot during a recording. */
interface Session extends ObserverState {
  sessionId: string;
  silentSensors: ReturnType<typeof silentSensors>;
  newsFilter: NewsFilter;
  timers: ReturnType<typeof setTimeout>[];
  /** Unsubscribes from changes of the computer's clock. */
  unsubscribeFromClock(): void;
  /** The current analysis, to abort it; null if there is none. */
  analysis: AbortController | null;
  modelAskedAt: number;
}

/** Singleton, as there is one recording for the whole program. Null while nothing is recorded. */
let session: Session | null = null;

/** Changes the advice in the store and in the browser's storage. */
function saveAdvice(
  { sessionId, silentSensors: silent }: Session,
  change: Partial<Pick<CopilotStore, 'adviceHistory' | 'isUnseen'>>,
) {
  useCopilot.setState(change);
  const { adviceHistory, isUnseen } = useCopilot.getState();
  storedAdvice.write({ sessionId, adviceHistory, isUnseen, silent });
}

type NewAdvice = Omit<CopilotAdvice, 'id' | 'timestamp'>;

/** Returns the history with new advice at the front. */
function withAdvice(advice: NewAdvice): readonly CopilotAdvice[] {
  const now = Date.now();
  const { adviceHistory } = useCopilot.getState();
  return [{ id: `copilot-${now}`, timestamp: now, ...advice }, ...adviceHistory].slice(0, MAX_ADVICE);
}

const isSameJudgement = (before: Judgement | null, after: Judgement) =>
  JSON.stringify(before) === JSON.stringify(after);

const namesOf = (silent: Session['silentSensors']) => silent.map(({ sensor }) => sensor).join();

/** Applies the rules to the current observations, and adds new findings to the history. */
function checkConditions(current: Session): { observed: Observations; judgement: Judgement } {
  const now = Date.now();
  const observed = observe(current, now);
  const judgement = ruleBasedAdvice(observed, buildCopilotConditions(observed));
  const { judgement: previousJudgement, mcpActive } = useCopilot.getState();
  const isConnected = useSignalK.getState().data?.connected ?? false;
  if (!isSameJudgement(previousJudgement, judgement) || mcpActive !== isConnected)
    useCopilot.setState({ judgement, mcpActive: isConnected });
  const silent = silentSensors(observed.lastHeard, now);
  if (namesOf(silent) !== namesOf(current.silentSensors)) {
    current.silentSensors = silent;
    saveAdvice(current, {});
  }
  const newFindings = current.newsFilter.newFindings(judgement.findings, now);
  if (newFindings.length > 0) {
    const severity = worstOf(newFindings);
    saveAdvice(current, {
      adviceHistory: withAdvice({ findings: newFindings, severity, text: '', mcpToolsUsed: [] }),
      ...(severity === 'warning' && { isUnseen: true }),
    });
  }
  return { observed, judgement };
}

const inEnglish = (message: Message) => lookUp(message, 'en');

/** Returns the question to the language model, with the data about the boat. */
function questionAbout(observed: Observations, judgement: Judgement): Omit<CopilotQuestion, 'signal'> {
  const conditions = buildCopilotConditions(observed);
  const { data } = useSignalK.getState();
  const sample = observed.history.at(-1);
  const knownFindings = [...judgement.findings.map(({ text }) => text), judgement.doubt].filter(
    (text) => text !== null,
  );
  return {
    conditions: [
      formatConditions(conditions),
      ...(knownFindings.length > 0
        ? [
            '',
            'The sailor already reads this; add to it, never contradict it:',
            ...knownFindings.map(inEnglish),
          ]
        : []),
    ].join('\n'),
    instruments:
      data?.connected && sample
        ? {
            data,
            sample,
            conditions,
            pressureReadings: observed.barometer.length,
            anomalies: detectAnomalies(observed, conditions),
          }
        : null,
    language: contentLanguage(),
  };
}

/**
 * Returns new advice by the language model, and shows its text while it is being written. `interruption` is aborted when
 * the sailor needs the model for something else.
 */
async function writeModelAdvice(
  current: Session,
  signal: AbortSignal,
  interruption: AbortSignal,
): Promise<NewAdvice> {
  const { observed, judgement } = checkConditions(current); // again: the model may have been busy for a while
  const question = questionAbout(observed, judgement);
  const mcpToolsUsed: string[] = [];
  let text = '';
  const events = streamCopilotAdvice({ ...question, signal: AbortSignal.any([signal, interruption]) });
  for await (const { type, data } of events) {
    signal.throwIfAborted();
    if (type === 'mcp_tool') mcpToolsUsed.push(data);
    else text += data;
    useCopilot.setState({ unfinishedText: text });
  }
  signal.throwIfAborted();
  if (!text.trim()) throw new TypeError('The language model said nothing');
  const severity = worstOf(judgement.findings);
  return { findings: [], severity, text: text.slice(0, MAX_TEXT_CHARS), mcpToolsUsed };
}

/**
 * Applies the rules now, then asks the language model for advice. An automatic analysis (`isAsked: false`) is interrupted
 * when the sailor needs the model, and shows no message if it fails.
 */
export async function analyzeNow({ isAsked = true } = {}): Promise<void> {
  const current = session;
  if (!current) return;
  if (current.analysis) {
    if (isAsked) useCopilot.setState({ isAsked });
    return;
  }
  const analysis = new AbortController();
  const interruption = new AbortController();
  const { signal } = analysis;
  current.analysis = analysis;
  current.modelAskedAt = Date.now();
  useCopilot.setState({ unfinishedText: '', isAsked, hasNoModel: false });
  try {
    checkConditions(current);
    if (!(await isLlmReachable())) throw new TypeError('No language model answers');
    const interrupt = isAsked ? undefined : () => interruption.abort();
    const release = await acquireModel(signal, { isFromSailor: isAsked, interrupt });
    const advice = await writeModelAdvice(current, signal, interruption.signal).finally(release);
    saveAdvice(current, { adviceHistory: withAdvice(advice) });
  } catch {
    if (!signal.aborted)
      useCopilot.setState((state) => ({ hasNoModel: state.isAsked && !interruption.signal.aborted }));
  } finally {
    if (current.analysis === analysis) {
      current.analysis = null;
      useCopilot.setState({ unfinishedText: null });
    }
  }
  // The sailor has asked for an analysis during an automatic one, which was then interrupted: his is still to be done.
  const wasAskedMeanwhile = !isAsked && useCopilot.getState().isAsked;
  if (interruption.signal.aborted && wasAskedMeanwhile && !signal.aborted) return analyzeNow();
}

/** Stops the current analysis and discards its text. */
export function stopAnalysis(): void {
  if (!session?.analysis) return;
  session.analysis.abort();
  session.analysis = null;
  useCopilot.setState({ unfinishedText: null });
}

/**
 * To be called while the sailor looks at the panel. Marks warnings as seen, and starts an automatic analysis every 15
 * minutes.
 */
export function markSeen(): void {
  if (!session) return;
  if (useCopilot.getState().isUnseen) saveAdvice(session, { isUnseen: false });
  if (useCopilot.getState().judgement && Math.abs(Date.now() - session.modelAskedAt) >= MODEL_INTERVAL_MS)
    void analyzeNow({ isAsked: false });
}

function endSession() {
  stopAnalysis();
  for (const timer of session?.timers ?? []) clearTimeout(timer);
  session?.unsubscribeFromClock();
  session = null;
  useCopilot.setState(IDLE);
}

function startSession({ sessionId, startedAt }: { sessionId: string; startedAt: number }) {
  const current: Session = {
    sessionId,
    startedAt,
    history: [],
    lastHeard: {},
    silentSensors: [],
    loggedPressures: [],
    analysis: null,
    modelAskedAt: 0,
    newsFilter: new NewsFilter(),
    timers: [],
    unsubscribeFromClock: whenClockIsSet((byMs) => shiftTimes(current, byMs)),
  };
  session = current;
  const stored = storedAdvice.read();
  if (stored.sessionId === sessionId) {
    current.silentSensors = [...stored.silent];
    current.lastHeard = Object.fromEntries(stored.silent.map(({ sensor, heardAt }) => [sensor, heardAt]));
    for (const { findings, timestamp } of stored.adviceHistory)
      for (const finding of findings) current.newsFilter.remember(finding, timestamp);
    useCopilot.setState({ adviceHistory: stored.adviceHistory, isUnseen: stored.isUnseen });
  }
  void readLoggedPressures(sessionId)
    .then((logged) => {
      current.loggedPressures = logged;
    })
    .catch((error) => console.error('[copilot]', error));
  current.timers = [
    setTimeout(checkConditions, FIRST_CHECK_MS, current),
    setInterval(checkConditions, CHECK_MS, current),
  ];
}

/** Runs the copilot while the logbook records. Returns the clean-up. */
export function followCopilot(): () => void {
  const syncWithRecording = () => {
    const { recording } = useAutoLog.getState();
    if (recording?.sessionId === session?.sessionId) return;
    if (session) {
      endSession();
      storedAdvice.remove();
    }
    if (recording) startSession(recording);
  };
  syncWithRecording();
  const unsubscribe = onChangeOf(useAutoLog, syncWithRecording);
  return () => {
    unsubscribe();
    if (session) endSession();
  };
}
