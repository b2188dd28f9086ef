/*
 * Connects one part of a routing result to the panel that shows the language model's text about
 * it. Stored words are handed on only while their language still fits and, for parts that
 * recommend a departure, the best departure is still the same. Otherwise the panel gets no saved
 * text, only a function that builds a new request. What the model writes goes back into the
 * routing store with the language and best departure it was written for, and the next check
 * compares against these.
 */
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiAnalysis } from '../../core/kit/AiAnalysis';
import { hasPassed } from '../departures/departureTimes';
import { useDeparturesNow } from '../departures/useDeparturesNow';
import type { IsochroneResult } from '../isochroneResult';
import { explanations as texts } from '../texts';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { explanationOf } from './explanations';
import type { Explained } from './instructions';

interface ExplanationProps {
  part: Exclude<Explained, 'plan'>;
  result: IsochroneResult;
}

/**
 * The language model's explanation of a part of the routing result. It is written when the routing is complete, and stored with
 * the result.
 */
export function Explanation({ part, result }: ExplanationProps) {
  const t = useText();
  const language = useContentLanguage();
  const isComputing = useIsochroneRouting((s) => s.status === 'computing' || s.status === 'fetching_weather');
  const { computedAt, selectedParetoIndex, words, ensemble } = result;
  const { ofRun, ...advice } = useDeparturesNow();
  const bestMs = advice.best?.departureTime.getTime();
  /** Whether the text recommends a departure. Then it is outdated when another one becomes the best. */
  const recommends = part === 'route' || part === 'windows';
  // Words stored without a best departure count as current. A text that recommends leaving at
  // 06:00 is dropped as soon as 09:00 becomes the best; the parts that recommend nothing outlast
  // such a change.
  const isCurrent = words?.language === language && (!recommends || (words.bestMs ?? bestMs) === bestMs);
  const isOfEnsemble = part === 'ensemble' || part === 'windows';
  // The clock is read when the request is built, not at rendering, so a departure that has passed
  // in the meantime doesn't reach the model. The filtered departures replace those stored in the
  // result.
  const buildRequest = () => {
    const departureWindows = ofRun.filter((window) => !hasPassed(window, Date.now()));
    return explanationOf(part, { ...result, departureWindows }, language, advice);
  };
  // This return has to stay below the hooks, because React needs the same hooks in the same order
  // at each rendering.
  if (isComputing) return null;
  return (
    <AiAnalysis
      id={`routing ${computedAt} ${part} ${selectedParetoIndex} ${isOfEnsemble && ensemble?.computedAt} ${recommends && bestMs} ${language}`}
      title={t(texts[part])}
      request={buildRequest}
      savedText={isCurrent ? words[part] : undefined}
      onWritten={(text) => useIsochroneRouting.getState().addWords(result, part, text, { language, bestMs })}
      isAutomatic
    />
  );
}
