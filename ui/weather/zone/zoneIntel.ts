/*
 * Turns the climate, forecast, anomalies and harbours of an ocean zone into a briefing, sent as a
 * stream of events. `streamZoneIntel` leads: it gathers the data, prepares a summary from it
 * without a language model, and then asks the model with the same data as its prompt. The summary
 * is sent only if the model cannot be reached, fails or returns no text. Cancelling comes out as
 * an exception, which the caller tells from a real failure by its signal. Alert thresholds and
 * loaded weather are read from shared state during the run, not passed in.
 */
import { compass8 } from '../../../common/compass';
import { utcDate } from '../../../common/utcTime';
import { formatLetters } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';
import { MONTHS_ABBR } from '../../core/i18n/months';
import { type Text, textsIn } from '../../core/i18n/texts';
import { seaName } from '../../core/i18n/weatherNames';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import { isLlmReachable, streamChatCompletion } from '../../core/net/languageModel';
import { fetchPointForecast } from '../../core/net/pointForecast';
import type { OceanZone } from '../../geo/climate/oceanZones';
import { cycloneBasinAt, cycloneSeason } from '../../geo/climate/stormSeasons';
import { offlineSummary as texts } from '../../geo/climate/texts';
import { rankMonthsByScore, type ZoneMonth } from '../../geo/climate/zoneMonth';
import { nearbySeaSeekPOIs } from '../../harbours/pilot/nearbyPois';
import { useAlertThresholds } from '../alertThresholds';
import { anomaliesAt } from '../anomalies/anomalies';
import { getLoadedWeather } from '../at/getLoadedWeather';
import { loadedWeatherForWarnings } from '../at/weatherAt';
import { weekAhead } from './weekAhead';
import { type ZoneIntelData, zoneSystemPrompt } from './zoneIntelPrompt';

/** The texts of a briefing without a language model. */
export interface OfflineZoneSummary {
  climateSummary: string;
  /**
   * The climate's dangers first, then up to three titles of anomalies. Empty if there are none.
   */
  dangers: string[];
  /**
   * The three best months with their scores, as "Jan (89), Fév (88), Mar (87)".
   */
  bestWindow: string;
  recentTrend: string;
  poisSummary: string;
}

/** An event of `streamZoneIntel`: its present step, or a part of the briefing. */
export type ZoneIntelEvent =
  /** While `checking` it finds out whether the language model can be reached. */
  | { type: 'status'; data: 'gathering' | 'checking' | 'analyzing' }
  | { type: 'data'; data: ZoneIntelData }
  | { type: 'text'; data: string }
  | { type: 'offline'; data: OfflineZoneSummary };

const NEARBY_NM = 100;

/** Collects all data for a briefing. Throws when cancelled. */
export async function gatherZoneIntel(
  zone: OceanZone,
  month: number,
  signal: AbortSignal,
): Promise<ZoneIntelData> {
  // A month without a record of its own falls back to the first one, so `monthlyData.month` can
  // differ from `month`.
  const monthlyData = zone.monthlyData.find((data) => data.month === month) ?? zone.monthlyData[0];
  if (!monthlyData) throw new Error(`${zone.name} has no climate data`);
  // A briefing is still useful without a forecast, so a failed request becomes null instead of
  // ending the run.
  const forecast = await fetchPointForecast(zone.lat, zone.lng).catch(() => null);
  // The request above does not get the signal. A cancelled run therefore waits for it to settle
  // and stops here, before the remaining data is collected.
  signal.throwIfAborted();
  const now = Date.now();
  const { thresholds } = useAlertThresholds.getState();
  const onHand = loadedWeatherForWarnings(getLoadedWeather(), now);
  const { anomalies } = anomaliesAt(onHand, zone, now, thresholds);
  // All places of the built-in pilot guide within this distance, not only the nearest few.
  const nearbyPOIs = nearbySeaSeekPOIs(zone.lat, zone.lng, NEARBY_NM, Number.POSITIVE_INFINITY);
  const bestMonthsAnalysis = rankMonthsByScore(zone);
  return { zone, monthlyData, forecast, anomalies, nearbyPOIs, bestMonthsAnalysis };
}

/** With a smaller difference between the first and the last day the wind counts as stable. */
const STEADY_KN = 3;

/**
 * Compares the average wind of the first and the last known day; the days between matter only for
 * their number and the peak.
 */
function windTrend(forecast: ForecastPoint | null, language: ContentLanguage): string {
  const t = textsIn(language);
  // Days without a known wind drop out, so `days` in the text counts known days: 5 of 7 gives 5,
  // and the first of them need not be today.
  const winds = forecast ? weekAhead(forecast).flatMap(({ wind }) => wind ?? []) : [];
  const first = winds[0]?.avgWindSpeed;
  const last = winds.at(-1)?.avgWindSpeed;
  if (first === undefined || last === undefined || winds.length < 2) return t(texts.noForecast);
  // Compares before rounding. From 12 knots, 15 is still stable, 15.2 is increasing and 8.9 is
  // decreasing.
  const trend = last > first + STEADY_KN ? 'increasing' : last < first - STEADY_KN ? 'decreasing' : 'stable';
  const ends = t(texts.trend, {
    trend: t(texts[trend]),
    first: Math.round(first),
    last: Math.round(last),
    days: winds.length,
  });
  const strongest = Math.max(...winds.map(({ maxWindSpeed }) => maxWindSpeed));
  // Names the peak only if it stands out from both ends: with averages of 9 and 6 knots, 12 is
  // left out and 45 is added.
  return strongest > Math.max(first, last) + STEADY_KN
    ? `${ends} ${t(texts.strongest, { strongest: Math.round(strongest) })}`
    : ends;
}

