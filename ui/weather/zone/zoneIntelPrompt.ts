/*
 * Writes a zone's data as plain lines and wraps them in the instructions for the language model.
 * `zoneSystemPrompt` is the entry; it calls `buildZonePromptContext`, which joins the blocks for
 * climate, scores, forecast, anomalies and harbours. The forecast, anomaly and harbour blocks
 * return a list of lines that is empty when there is nothing to tell, so that their headings
 * vanish too. Unknown values are left out rather than written as null, which the model could
 * repeat or misread.
 */
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import type { DailyMarine, DailyWind, ForecastPoint } from '../../core/net/forecastPoint';
import type { OceanZone } from '../../geo/climate/oceanZones';
import { cycloneBasinAt } from '../../geo/climate/stormSeasons';
import type { MonthScore, ZoneMonth } from '../../geo/climate/zoneMonth';
import type { NearbyPoi } from '../../harbours/pilot/nearbyPois';
import type { WeatherAnomaly } from '../anomalies/anomalies';
import { weekAhead } from './weekAhead';

/** The data of a briefing. */
export interface ZoneIntelData {
  /**
   * Its position decides the cyclone basin, and its own `bestMonths` are listed apart from the
   * scores.
   */
  zone: OceanZone;
  monthlyData: ZoneMonth;
  forecast: ForecastPoint | null;
  /** Anomalies of the coming days, the worst first. */
  anomalies: WeatherAnomaly[];
  /** Ports, marinas and anchorages, the nearest first. */
  nearbyPOIs: NearbyPoi[];
  /** Best first. */
  bestMonthsAnalysis: MonthScore[];
}

/**
 * Cuts the marine days only. `weekAhead` has its own limit of 7 for the wind, and the heading
 * names 7 as well, so the three must change together.
 */
const FORECAST_DAYS = 7;

/** Joins the parts that are texts, and leaves out `false` and `null`. */
const joined = (parts: readonly (string | false | null)[], separator: string) =>
  parts.filter((part) => typeof part === 'string').join(separator);

function windLine(day: DailyWind): string {
  const gusts = day.maxWindGust === null ? '' : ` (gusts ${Math.round(day.maxWindGust)}kts)`;
  const wind = `wind up to ${Math.round(day.maxWindSpeed)}kts${gusts}`;
  // Becomes `false` when unknown, which `joined` drops together with its comma.
  const pressure = day.avgPressure !== null && `pressure ${Math.round(day.avgPressure)}hPa`;
  return `- ${day.date}: ${joined([wind, pressure], ', ')}`;
}

function seaLine(day: DailyMarine): string {
  const { waveHeight, waveHeightMax, wavePeriod, swellHeight, seaLevelHeight: level } = day;
  // With 1.8 m, a maximum of 2.2 m and no period this gives "waves 1.8m (max 2.2m)".
  const waves = joined(
    [
      waveHeight !== null && `waves ${waveHeight}m`,
      waveHeightMax !== null && `(max ${waveHeightMax}m)`,
      wavePeriod !== null && `(period ${wavePeriod}s)`,
    ],
    ' ',
  );
  // An unknown speed counts as 0 and so falls under the limit below.
  const current = day.oceanCurrentVelocity ?? 0;
  const towards = day.oceanCurrentDirection === null ? '' : ` ${day.oceanCurrentDirection}°`;
  // If no wave value is known, `waves` is an empty string, which `joined` would keep as a stray
  // comma; hence the `null`. Small values are left out as noise: a current of 0.04 would read as
  // 0.0. A level of 0.2 becomes "+0.2m", while -0.2 brings its own sign.
  const parts = [
    waves || null,
    swellHeight !== null && `swell ${swellHeight}m`,
    current > 0.05 && `current ${current.toFixed(1)}kts${towards}`,
    level !== null && Math.abs(level) > 0.1 && `sea level ${level > 0 ? '+' : ''}${level.toFixed(1)}m`,
  ];
  return `- ${day.date}: ${joined(parts, ', ')}`;
}

function forecastLines({ forecast }: ZoneIntelData): string[] {
  if (!forecast || forecast.days.length === 0) return [];
  const seas = forecast.marine.slice(0, FORECAST_DAYS).map(seaLine);
  // The empty string at the end becomes a blank line before the next block once all lines are
  // joined.
  return [
    '### 7-Day Forecast',
    ...weekAhead(forecast).flatMap(({ wind }) => (wind ? windLine(wind) : [])),
    ...(seas.length > 0 ? ['', '### Marine Forecast', ...seas] : []),
    '',
  ];
}

function anomalyLines({ anomalies }: ZoneIntelData): string[] {
  if (anomalies.length === 0) return [];
  // The data is in English whatever the language of the answer, which the last line of the prompt
  // sets.
  const t = textsIn('en');
  const lines = anomalies.map(
    ({ severity, type, title, time }) => `- [${severity}] ${type}: ${t(title)} (${time})`,
  );
  return ['### Weather Anomalies Detected', ...lines, ''];
}

