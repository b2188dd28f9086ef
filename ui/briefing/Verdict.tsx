import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import kit from '../core/kit/kit.module.css';
import { Waiting } from '../core/kit/phases';
import { Notice } from '../core/kit/signals';
import { VERDICT_SIGNALS } from '../routing/departures/DeparturesTable';
import { verdicts } from '../routing/texts';
import type { DepartureVerdict } from '../routing/verdicts';
import { shownVerdict } from '../routing/words/verdictInWords';
import styles from './briefing.module.css';
import { briefing as texts } from './briefingTexts';
import { type BriefingFacts, startText, verdictText } from './plainBriefing';
import type { Briefing } from './useBriefing';

interface VerdictProps extends Pick<Briefing, 'isLoading' | 'isFirstLoad' | 'hasFailed'> {
  facts: BriefingFacts;
  /** The verdict in the language model's text. It is shown if it is the more careful one. */
  advised: DepartureVerdict | null;
}

/** The verdict on the departure (go, caution or wait) with its reasons. */
export function Verdict({ facts, isLoading, isFirstLoad, hasFailed, advised }: VerdictProps) {
  const t = useText();
  const language = useContentLanguage();
  const { judged, isPast, passage } = facts;
  if (isPast) return <Notice signal="warn">{t(texts.passed)}</Notice>;
  if (isFirstLoad) return <Waiting lines={2}>{t(texts.fetching)}</Waiting>;
  const verdict = shownVerdict(judged.verdict, advised);
  return (
    <Notice
      signal={VERDICT_SIGNALS[verdict]}
      title={<span className={styles.verdict}>{t(verdicts[verdict])}</span>}
    >
      {verdict === judged.verdict ? verdictText(facts, language) : t(texts.byModel)}
      <div className={kit.note}>{startText(passage, language)}</div>
      {isLoading && <div className={kit.note}>{t(texts.fetching)}</div>}
      {hasFailed && <div className={kit.note}>{t(texts.fetchFailed)}</div>}
    </Notice>
  );
}
