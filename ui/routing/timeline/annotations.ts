import { utcText } from '../../../common/utcTime';
import { formatDaysHours } from '../../core/i18n/durations';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import type { LlmChatRequest } from '../../core/net/languageModel';
import { courseText } from './courseText';
import { eventLabel } from './eventTexts';
import type { PassageTimeline, PassageTimelineLeg, Range } from './passageTimeline';

const LANGUAGES = { en: 'English', fr: 'French' };

/** The language model's instructions for its remarks on a passage. */
export const timelineAnnotationSystemPrompt = (language: ContentLanguage) =>
  `You are a sailing weather analyst. You get the summary of a passage and add 2 to 4 short remarks to it: each one sentence, actionable, about these conditions. Examples of the kind wanted:
- Legs 2 and 3 are a fast reach: make miles there.
- The wind may die near the second waypoint: keep fuel for it.
- The strongest wind comes at night: reef before dark.
Use only the figures given. What is "unknown" isn't calm: never call it good. Never say that a passage is safe or that one can go.
Answer with the remarks alone, as a markdown list, only in ${LANGUAGES[language]}.`;

const range = (values: Range | null, unit: string, decimals = 0) =>
  values ? `${values.min.toFixed(decimals)} to ${values.max.toFixed(decimals)} ${unit}` : 'unknown';

const hours = (fromMs: number, toMs: number) => formatDaysHours((toMs - fromMs) / 3_600_000);

function legLine(leg: PassageTimelineLeg, names: readonly string[]): string {
  const { fromIndex, toIndex, distanceNm, coursesDeg, departureMs, arrivalMs } = leg;
  return [
    `Leg ${toIndex}: ${names[fromIndex]} → ${names[toIndex]}`,
    `${Math.round(distanceNm)} NM`,
    hours(departureMs, arrivalMs),
    courseText(coursesDeg, textsIn('en')),
    `wind ${range(leg.windKn, 'kts')}`,
    `waves ${range(leg.wavesM, 'm', 1)}`,
    `comfort at worst ${leg.comfort === null ? 'unknown' : `${leg.comfort.toFixed(1)}/10`}`,
    ...(leg.mark === 'unknown' ? ['not known all the way'] : []),
  ].join(', ');
}

/** The request for the language model's remarks on a passage. */
export function annotationRequest(
  timeline: PassageTimeline,
  names: readonly string[],
  language: ContentLanguage,
): LlmChatRequest {
  const { legs, events, departureMs, arrivalMs } = timeline;
  const t = textsIn('en');
  const totalNm = legs.reduce((sum, { distanceNm }) => sum + distanceNm, 0);
  const content = [
    `Departure: ${utcText(departureMs)} UTC`,
    ...legs.map((leg) => legLine(leg, names)),
    ...events
      .filter(({ type }) => type !== 'waypoint')
      .map((event) => `${utcText(event.timeMs)}: ${eventLabel(event, names, t, 'en')}`),
    `Total: ${Math.round(totalNm)} NM, ${hours(departureMs, arrivalMs)}`,
  ].join('\n');
  return {
    systemPrompt: timelineAnnotationSystemPrompt(language),
    messages: [{ role: 'user', content }],
    temperature: 0.5,
    maxTokens: 300,
  };
}
