import { formatNumber } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';
import { defineTexts, textsIn } from '../../core/i18n/texts';
import { isLlmReachable, writeText } from '../../core/net/languageModel';
import type { CrossingStats, PolarComparison } from './crossingStats';
import type { CrossingSummary } from './useCrossingSummaries';

/** "5.2 kts, max: 7.1 kts": the second only when a speed was logged. */
const speeds = ({ avgSpeedKts, maxSpeedKts }: CrossingStats) =>
  `${avgSpeedKts.toFixed(1)} kts${maxSpeedKts > 0 ? `, max: ${maxSpeedKts.toFixed(1)} kts` : ''}`;

const winds = ({ avgWindSpeed, maxWindSpeed }: CrossingStats) =>
  avgWindSpeed !== null &&
  maxWindSpeed !== null &&
  `Wind: avg ${avgWindSpeed.toFixed(0)} kts, max ${maxWindSpeed.toFixed(0)} kts`;

const pressures = ({ pressureRange }: CrossingStats) =>
  pressureRange && `${pressureRange.min.toFixed(0)}-${pressureRange.max.toFixed(0)} hPa`;

const efficiency = (comparison: PolarComparison | null) =>
  comparison &&
  `Polar efficiency: ${comparison.avgEfficiency.toFixed(0)}% (${comparison.samplesUsed} samples)`;

const words = defineTexts({
  nothing: ['No logbook entries to summarize.', 'Aucune entrée du journal à résumer.'],
  crossing: [
    'Crossing of {{nm}} nm completed in {{hours}} hours',
    'Traversée de {{nm}} nm en {{hours}} heures',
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

/** What is kept where no language model answers. It is kept in English; `keptReport` gives it to the sailor. */
export function formatCrossingSummary(
  stats: CrossingStats,
  comparison: PolarComparison | null,
  language: ContentLanguage = 'en',
): string {
  const t = textsIn(language);
  if (stats.entryCount === 0) return t(words.nothing);
  const { avgSpeedKts, maxSpeedKts, avgWindSpeed, maxWindSpeed, pressureRange } = stats;
  const tenths = (value: number) => formatNumber(value, 1, language);
  const speeds = { average: tenths(avgSpeedKts), max: tenths(maxSpeedKts) };
  return [
    t(words.crossing, { nm: tenths(stats.totalDistanceNm), hours: tenths(stats.durationHours) }),
    t(maxSpeedKts > 0 ? words.speeds : words.speed, speeds),
    avgWindSpeed !== null &&
      maxWindSpeed !== null &&
      t(words.wind, { average: Math.round(avgWindSpeed), max: Math.round(maxWindSpeed) }),
    pressureRange &&
      t(words.pressure, { min: Math.round(pressureRange.min), max: Math.round(pressureRange.max) }),
    comparison &&
      t(words.efficiency, {
        percent: Math.round(comparison.avgEfficiency),
        count: comparison.samplesUsed,
      }),
  ]
    .flatMap((sentence) => (sentence ? `${sentence}.` : []))
    .join(' ');
}

/** The figures in words follow the window's language; a model's report stays as it was written. */
export const keptReport = (
  { stats, polarComparison, narrative }: Pick<CrossingSummary, 'stats' | 'polarComparison' | 'narrative'>,
  language: ContentLanguage,
): string =>
  narrative === formatCrossingSummary(stats, polarComparison)
    ? formatCrossingSummary(stats, polarComparison, language)
    : narrative;

function systemPrompt(
  stats: CrossingStats,
  comparison: PolarComparison | null,
  language: ContentLanguage,
): string {
  const { predominantWindDir } = stats;
  const pressure = pressures(stats);
  return [
    'You are Brivanta, generating a concise sailing crossing summary report.',
    '',
    '## Crossing Data',
    `Distance: ${stats.totalDistanceNm.toFixed(1)} nm`,
    `Duration: ${stats.durationHours.toFixed(1)} hours`,
    `Avg speed: ${speeds(stats)}`,
    winds(stats) || 'Wind: not measured on board',
    predominantWindDir !== null && `Predominant wind: ${predominantWindDir.toFixed(0)}°`,
    pressure && `Pressure: ${pressure}`,
    efficiency(comparison),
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
 * Tells the report as it grows. Where no model answers, or one fails half-way, the figures in words take its place.
 * Rejects when cancelled.
 */
export async function streamCrossingReport(
  stats: CrossingStats,
  comparison: PolarComparison | null,
  language: ContentLanguage,
  signal: AbortSignal,
  tell: (text: string) => void,
): Promise<void> {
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
      tell,
    ));
  signal.throwIfAborted();
  if (!isWritten) tell(formatCrossingSummary(stats, comparison));
}
