/*
 * Turns an ensemble into a chat request for the language model. The statistics of all members are
 * condensed to a table with one row per period and a few extremes, to which the cached marine
 * forecast of the place is added if there is one. `ensembleBriefing` puts the question in front
 * and picks the system prompt in the same language. Nothing is sent or fetched here.
 */
import type { LatLng } from '../../../common/sphere';
import type { ContentLanguage } from '../../core/i18n/language';
import { pointForecastCache } from '../../core/net/forecastCache';
import type { LlmChatRequest } from '../../core/net/languageModel';
import {
  type EnsembleForecast,
  type EnsembleStatsRow,
  ensemblePercentiles,
  worstTimes,
} from './ensembleForecast';

/**
 * Seven hourly days make 168 times, but at most 28 rows. The periods are counted from the epoch,
 * so they start at 00, 06, 12 and 18 UTC.
 */
const EVERY_HOURS = 6;
const MARINE_DAYS = 5;
/**
 * A weaker current would be rounded to "0.0kts" at one decimal, as 0.04 is, so it is left out.
 */
const MIN_CURRENT_KN = 0.05;

/**
 * A median of 17.6 with percentiles 12.2 and 23.8 becomes "18kts (12-24)".
 */
const spreadText = (row: EnsembleStatsRow | null | undefined, unit: string) =>
  row ? `${row.median.toFixed(0)}${unit} (${row.p10.toFixed(0)}-${row.p90.toFixed(0)})` : '?';

/**
 * Times without statistics are skipped. If none is left, the result is -Infinity, which `figures`
 * prints as "?".
 */
const highest = (rows: readonly (EnsembleStatsRow | null)[], valueIn: (row: EnsembleStatsRow) => number) =>
  Math.max(...rows.flatMap((row) => (row ? valueIn(row) : [])));

/** The ensemble as a text table for the language model. */
export function formatEnsembleTable(forecast: EnsembleForecast, modelId: string): string {
  // The three lists have one entry for each time of the forecast, so the same index fits them all.
  // The cast restores the fixed length that `map` loses.
  const [wind, gust, pressure] = (['windSpeed', 'windGust', 'pressure'] as const).map((field) =>
    ensemblePercentiles(forecast, field),
  ) as [(EnsembleStatsRow | null)[], (EnsembleStatsRow | null)[], (EnsembleStatsRow | null)[]];
  // The wind alone picks the time of each row, so the gust and pressure beside it needn't be the
  // extremes of that period. The key figures below therefore search all times, not just these
  // rows.
  const rows = worstTimes(forecast, 'windSpeed', EVERY_HOURS).flatMap((i) => {
    const time = forecast.times[i] as number;
    if (!wind[i]) return [];
    // "2026-12-20T06:00:00.000Z" becomes "2026-12-20 06h".
    const hour = `${new Date(time).toISOString().slice(0, 13).replace('T', ' ')}h`;
    return [
      [hour, spreadText(wind[i], 'kts'), spreadText(gust[i], 'kts'), spreadText(pressure[i], 'hPa')].join(
        ' | ',
      ),
    ];
  });
  const figures = (value: number) => (Number.isFinite(value) ? value.toFixed(0) : '?');
  // The lowest pressure is found as the highest negated value: P10 of 1008 and 996 give -996, and
  // the outer minus turns it into 996.
  return [
    'Time(UTC) | Wind med/p10-p90 | Gust med/p10-p90 | Press med/p10-p90',
    '----------|------------------|------------------|------------------',
    ...rows,
    '',
    `Key: Max wind P90=${figures(highest(wind, (r) => r.p90))}kts, Max gust P90=${figures(highest(gust, (r) => r.p90))}kts`,
    `Min pressure P10=${figures(-highest(pressure, (r) => -r.p10))}hPa, Max wind spread=${figures(highest(wind, (r) => r.p90 - r.p10))}kts`,
    `Members: ${forecast.members.length}, Model: ${modelId}`,
  ].join('\n');
}

