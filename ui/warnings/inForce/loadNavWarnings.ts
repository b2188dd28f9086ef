import { ask, type Settled, staleAtMs } from '../../core/net/ask';
import { service } from '../../core/net/services';
import { whenClockIsSet } from '../../core/session/whenClockIsSet';
import { WARNING_SOURCES, type WarningSource } from '../sources/navWarningSources';
import { dedupeNavWarnings, type NavWarning, type NavWarningSource } from './navWarning';
import { type SourceNews, useNavWarnings } from './useNavWarnings';

export const hasAddress = (source: WarningSource) => service(source.service).url !== '';

const AGAIN_MS = 5 * 60_000;
const LOOK_EVERY_MS = 30_000;

/** When each source is to be asked next. */
const dueAt = new Map<NavWarningSource, number>();

function take({ id, service: from }: WarningSource, answers: readonly (Settled<NavWarning[]> | undefined)[]) {
  const news = joined(answers);
  dueAt.set(
    id,
    news.phase === 'ready' && !news.isOld ? staleAtMs(from, news.fetchedAt) : Date.now() + AGAIN_MS,
  );
  useNavWarnings.setState((state) => {
    const held = state.news[id];
    // What came on board before is better than a failure.
    const isWorse = news.phase === 'failed' && held?.phase === 'ready';
    const all = { ...state.news, [id]: isWorse ? { ...held, isOld: true } : news };
    const lists = WARNING_SOURCES.flatMap((source) => {
      const known = all[source.id];
      return known?.phase === 'ready' ? known.warnings : [];
    });
    return { news: all, warnings: dedupeNavWarnings(lists) };
  });
}

/** One list from a source's answers; a part that failed makes all of it old. */
function joined(answers: readonly (Settled<NavWarning[]> | undefined)[]): SourceNews {
  const ready = answers.flatMap((answer) => (answer?.phase === 'ready' ? [answer] : []));
  const failed = answers.find((answer) => answer?.phase === 'failed');
  if (failed?.phase === 'failed' && ready.length === 0) return { phase: 'failed', reason: failed.reason };
  return {
    phase: 'ready',
    warnings: ready.flatMap(({ value }) => value),
    fetchedAt: Math.min(Date.now(), ...ready.map(({ fetchedAt }) => fetchedAt)),
    isOld: failed !== undefined || ready.some(({ isOld }) => isOld),
  };
}

async function load(source: WarningSource, skipCache: boolean): Promise<void> {
  dueAt.set(source.id, Number.POSITIVE_INFINITY);
  const answers: (Settled<NavWarning[]> | undefined)[] = source.questions.map(() => undefined);
  const isWhole = () => answers.every((answer) => answer !== undefined);
  await Promise.all(
    source.questions.map(async ({ path, schema }, i) => {
      const onNewer = (answer: Settled<NavWarning[]>) => {
        answers[i] = answer;
        if (isWhole()) take(source, answers);
      };
      onNewer(await ask(source.service, path, schema, { onNewer, skipCache }));
    }),
  );
}

async function loadAll(sources: readonly WarningSource[], skipCache = false): Promise<void> {
  if (sources.length === 0) return;
  useNavWarnings.setState({ loading: true });
  await Promise.all(sources.map((source) => load(source, skipCache)));
  useNavWarnings.setState({ loading: false });
}

/** Asks every source for a new list. */
export const refresh = () => loadAll(WARNING_SOURCES.filter(hasAddress), true);

/** Keeps the lists of all sources on board, also while nobody looks at them. Returns the clean-up. */
export function openNavWarnings(): () => void {
  const sources = WARNING_SOURCES.filter(hasAddress);
  useNavWarnings.setState({
    news: Object.fromEntries(sources.map(({ id }) => [id, { phase: 'loading' }])),
  });
  dueAt.clear();
  const look = () => void loadAll(sources.filter(({ id }) => Date.now() >= (dueAt.get(id) ?? 0)));
  look();
  const timer = setInterval(look, LOOK_EVERY_MS);
  const end = whenClockIsSet(() => dueAt.clear());
  return () => {
    clearInterval(timer);
    end();
  };
}
