/*
 * Produces a crossing's report, either written by a language model from a prompt of figures or put
 * together from fixed sentences. `streamCrossingReport` tries the model and falls back on
 * `formatCrossingSummary`, whose English output is what gets stored. When a report is displayed,
 * `crossingReport` builds those English sentences again from the stored figures and compares:
 * equal text is translated, different text is shown unchanged. This works only as long as the same
 * figures give exactly the same sentences.
 */
import { formatNumber } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';
import { defineTexts, textsIn } from '../../core/i18n/texts';
import { isLlmReachable, writeText } from '../../core/net/languageModel';
import type { CrossingStats, PolarComparison } from './crossingStats';
import type { CrossingSummary } from './useCrossingSummaries';

/** Returns "5.2 kts, max: 7.1 kts", without the maximum if no speed was logged. */
const speedText = ({ avgSpeedKts, maxSpeedKts }: CrossingStats) =>
  `${avgSpeedKts.toFixed(1)} kts${maxSpeedKts > 0 ? `, max: ${maxSpeedKts.toFixed(1)} kts` : ''}`;

/**
 * Gives false without measured wind, which lets the prompt put its own line in place with `||`.
 */
const windText = ({ avgWindSpeed, maxWindSpeed }: CrossingStats) =>
  avgWindSpeed !== null &&
  maxWindSpeed !== null &&
  `Wind: avg ${avgWindSpeed.toFixed(0)} kts, max ${maxWindSpeed.toFixed(0)} kts`;

const pressureText = ({ pressureRange }: CrossingStats) =>
  pressureRange && `${pressureRange.min.toFixed(0)}-${pressureRange.max.toFixed(0)} hPa`;

/**
 * An efficiency of 84.6 from 2 samples gives "Polar efficiency: 85% (2 samples)". Null stays null,
 * and the prompt drops the line.
 */
const efficiencyText = (comparison: PolarComparison | null) =>
  comparison &&
  `Polar efficiency: ${comparison.avgEfficiency.toFixed(0)}% (${comparison.samplesUsed} samples)`;

/**
 * English first, then French. The English wording also serves to recognise stored reports: after a
 * change to it, reports stored earlier no longer match and stay in English for French readers.
 */
const summaryTexts = defineTexts({
  nothing: ['No logbook entries to summarize.', 'Aucune entrée du journal à résumer.'],
  crossing: [
    'Crossing of {{nm}} NM completed in {{hours}} hours',
    'Traversée de {{nm}} NM en {{hours}} heures',
  ],
  speed: ['Average speed: {{average}} kts', 'Vitesse moyenne : {{average}} kts'],
  speeds: [
    'Average speed: {{average}} kts, max: {{max}} kts',
    'Vitesse moyenne : {{average}} kts, maximale : {{max}} kts',
  ],
  wind: [
    'Wind: avg {{average}} kts, max {{max}} kts',
    'Vent : {{average}} kts en moyenne, {{max}} kts au plus fort',
  ],
  pressure: ['Pressure range: {{min}}-{{max}} hPa', 'Pression : de {{min}} à {{max}} hPa'],
  efficiency: [
    'Polar efficiency: {{percent}}% ({{count}} samples)',
    'Rendement sur la polaire : {{percent}} % ({{count}} mesures)',
  ],
});

/**
 * Returns the crossing's figures as sentences, which are its report if there is no language model. Stored in English:
 * `crossingReport` translates them.
 */