/** The daily waves and currents at a place as text; empty if no forecast is cached for it. */
function marineForecastText({ lat, lng }: LatLng): string {
  // The key holds the unrounded coordinates, so a forecast cached for a point close by isn't
  // found.
  const days = pointForecastCache.get(`${lat},${lng}`)?.marine.slice(0, MARINE_DAYS) ?? [];
  if (days.length === 0) return '';
  const lines = days.map((day) => {
    const { date, waveHeight, waveHeightMax, swellHeight, swellPeriod } = day;
    const { oceanCurrentVelocity: velocity, oceanCurrentDirection: direction } = day;
    const current =
      velocity !== null && velocity > MIN_CURRENT_KN
        ? `, current ${velocity.toFixed(1)}kts${direction === null ? '' : ` ${direction}°`}`
        : '';
    // Tests for null and undefined only, so a height of 0 is still written. The labels bring their
    // own separators.
    const part = (label: string, value: number | null | undefined, unit: string) =>
      value == null ? '' : `${label} ${value}${unit}`;
    return `- ${date}:${part(' waves', waveHeight, 'm')}${part(' max', waveHeightMax, 'm')}${part(', swell', swellHeight, 'm')}${part(', period', swellPeriod, 's')}${current}`;
  });
  // The caller appends this straight to the table, which ends without a line break, so the leading
  // one keeps the heading off the last row.
  return ['\nMarine forecast (same location):', ...lines].join('\n');
}

/**
 * The limits in both prompts are in knots, as is the table, so a change of unit has to be made in
 * both places.
 */
const SYSTEM: Record<ContentLanguage, string> = {
  en: `You are an expert maritime meteorologist specialising in ensemble forecast interpretation for offshore sailing.

Analyse the provided ensemble data and deliver a concise 4-6 sentence briefing:
1. **General trend**: wind and pressure evolution over the period
2. **Risks**: strong wind windows (>25kts), dangerous gusts (>35kts), rapid pressure drops
3. **Confidence**: when models diverge (high spread = uncertainty), when they converge (reliable window)
4. **Recommendation**: optimal departure window or precautions to take

Use **bold** for key action words (GO, WAIT, CAUTION).
Be direct and operational — no generalities.`,
  fr: `Tu es un météorologue maritime expert spécialisé dans l'interprétation des prévisions d'ensemble pour la navigation hauturière.

Analyse les données d'ensemble fournies et donne un briefing concis en 4-6 phrases :
1. **Tendance générale** : évolution vent et pression sur la période
2. **Risques** : fenêtres de vent fort (>25kts), rafales dangereuses (>35kts), chute de pression rapide
3. **Confiance** : quand les modèles divergent (spread élevé = incertitude), quand ils convergent (fenêtre fiable)
4. **Recommandation** : fenêtre de départ optimale ou précautions à prendre

Utilise **gras** pour les mots-clés importants (GO, ATTENTE, PRUDENCE).
Sois direct et opérationnel — pas de généralités.`,
};

/**
 * The sign becomes a letter: a longitude of -5.6 gives "5.60°W". Zero counts as north or east.
 */
const degrees = (value: number, [positive, negative]: readonly [string, string]) =>
  `${Math.abs(value).toFixed(2)}°${value >= 0 ? positive : negative}`;

const positionText = ({ lat, lng }: LatLng) => `${degrees(lat, ['N', 'S'])} ${degrees(lng, ['E', 'W'])}`;

/** The request to the language model to explain an ensemble. */
export function ensembleBriefing(
  forecast: EnsembleForecast,
  modelId: string,
  waypoint: LatLng & { name: string },
  language: ContentLanguage,
): LlmChatRequest {
  const place = `"${waypoint.name}" (${positionText(waypoint)})`;
  const question =
    language === 'fr'
      ? `Analyse les données d'ensemble pour le waypoint ${place} :`
      : `Analyse the ensemble data for waypoint ${place}:`;
  const content = `${question}\n\n${formatEnsembleTable(forecast, modelId)}${marineForecastText(waypoint)}`;
  return {
    systemPrompt: SYSTEM[language],
    messages: [{ role: 'user', content }],
    temperature: 0.4,
    maxTokens: 500,
  };
}