/** The dangers in a month's climate: cyclones, gales and high waves. */
export function zoneDangers(zone: OceanZone, climate: ZoneMonth, language: ContentLanguage): string[] {
  const t = textsIn(language);
  const { month, galesPercent: gales, waveHeight: waves } = climate;
  const basin = cycloneBasinAt(zone.lat, zone.lng, month);
  const dangers: string[] = [];
  if (basin) dangers.push(t(cycloneSeason(basin)));
  // Exactly 5 % of gales, like exactly 3 m of waves below, is not yet a danger.
  if (gales > 5) dangers.push(t(texts.galeZone, { gales }));
  if (waves > 3) dangers.push(t(texts.roughSeas, { sea: seaName(waves), waves }));
  return dangers;
}

/** The titles of the three worst anomalies, each once. */
export const anomalyTitles = ({ anomalies }: ZoneIntelData): Text[] =>
  [...new Set(anomalies.map(({ title }) => title))].slice(0, 3);

/**
 * Whatever is not an anchorage counts as a port: 12 places with 1 anchorage give 11 ports.
 */
function harboursNearby({ nearbyPOIs }: ZoneIntelData, language: ContentLanguage): string {
  const t = textsIn(language);
  const anchorages = nearbyPOIs.filter(({ poi }) => poi.type === 'anchorage').length;
  if (nearbyPOIs.length === 0) return t(texts.noHarbour);
  return t(texts.harbours, { ports: nearbyPOIs.length - anchorages, anchorages });
}

/** Writes a briefing without a language model. */
export function buildOfflineZoneSummary(data: ZoneIntelData, language: ContentLanguage): OfflineZoneSummary {
  const t = textsIn(language);
  const { windDirection, windSpeed: wind, waveHeight: waves } = data.monthlyData;
  const { calmsPercent: calms, galesPercent: gales } = data.monthlyData;
  // The best months are taken from the front of the list, which must therefore already be sorted
  // by score. Months count from 1 and the abbreviations from 0, hence the `month - 1`.
  return {
    climateSummary: t(texts.climate, {
      dir: formatLetters(compass8(windDirection), language),
      wind,
      waves,
      calms,
      gales,
    }),
    dangers: [
      ...zoneDangers(data.zone, data.monthlyData, language),
      ...anomalyTitles(data).map((title) => t(title)),
    ],
    bestWindow: data.bestMonthsAnalysis
      .slice(0, 3)
      .map(({ month, score }) => `${t(MONTHS_ABBR[month - 1] ?? ['', ''])} (${score})`)
      .join(', '),
    recentTrend: windTrend(data.forecast, language),
    poisSummary: harboursNearby(data, language),
  };
}

/** Streams a briefing step by step. The offline summary is added if the language model is missing or fails. */
export async function* streamZoneIntel(
  zone: OceanZone,
  month: number,
  language: ContentLanguage,
  signal: AbortSignal,
): AsyncGenerator<ZoneIntelEvent> {
  yield { type: 'status', data: 'gathering' };
  const data = await gatherZoneIntel(zone, month, signal);
  // Sent before the model is asked, so that the panel has the figures while the text is still to
  // come.
  yield { type: 'data', data };

  yield { type: 'status', data: 'checking' };
  // Built early because two ways out need it: an unreachable model here, and a failed or empty
  // reply at the end.
  const summary = { type: 'offline', data: buildOfflineZoneSummary(data, language) } as const;
  if (!(await isLlmReachable())) {
    yield summary;
    return;
  }

  yield { type: 'status', data: 'analyzing' };
  const today = utcDate(Date.now());
  const question = `Zone intelligence briefing for ${zone.name}, month ${month}. Today: ${today}`;
  // Stays false if the stream ends without any text, so an empty reply is followed by the summary
  // as well.
  let hasReply = false;
  try {
    const reply = streamChatCompletion({
      systemPrompt: zoneSystemPrompt(data, month, language),
      messages: [{ role: 'user', content: question }],
      temperature: 0.3,
      maxTokens: 1200,
      signal,
    });
    for await (const text of reply) {
      hasReply = true;
      yield { type: 'text', data: text };
    }
  } catch (error) {
    // Without this, cancelling would look like a failing model and the summary would still be
    // sent.
    if (signal.aborted) throw error;
    // Pieces already sent cannot be taken back. The reset makes the summary follow them, so a
    // briefing that broke off is still completed.
    hasReply = false;
  }
  if (!hasReply) yield summary;
}
