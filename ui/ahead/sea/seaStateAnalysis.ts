import { utcMs } from '../../../common/utcTime';
import type { ContentLanguage } from '../../core/i18n/language';
import { type TextLookup, textsIn } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import { common } from '../../core/kit/texts';
import type { LlmChatRequest } from '../../core/net/languageModel';
import type { AlertThresholds } from '../../weather/alertThresholds';
import type { WaveState } from '../../weather/passage/weatherGrid';
import { reachedLimits } from '../../weather/reachedLimits';
import {
  comfortRating,
  seaState,
  swellGroupSpeedKn,
  waveEnergy,
  wavePeriodClass,
  wavePower,
} from '../../weather/seaState';
import type { SeaDay } from './seaDays';
import { seaRisks, seaTrend } from './seaStateTexts';

const SHORT_S = 6;

/** How steep the steepest waves are: 7 of "1/7". */
export const steepnessPart = ({ steepness }: SeaDay) => Math.round(1 / steepness);

/** What to beware of on a day, in words. */
export function seaStateRisks(day: SeaDay, limits: AlertThresholds, t: TextLookup): string[] {
  const { sea, cross, isBreaking } = day;
  if (!sea) return [];
  const { height, period } = sea.value;
  const [passed] = reachedLimits({ wavesM: height }, limits);
  const values = { angle: Math.round(cross.angle), height, n: steepnessPart(day) };
  return [
    cross.risk === 'high' && seaRisks.crossHigh,
    cross.risk === 'moderate' && seaRisks.crossModerate,
    isBreaking && seaRisks.breaking,
    passed && (passed.signal === 'danger' ? seaRisks.rough : seaRisks.moderate),
    period !== undefined && period > 0 && period < SHORT_S && seaRisks.shortPeriod,
  ].flatMap((text) => (text ? [t(text, values)] : []));
}

export interface MarineTrendSummary {
  trend: 'improving' | 'deteriorating' | 'stable';
  bestDay: SeaDay | null;
  /** Of each day that has any: "Fri 25 Dec: Moderate cross sea 72° · Rough seas 4.2m" */
  risks: string[];
  summary: string;
}

const CHANGE = 8;
const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;

/** The coming days in plain sentences. A day that isn't known throughout is never the best one. */
export function summarizeMarineTrend(
  days: readonly SeaDay[],
  limits: AlertThresholds,
  language: ContentLanguage,
): MarineTrendSummary {
  const t = textsIn(language);
  const name = ({ date }: SeaDay) => dayText(utcMs(`${date}T00:00`), language);
  const risksOfDays = days.map((day) => seaStateRisks(day, limits, t));
  const count = risksOfDays.flat().length;
  const risks = days.flatMap((day, i) =>
    risksOfDays[i]?.length ? [`${name(day)}${t(common.colon)} ${risksOfDays[i].join(' · ')}`] : [],
  );
  const known = days.flatMap((day) => (day.comfort === null ? [] : [{ day, comfort: day.comfort }]));
  const best = known.reduce<(typeof known)[0] | null>(
    (most, next) => (most && most.comfort >= next.comfort ? most : next),
    null,
  );
  const half = Math.ceil(known.length / 2);
  const [before, after] = [known.slice(0, half), known.slice(half)].map((some) =>
    some.map(({ comfort }) => comfort),
  ) as [number[], number[]];
  const change = after.length > 0 ? mean(after) - mean(before) : 0;
  const trend = change > CHANGE ? 'improving' : change < -CHANGE ? 'deteriorating' : 'stable';
  const sentences = () => {
    if (days.every(({ sea }) => !sea)) return [t(seaTrend.nothing)];
    const unknown = days.length - known.length;
    return [
      best &&
        t(known.length > 1 ? seaTrend.trend : seaTrend.oneDay, {
          trend: t(seaTrend[trend]),
          n: known.length,
          day: name(best.day),
          score: best.comfort,
          label: t(comfortRating(best.comfort).label),
        }),
      count > 0 && t(seaTrend.risks, { count }),
      count === 0 && days.every(({ isSure }) => isSure) && t(seaTrend.noRisks),
      unknown > 0 && t(seaTrend.notKnown, { count: unknown }),
    ].filter((sentence) => typeof sentence === 'string');
  };
  return { trend, bestDay: best?.day ?? null, risks, summary: sentences().join(' ') };
}

