import { maxBy } from '../../../common/maxBy';
import { utcMs } from '../../../common/utcTime';
import { formatNumber } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';
import { inBothLanguages, type TextLookup, textsIn } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import { seaName, seaState } from '../../core/i18n/weatherNames';
import { common } from '../../core/kit/texts';
import type { LlmChatRequest } from '../../core/net/languageModel';
import type { Passage } from '../../routing/passage/simulatePassage';
import type { AlertThresholds } from '../../weather/alertThresholds';
import { assessWeather } from '../../weather/assessWeather';
import type { WaveState } from '../../weather/passage/weatherGrid';
import { reachedLimits, shareOfDangerLimit } from '../../weather/reachedLimits';
import { comfortRating, waveEnergy, wavePeriodClass, wavePower, waveSpeedKn } from '../../weather/seaState';
import { type CycloneDay, cycloneDayLines } from '../danger/cycloneDays';
import type { SeaDay } from './seaDays';
import { seaRisks, seaTrend } from './seaStateTexts';

const SHORT_PERIOD_S = 6;
/** Lower waves are short everywhere, and harmless. */
const SHORT_FROM_M = 1.25;

/** Denominator of the steepest waves' steepness: 7 for "1/7". */
export const steepnessPart = ({ steepness }: SeaDay) => Math.round(1 / steepness);

/**
 * The day's risks as texts: cross sea, breaking waves, heights beyond the sailor's limits, a short period, and a gale of which the forecast
 * of the waves may not know.
 */
export function seaStateRisks(day: SeaDay, limits: AlertThresholds, t: TextLookup): string[] {
  const { sea, windKn, cross, isBreaking } = day;
  if (!sea) return [];
  const { height, period } = sea.value;
  const isHigh = reachedLimits({ wavesM: height }, limits).length > 0;
  const isGale = reachedLimits({ windKn }, limits).some(({ signal }) => signal === 'danger');
  const values = {
    angle: Math.round(cross.angle),
    height: inBothLanguages((language) => formatNumber(height, 1, language)),
    n: steepnessPart(day),
    sea: seaName(height),
    speed: Math.round(windKn ?? 0),
  };
  return [
    cross.risk === 'high' && seaRisks.crossHigh,
    cross.risk === 'moderate' && seaRisks.crossModerate,
    isBreaking && seaRisks.breaking,
    isHigh && seaRisks.high,
    isGale && !isHigh && seaRisks.wind,
    height >= SHORT_FROM_M && period && period < SHORT_PERIOD_S && seaRisks.shortPeriod,
  ].flatMap((text) => (text ? [t(text, values)] : []));
}

/**
 * The roughest sea that the boat meets on her passage, beyond the sailor's limits, steep or crossed, or with a gale, whose waves can be
 * missing in the forecast; null without any.
 */
export function roughestOnTheWay({ moments }: Pick<Passage, 'moments'>, limits: AlertThresholds) {
  const rough = moments.flatMap((moment) => {
    const { weather } = moment;
    const isGale = (weather.wind?.value.speed ?? 0) >= limits.windSpeedDanger;
    const sea = { ...weather, wind: isGale ? weather.wind : null, pressure: null };
    const beyondLimits = assessWeather([sea], limits);
    return beyondLimits ? [{ ...moment, ...beyondLimits }] : [];
  });
  const dangers = rough.filter(({ severity }) => severity === 'danger');
  return maxBy(
    dangers.length > 0 ? dangers : rough,
    ({ forecast: { windSpeed: windKn, waveHeight: wavesM } }) =>
      shareOfDangerLimit({ windKn, wavesM }, limits),
  );
}

export interface MarineTrendSummary {
  trend: 'improving' | 'deteriorating' | 'stable';
  bestDay: SeaDay | null;
  /** A line for each day with risks: "Fri 25 Dec: Moderate cross sea 72° · Very rough sea 4.2m" */
  risks: string[];
  summary: string;
}

/** Maximum difference in mean comfort between the first and the second half of the days that still counts as stable. */
const TREND_CHANGE = 8;

const meanComfort = (days: readonly { comfort: number }[]) =>
  days.reduce((sum, { comfort }) => sum + comfort, 0) / days.length;

/**
 * Sums up the coming days at a place in sentences. A day that isn't known throughout is never the best one. With a rough or
 * unknown sea elsewhere on the way (`isWayClear`) they don't say that there are no risks. Nor do they with a cyclone near the place, whose
 * days are never the best ones.
 */
