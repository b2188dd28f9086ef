import type { ContentLanguage } from '../../core/i18n/language';
import { isLlmReachable, writeText } from '../../core/net/languageModel';
import type { CrossingStats, PolarComparison } from './crossingStats';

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

/** What stands where no language model answers. */
export function formatCrossingSummary(stats: CrossingStats, comparison: PolarComparison | null): string {
  if (stats.entryCount === 0) return 'No logbook entries to summarize.';
  const pressure = pressures(stats);
  return [
    `Crossing of ${stats.totalDistanceNm.toFixed(1)} nm completed in ${stats.durationHours.toFixed(1)} hours`,
    `Average speed: ${speeds(stats)}`,
    winds(stats),
    pressure && `Pressure range: ${pressure}`,
    efficiency(comparison),
  ]
    .flatMap((sentence) => (sentence ? `${sentence}.` : []))
    .join(' ');
}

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