const MAX_POIS = 15;

function harbourLines({ nearbyPOIs }: ZoneIntelData): string[] {
  // Cut before grouping, so a type whose nearest place is the 16th does not appear at all.
  const nearest = nearbyPOIs.slice(0, MAX_POIS);
  // A `Set` keeps the order of insertion, so the types follow their nearest place. A marina at 2
  // NM, a port at 5 and a marina at 7 give the marinas with 2 and 7, then the port.
  const types = [...new Set(nearest.map(({ poi }) => poi.type))];
  const lines = types.map((type) => {
    const ofType = nearest.filter(({ poi }) => poi.type === type);
    return `**${type}**: ${ofType.map(({ poi, distanceNm }) => `${poi.name} (${distanceNm}NM)`).join(', ')}`;
  });
  return lines.length > 0 ? ['### Nearby POIs', ...lines, ''] : [];
}

/** The zone's data as text for the language model. */
export function buildZonePromptContext(data: ZoneIntelData, month: number): string {
  const { zone, monthlyData: climate } = data;
  // Uses the month asked for, as does the "current" mark among the scores, while the climate
  // figures come from the record in `data`.
  const basin = cycloneBasinAt(zone.lat, zone.lng, month);
  const rose = climate.windRose.map((s) => `${s.direction} ${s.percent}%/${s.avgSpeed}kts`);
  // The sign of a coordinate becomes a letter: a longitude of -70 is written as 70°W, and 0 counts
  // as N or E.
  return [
    `## Zone: ${zone.name}`,
    `Center: ${Math.abs(zone.lat)}°${zone.lat >= 0 ? 'N' : 'S'}, ${Math.abs(zone.lng)}°${zone.lng >= 0 ? 'E' : 'W'}`,
    `Analysis month: ${month}`,
    '',
    '### Climate (Pilot Charts)',
    `- Wind: ${climate.windDirection}° at ${climate.windSpeed} kts`,
    `- Waves: ${climate.waveHeight}m average`,
    `- Calms: ${climate.calmsPercent}%`,
    `- Gales (Beaufort 7+): ${climate.galesPercent}%`,
    `- Current: ${climate.currentDirection}° at ${climate.currentSpeed} kts`,
    ...(rose.length > 0 ? [`- Wind rose: ${rose.join(', ')}`] : []),
    ...(basin ? [`- Cyclone season: ${basin}`] : []),
    `- Best months: ${zone.bestMonths.join(', ')}`,
    '',
    '### Monthly Scores',
    ...data.bestMonthsAnalysis.map(
      (scored) => `- Month ${scored.month}: ${scored.score}/100${scored.month === month ? ' ← current' : ''}`,
    ),
    '',
    ...forecastLines(data),
    ...anomalyLines(data),
    ...harbourLines(data),
  ].join('\n');
}

/**
 * A further content language needs its headings here and its name in the last line of the prompt,
 * where anything but `fr` is called English.
 */
const HEADINGS = {
  en: {
    climate: 'Climate',
    dangers: 'Dangers',
    bestWindow: 'Best window',
    trend: 'Recent trend',
    nearby: 'Nearby POIs',
    advice: 'Recommendation',
  },
  fr: {
    climate: 'Synthèse climatique',
    dangers: 'Dangers',
    bestWindow: 'Fenêtre optimale',
    trend: 'Tendance récente',
    nearby: 'POIs proches',
    advice: 'Recommandation',
  },
};

/** The system prompt for a zone's briefing, with its data. */
export function zoneSystemPrompt(data: ZoneIntelData, month: number, language: ContentLanguage): string {
  const headings = HEADINGS[language];
  // The data comes before the task because the fifth point lets the model name only the harbours
  // "listed above".
  return `You are Brivanta Zone Intelligence Analyst, an expert oceanographer and offshore sailing meteorologist.

${buildZonePromptContext(data, month)}

## Your task
Produce a comprehensive zone intelligence briefing for sailors planning to cross or anchor in this area. Structure your response as:

1. **${headings.climate}** — typical conditions this month based on pilot charts + current forecast convergence
2. **${headings.dangers}** — known hazards, gale risk, strong currents
3. **${headings.bestWindow}** — best time to cross this zone (multi-month analysis), and best window in current forecast
4. **${headings.trend}** — 7-day forecast trend (improving/stable/deteriorating)
5. **${headings.nearby}** — nearest ports, anchorages, marinas with distances (for contingency planning); name only those listed above
6. **${headings.advice}** — practical go/wait/caution advice for this month

Keep it under 300 words. Use markdown bold for key terms. Be practical, concise, and actionable.
IMPORTANT: Answer entirely in ${language === 'fr' ? 'French' : 'English'}.`;
}