export function formatCrossingSummary(
  stats: CrossingStats,
  comparison: PolarComparison | null,
  language: ContentLanguage = 'en',
): string {
  const t = textsIn(language);
  // Without this, an empty crossing would be described as 0.0 NM completed in 0.0 hours.
  if (stats.entryCount === 0) return t(summaryTexts.nothing);
  const { avgSpeedKts, maxSpeedKts, avgWindSpeed, maxWindSpeed, pressureRange } = stats;
  // The language is passed on explicitly, since the stored English text must not vary with the
  // language of the interface. 12 becomes "12.0" in English and "12,0" in French.
  const oneDecimal = (value: number) => formatNumber(value, 1, language);
  const speeds = { average: oneDecimal(avgSpeedKts), max: oneDecimal(maxSpeedKts) };
  // Figures that weren't logged leave false or null in the array. `flatMap` drops those and ends
  // each remaining sentence with a full stop, which is why the texts have none themselves, apart
  // from `nothing`, which is returned before.
  return [
    t(summaryTexts.crossing, {
      nm: oneDecimal(stats.totalDistanceNm),
      hours: oneDecimal(stats.durationHours),
    }),
    t(maxSpeedKts > 0 ? summaryTexts.speeds : summaryTexts.speed, speeds),
    avgWindSpeed !== null &&
      maxWindSpeed !== null &&
      t(summaryTexts.wind, { average: Math.round(avgWindSpeed), max: Math.round(maxWindSpeed) }),
    pressureRange &&
      t(summaryTexts.pressure, { min: Math.round(pressureRange.min), max: Math.round(pressureRange.max) }),
    comparison &&
      t(summaryTexts.efficiency, {
        percent: Math.round(comparison.avgEfficiency),
        count: comparison.samplesUsed,
      }),
  ]
    .flatMap((sentence) => (sentence ? `${sentence}.` : []))
    .join(' ');
}

/** Returns a stored report. One made of figures is translated, one by a language model stays as it was written. */
export const crossingReport = (
  { stats, polarComparison, narrative }: Pick<CrossingSummary, 'stats' | 'polarComparison' | 'narrative'>,
  language: ContentLanguage,
): string =>
  narrative === formatCrossingSummary(stats, polarComparison)
    ? formatCrossingSummary(stats, polarComparison, language)
    : narrative;

/**
 * The figures are given in English with a decimal point whatever the language; only the last line
 * of the prompt sets the language of the answer.
 */
function systemPrompt(
  stats: CrossingStats,
  comparison: PolarComparison | null,
  language: ContentLanguage,
): string {
  const { predominantWindDir } = stats;
  const pressure = pressureText(stats);
  // The filter tests for strings, not for truthiness: the empty strings are blank lines between
  // the parts and must stay, while false and null stand for missing figures. The wind direction is
  // compared with null because 0° is a valid direction, north.
  return [
    'You are Brivanta, generating a concise sailing crossing summary report.',
    '',
    '## Crossing Data',
    `Distance: ${stats.totalDistanceNm.toFixed(1)} NM`,
    `Duration: ${stats.durationHours.toFixed(1)} hours`,
    `Avg speed: ${speedText(stats)}`,
    windText(stats) || 'Wind: not measured on board',
    predominantWindDir !== null && `Predominant wind: ${predominantWindDir.toFixed(0)}°`,
    pressure && `Pressure: ${pressure}`,
    efficiencyText(comparison),
    `Entries: ${stats.entryCount}`,
    `Period: ${stats.startTime} to ${stats.endTime}`,
    '',
    'Write a brief narrative report of 100 to 150 words in four numbered points:',
    '1. Overview: distance, duration, conditions',
    '2. Weather encountered',
    '3. Performance against the polars, if available',
    '4. Notable observations',
    'Use markdown formatting. Be factual and concise.',
    `IMPORTANT: Answer entirely in ${language === 'fr' ? 'French' : 'English'}.`,
  ]
    .filter((line) => typeof line === 'string')
    .join('\n');
}

/**
 * Streams the language model's report to `onText`, each time the whole text so far. Without a model, or if it fails, the
 * sentences of `formatCrossingSummary` replace it. Rejects if aborted.
 */
export async function streamCrossingReport(
  stats: CrossingStats,
  comparison: PolarComparison | null,
  language: ContentLanguage,
  signal: AbortSignal,
  onText: (text: string) => void,
): Promise<void> {
  // Both steps must succeed. If no model is reachable, `writeText` isn't called at all.
  const isWritten =
    (await isLlmReachable()) &&
    (await writeText(
      {
        systemPrompt: systemPrompt(stats, comparison, language),
        messages: [{ role: 'user', content: 'Generate crossing report.' }],
        temperature: 0.3,
        maxTokens: 500,
        signal,
      },
      onText,
    ));
  // Stands before the fallback, so that an aborted call rejects and doesn't send the figures to
  // `onText`.
  signal.throwIfAborted();
  // English on purpose, although `language` is known: `crossingReport` recognises only the English
  // sentences. The call also replaces any partial text that a failed model has already sent.
  if (!isWritten) onText(formatCrossingSummary(stats, comparison));
}