const part = (name: string, heightM?: number, periodS?: number, fromDeg?: number, end = '') =>
  heightM
    ? [`- ${name}: ${heightM.toFixed(1)}m, period ${said(periodS, 's')}, dir ${said(fromDeg, '°')}${end}`]
    : [];
const said = (value: number | undefined, unit: string) =>
  value === undefined ? 'unknown' : `${Math.round(value)}${unit}`;

function seaLines(sea: WaveState): string[] {
  const t = textsIn('en');
  const { height, period, swellPeriod } = sea;
  const { state, label } = seaState(height);
  const periodText =
    period === undefined ? 'unknown' : `${Math.round(period)}s (${t(wavePeriodClass(period))})`;
  const speed = swellPeriod ? `, speed ${swellGroupSpeedKn(swellPeriod)}kn` : '';
  return [
    `- Total sea: ${height.toFixed(1)}m (SS${state} ${t(label)}), period ${periodText}`,
    ...part('Wind waves', sea.windWaveHeight, sea.windWavePeriod, sea.windWaveDirection),
    ...part('Primary swell', sea.swellHeight, swellPeriod, sea.swellDirection, speed),
    ...part('Secondary swell', sea.swell2Height, sea.swell2Period, sea.swell2Direction),
    ...(period ? [`- Energy: ${waveEnergy(height)} kJ/m², Power: ${wavePower(height, period)} kW/m`] : []),
  ];
}

/** What the language model is told of the days. */
export function buildSeaStatePromptContext(
  days: readonly SeaDay[],
  waypointName: string,
  limits: AlertThresholds,
): string {
  const t = textsIn('en');
  const blocks = days.map((day) => {
    const { date, sea, comfort, knownHours, hours, current } = day;
    if (!sea) return `### ${date}\n- UNKNOWN: no forecast`;
    const rating = comfort === null ? 'unknown' : `${comfort}/100 (${t(comfortRating(comfort).label)})`;
    return [
      `### ${date}`,
      ...(knownHours < hours ? [`- Known for ${knownHours} of ${hours} hours only`] : []),
      ...seaLines(sea.value),
      `- Comfort: ${rating}`,
      ...seaStateRisks(day, limits, t).map((risk) => `- ⚠️ ${risk}`),
      ...(current
        ? [
            `- Ocean current: ${current.value.velocity.toFixed(1)} kn, towards ${Math.round(current.value.direction)}°`,
          ]
        : []),
    ].join('\n');
  });
  return [`## Sea state forecast at ${waypointName}`, ...blocks].join('\n\n');
}

export const seaStateRequest = (
  context: string,
  language: ContentLanguage,
  today: string,
): LlmChatRequest => ({
  systemPrompt: `You are Brivanta Sea State Analyst, an expert physical oceanographer and sailing meteorologist.

${context}

## Your task
Write a concise briefing for sailors in five numbered points:
1. What the sea feels like in practical terms, and how the boat will behave
2. Swell against wind waves: how they interact
3. Risks: cross sea, breaking waves, short-period chop, discomfort
4. The most comfortable days
5. The trend: improving, stable or deteriorating
Use only the data given. What is unknown isn't calm: say that it is unknown. Never say that it is safe to go.
Under 180 words, markdown bold for key terms, practical and actionable.
IMPORTANT: Answer entirely in ${language === 'fr' ? 'French' : 'English'}.`,
  messages: [{ role: 'user', content: `Analyze sea state. Today: ${today}` }],
  temperature: 0.3,
  maxTokens: 800,
});
