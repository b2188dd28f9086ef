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
import { invalidReasonOf, saveBriefing, useWrittenBriefing } from './useWrittenBriefing';

interface NarrativeProps {
  form: BriefingForm;
  briefing: Briefing;
  facts: BriefingFacts;
  /** Lines on the tides at both ends of the passage, for the model's prompt. */
  tides?: readonly string[];
}

/**
 * Id of the language model's text. A new id, after a change of the waypoints, departure, verdict or language, makes the stored
 * text invalid.
 */
function useNarrativeId({ waypoints, departureId }: Briefing, { judged }: BriefingFacts) {
  const positions = waypoints.map(({ lat, lng }) => `${lat.toFixed(3)},${lng.toFixed(3)}`).join(' ');
  return [positions, departureId, judged.verdict, judged.reason, useContentLanguage()].join(' ');
}

/** The language model's stored text. `text` is null if it is no longer valid (see `invalidReason`) or not careful enough. */
export function useNarrative(form: BriefingForm, briefing: Briefing, facts: BriefingFacts) {
  const id = useNarrativeId(briefing, facts);
  const written = useWrittenBriefing((s) => s[form]);
  const now = useNow(60_000);
  const invalidReason = written && invalidReasonOf(written, id, now);
  const isRefused = written !== null && !isCareful(written.narrative, facts);
  const text = invalidReason || isRefused ? null : (written?.narrative ?? null);
  /** A forecast has arrived since the text was written. */
  const hasNewerForecast = text !== null && (briefing.forecastAtMs ?? 0) > (written?.forecastAtMs ?? 0);
  return { id, written, invalidReason, text, hasNewerForecast };
}

/**
 * Whether a language model's text may be shown: the departure isn't past, and the text comes to no other verdict and calls no
 * unknown weather calm.
 */
export function isCareful(text: string, { judged, isPast, check }: BriefingFacts, isWhole = true): boolean {
  // For a departure beyond the forecast the text may describe the climate's usual weather.
  const isUnknown = judged.reason === 'noWeather' && !check?.isTooEarly;
  return !isPast && isAsCareful(text, judged.verdict, isWhole) && !(isUnknown && callsCalm(text));
}

/** The briefing in words: the language model's text, or plain sentences with the same facts. */
export function Narrative({ form, briefing, facts, tides = [] }: NarrativeProps) {
  const t = useText();
  const language = useContentLanguage();
  const { id, written, invalidReason, text, hasNewerForecast } = useNarrative(form, briefing, facts);
  const { departureMs, isUnderWay } = facts.passage;
  // Stays true after the first forecast, so that loading a newer one doesn't interrupt the model's text.
  const hasLoaded = useRef(false);
  hasLoaded.current ||= !briefing.isLoading;
  // Without a planned departure, `departureMs` moves on with the clock. Whole hours keep the id the same for longer.
  const hourMs = Math.floor(departureMs / HOUR_MS) * HOUR_MS;
  const writtenForMs = written && !invalidReason ? written.departureMs : isUnderWay ? 0 : hourMs;
  const request = () =>
    briefingRequest(form, {
      facts,
      tides,
      language,
      waypoints: briefing.points,
      routeName: briefing.route?.name ?? '',
      vessel: formatVesselContext(useInstruments.getState().data, Date.now()),
    });
  return (
    <>
      <AiAnalysis
        id={`briefing ${form} ${id} ${writtenForMs}`}
        title={t(text ? texts.aiNarrative : texts.inShort)}
        request={request}
        savedText={invalidReason ? undefined : written?.narrative}
        onWritten={(narrative) =>
          saveBriefing(form, {
            id,
            departureMs,
            narrative,
            writtenAtMs: Date.now(),
            forecastAtMs: briefing.forecastAtMs,
          })
        }
        isAutomatic={form === 'short' && hasLoaded.current}
        accepts={(reply, isWhole) => isCareful(reply, facts, isWhole)}
        highlightsVerdicts={facts.judged.verdict === 'GO'}
        plain={<AiMarkdownText text={plainBriefing(facts, language)} />}
      />
      {hasNewerForecast && <p className={kit.note}>{t(texts.overtaken)}</p>}
      {written && invalidReason && (
        <p className={kit.note}>
          {t(texts.outdated, { time: dayAndClockText(written.writtenAtMs, language), why: t(invalidReason) })}
        </p>
      )}
    </>
  );
}
