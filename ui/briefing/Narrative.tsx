import { useRef } from 'react';
import { HOUR_MS } from '../../common/utcTime';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { dayAndClockText } from '../core/i18n/times';
import { AiAnalysis } from '../core/kit/AiAnalysis';
import { AiMarkdownText } from '../core/kit/AiMarkdownText';
import kit from '../core/kit/kit.module.css';
import { useNow } from '../core/kit/useNow';
import { useInstruments } from '../onboard/signalk/useInstruments';
import { formatVesselContext } from '../onboard/signalk/vesselContext';
import { callsCalm, isAsCareful } from '../routing/words/verdictInWords';
import { type BriefingForm, briefingRequest } from './briefingRequest';
import { briefing as texts } from './briefingTexts';
import { type BriefingFacts, plainBriefing } from './plainBriefing';
import type { Briefing } from './useBriefing';
import { faultOf, keepBriefing, useWrittenBriefing } from './useWrittenBriefing';

interface NarrativeProps {
  form: BriefingForm;
  briefing: Briefing;
  facts: BriefingFacts;
  tides?: readonly string[];
}

/** Names what a text is about: for another departure, way or verdict there is another one. */
function useNameOf({ waypoints, plannedMs }: Briefing, { judged }: BriefingFacts) {
  const way = waypoints.map(({ lat, lng }) => `${lat.toFixed(3)},${lng.toFixed(3)}`).join(' ');
  return [way, plannedMs ?? 'now', judged.verdict, judged.reason, useContentLanguage()].join(' ');
}

/** The language model's text of this form while it holds, and why the last one doesn't. */
export function useNarrative(form: BriefingForm, briefing: Briefing, facts: BriefingFacts) {
  const id = useNameOf(briefing, facts);
  const written = useWrittenBriefing((s) => s[form]);
  const now = useNow(60_000);
  const fault = written && faultOf(written, id, now);
  const isRefused = written !== null && !isCareful(written.narrative, facts);
  const text = fault || isRefused ? null : (written?.narrative ?? null);
  /** There is a newer forecast than the one that it tells. */
  const isOvertaken = text !== null && (briefing.forecastAtMs ?? 0) > (written?.forecastAtMs ?? 0);
  return { id, written, fault, text, isOvertaken };
}

/** Whether a language model's text may stand beside the figures. */
export function isCareful(text: string, { judged, isPast, check }: BriefingFacts, isWhole = true): boolean {
  const isUnknown = judged.reason === 'noWeather' && !check?.isTooEarly; // too early, it tells what is usual
  return !isPast && isAsCareful(text, judged.verdict, isWhole) && !(isUnknown && callsCalm(text));
}

/** The briefing in words: a language model's, else plain sentences with the same facts. */
export function Narrative({ form, briefing, facts, tides = [] }: NarrativeProps) {
  const t = useText();
  const language = useContentLanguage();
  const { id, written, fault, text, isOvertaken } = useNarrative(form, briefing, facts);
  const { departureMs } = facts.passage;
  // The model is asked once the first forecast is there; a later one doesn't stop it.
  const hasLoaded = useRef(false);
  hasLoaded.current ||= !briefing.isLoading;
  const madeForMs = written && !fault ? written.departureMs : Math.floor(departureMs / HOUR_MS) * HOUR_MS;
  const request = () =>
    briefingRequest(form, {
      facts,
      tides,
      language,
      waypoints: briefing.waypoints,
      routeName: briefing.route?.name ?? '',
      vessel: formatVesselContext(useInstruments.getState().data, Date.now()),
    });
  return (
    <>
      <AiAnalysis
        id={`briefing ${form} ${id} ${madeForMs}`}
        title={t(text ? texts.aiNarrative : texts.inShort)}
        request={request}
        savedText={fault ? undefined : written?.narrative}
        onWritten={(narrative) =>
          keepBriefing(form, {
            id,
            departureMs,
            narrative,
            writtenAtMs: Date.now(),
            forecastAtMs: briefing.forecastAtMs,
          })
        }
        isAutomatic={form === 'short' && hasLoaded.current}
        accepts={(words, isWhole) => isCareful(words, facts, isWhole)}
        hasVerdicts={facts.judged.verdict === 'GO'}
        plain={<AiMarkdownText text={plainBriefing(facts, language)} />}
      />
      {isOvertaken && <p className={kit.note}>{t(texts.overtaken)}</p>}
      {written && fault && (
        <p className={kit.note}>
          {t(texts.outdated, { time: dayAndClockText(written.writtenAtMs, language), why: t(fault) })}
        </p>
      )}
    </>
  );
}