export function summarizeMarineTrend(
  days: readonly SeaDay[],
  limits: AlertThresholds,
  language: ContentLanguage,
  isWayClear: boolean,
  cycloneDays: readonly CycloneDay[] = [],
): MarineTrendSummary {
  const t = textsIn(language);
  const name = ({ date }: SeaDay) => dayText(utcMs(`${date}T00:00`), language);
  const risksOfDays = days.map((day) => seaStateRisks(day, limits, t));
  // An Atlantic swell crosses the wind waves on most days: that is told for the day, but is no major risk.
  const moderateCount = days.filter(({ sea, cross }) => sea && cross.risk === 'moderate').length;
  const count = risksOfDays.flat().length - moderateCount;
  const risks = days.flatMap((day, i) =>
    risksOfDays[i]?.length ? [`${name(day)}${t(common.colon)} ${risksOfDays[i].join(' · ')}`] : [],
  );
  const knownDays = days.flatMap((day) => (day.comfort === null ? [] : [{ day, comfort: day.comfort }]));
  const hasCyclone = ({ date }: SeaDay) =>
    cycloneDays.some(({ day, risk }) => day === date && ['cyclone', 'cycloneLater'].includes(risk.reason));
  const best = maxBy(
    knownDays.filter(({ day }) => !hasCyclone(day)),
    ({ comfort }) => comfort,
  );
  const middle = Math.ceil(knownDays.length / 2);
  const laterDays = knownDays.slice(middle);
  const change = laterDays.length > 0 ? meanComfort(laterDays) - meanComfort(knownDays.slice(0, middle)) : 0;
  const trend = change > TREND_CHANGE ? 'improving' : change < -TREND_CHANGE ? 'deteriorating' : 'stable';
  const sentences = () => {
    if (days.every(({ sea }) => !sea)) return [t(seaTrend.nothing)];
    const unknownCount = days.length - knownDays.length;
    return [
      best &&
        t(knownDays.length > 1 ? seaTrend.trend : seaTrend.oneDay, {
          trend: t(seaTrend[trend]),
          n: knownDays.length,
          day: name(best.day),
          score: best.comfort,
          label: t(comfortRating(best.comfort).label),
        }),
      count > 0 && t(seaTrend.risks, { count }),
      count === 0 &&
        isWayClear &&
        cycloneDays.length === 0 &&
        days.every(({ isSure }) => isSure) &&
        t(seaTrend.noRisks),
      unknownCount > 0 && t(seaTrend.notKnown, { count: unknownCount }),
    ].filter((sentence) => typeof sentence === 'string');
  };
  return {
    trend,
    bestDay: best?.day ?? null,
    risks: [...risks, ...cycloneDayLines(cycloneDays, language)],
    summary: sentences().join(' '),
  };
}

const withUnit = (value: number | undefined, unit: string) =>
  value === undefined ? 'unknown' : `${Math.round(value)}${unit}`;

/** The prompt's line for wind waves or a swell; none without a height. */
const waveLine = (name: string, heightM?: number, periodS?: number, fromDeg?: number, suffix = '') =>
  heightM
    ? [
        `- ${name}: ${heightM.toFixed(1)}m, period ${withUnit(periodS, 's')}, dir ${withUnit(fromDeg, '°')}${suffix}`,
      ]
    : [];

/** The prompt's lines for one day's sea. */
function seaLines(sea: WaveState): string[] {
  const t = textsIn('en');
  const { height, period, swellPeriod } = sea;
  const { state, label } = seaState(height);
  const periodText =
    period === undefined ? 'unknown' : `${Math.round(period)}s (${t(wavePeriodClass(period))})`;
  const speed = swellPeriod ? `, speed ${waveSpeedKn(swellPeriod)}kts` : '';
  return [
    `- Total sea: ${height.toFixed(1)}m (SS${state} ${t(label)}), period ${periodText}`,
    ...waveLine('Wind waves', sea.windWaveHeight, sea.windWavePeriod, sea.windWaveDirection),
    ...waveLine('Primary swell', sea.swellHeight, swellPeriod, sea.swellDirection, speed),
    ...waveLine('Secondary swell', sea.swell2Height, sea.swell2Period, sea.swell2Direction),
    ...(period ? [`- Energy: ${waveEnergy(height)} kJ/m², Power: ${wavePower(height, period)} kW/m`] : []),
  ];
}

/** The days' figures for the language model's prompt. */
export function buildSeaStatePromptContext(
  days: readonly SeaDay[],
  waypointName: string,
  limits: AlertThresholds,
): string {
  const t = textsIn('en');
  const daySections = days.map((day) => {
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
            `- Ocean current: ${current.value.velocity.toFixed(1)} kts, towards ${Math.round(current.value.direction)}°`,
          ]
        : []),
    ].join('\n');
  });
  return [`## Sea state forecast at ${waypointName}`, ...daySections].join('\n\n');
}

/** The request for the language model to explain the coming days. */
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
