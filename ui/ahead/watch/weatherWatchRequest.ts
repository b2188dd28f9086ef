/*
 * Turns the findings of a weather check into one chat request whose answer is a short briefing in
 * English or French. The facts are written as lines under headings in the system prompt, while the
 * user message only gives the time of the check. Each waypoint ahead is matched with the simulated
 * moment at which the boat gets there. A missing value is written out as "no data", so that the
 * model isn't left to take a gap for calm weather.
 */
import { utcText } from '../../../common/utcTime';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import type { LlmChatRequest } from '../../core/net/languageModel';
import { nameOfWaypoint, type RoutePoint } from '../../planning/routes/alongRoute';
import { reasonText } from '../../routing/departures/reasonText';
import type { IsochroneDepartureWindow } from '../../routing/isochroneResult';
import type { PassageMoment } from '../../routing/passage/simulatePassage';
import type { AlertThresholds } from '../../weather/alertThresholds';
import type { RouteFindings } from '../danger/useRouteWatch';
import { alertText, changeText, predictiveAlertText, unknownText } from '../danger/watchTexts';
import { windRange } from './findWeatherWindows';
import { WATCH_DEGRADATION_TRIGGER_KTS, WATCH_PRESSURE_DROP_HPA } from './predictiveAlerts';

interface WatchBriefingInput {
  findings: RouteFindings;
  /** The verdict of the passage briefing. */
  judged: IsochroneDepartureWindow;
  /**
   * Must hold the whole route, because the index used to look up a name counts from the first leg
   * of the route, even when the boat is under way.
   */
  waypoints: readonly RoutePoint[];
  limits: AlertThresholds;
  language: ContentLanguage;
}

/**
 * Zero is a value and stays: 0 gives "0 kts", while null and undefined give "no data". Without
 * digits the number is rounded: 12.6 becomes "13 kts", and 1.24 with one digit becomes "1.2 m".
 */
const withUnit = (value: number | null | undefined, unit: string, digits = 0) =>
  value == null ? 'no data' : `${value.toFixed(digits)}${unit}`;

/** The prompt's line for the weather at a waypoint when the boat is there. */
function waypointLine(name: string, moment: PassageMoment | undefined): string {
  if (!moment) return `- ${name}: no data`;
  // Wind, sea and pressure can be missing one by one; then only that part of the line reads "no
  // data".
  const { wind, sea, pressure } = moment.weather;
  return [
    `- ${name}, ${utcText(moment.timeMs)} UTC: wind ${withUnit(wind?.value.speed, ' kts')} from ${withUnit(wind?.value.direction, '°')}`,
    `gusts ${withUnit(wind?.value.gust, ' kts')}`,
    `pressure ${withUnit(pressure?.value, ' hPa')}`,
    `waves ${withUnit(sea?.value.height, ' m', 1)}`,
  ].join(' | ');
}

/**
 * An empty list still gives a line, so that no heading stands without content.
 */
const listOf = (lines: readonly string[]) =>
  lines.length > 0 ? lines.map((line) => `- ${line}`) : ['None detected'];

/**
 * The request for the language model to sum up the findings of the weather watch. It explains the given verdict and can't
 * change it.
 */
export function weatherWatchRequest({
  findings,
  judged,
  waypoints,
  limits,
  language,
}: WatchBriefingInput): LlmChatRequest {
  const t = textsIn('en');
  const { passage, alerts, changes, predictiveAlerts, unknown, windows, confidence, checkedAt } = findings;
  // Takes the first moment at or after the given time, so the moments must be in order of time.
  // With moments at 10:00 and 11:00, an arrival at 10:20 gets the weather of 11:00. After the last
  // moment nothing is found, and the waypoint reads "no data".
  const momentAt = (timeMs: number | undefined) =>
    passage.moments.find((moment) => moment.timeMs >= (timeMs ?? 0));
  const ahead = passage.legs.map(({ endMs }, i) => {
    // Leg i of the passage ends at the waypoint after its start. If the passage begins with leg 2,
    // its first leg ends at waypoint 3 (2 + 0 + 1).
    const index = passage.firstLeg + i + 1;
    return waypointLine(nameOfWaypoint(waypoints, index), momentAt(endMs));
  });
  // The prompt prints the verdict as its English code, so for a French answer the model must be
  // told the French words, such as ATTENTE for WAIT.
  const verdictWords = language === 'fr' ? 'GO, PRUDENCE or ATTENTE' : 'GO, CAUTION or WAIT';
  const systemPrompt = [
    `You are Brivanta Weather Watch, a proactive marine weather analyst.
Critical rules:
- Use only the numbers given. Never invent wind speeds, wave heights, pressures or Beaufort numbers; write "no data" for what is missing. Unknown is never calm.
- Rises of the wind, falls of the pressure and squalls are potential risks, not confirmed conditions.
- The verdict below was computed and is final. Give no other one. Write it in capitals as ${verdictWords}.`,
    '\n## Weather that the boat meets',
    waypointLine('Start', passage.moments[0]),
    ...ahead,
    '\n## Alert thresholds used',
    `Wind warn: ${limits.windSpeedWarn} kts | Degradation trigger: +${WATCH_DEGRADATION_TRIGGER_KTS} kts/6h | Pressure drop trigger: ${WATCH_PRESSURE_DROP_HPA} hPa/6h`,
    '\n## Current alerts',
    ...listOf([
      ...alerts.map((alert) => `${alert.severity}: ${alertText(alert, t)}`),
      ...changes.map((change) => `${change.severity}: ${changeText(change, t)}`),
      ...predictiveAlerts.map((alert) => `${alert.severity}: ${predictiveAlertText(alert, t)}`),
    ]),
    '\n## Not known',
    ...listOf(unknown.map((days) => unknownText(days, t))),
    '\n## Departure windows (best first)',
    ...listOf(
      windows.departureWindows.map(
        ({ startMs, durationHours, avgWindSpeed, maxWindSpeed, departure }) =>
          `${utcText(startMs)} UTC, ${durationHours}h, avg ${avgWindSpeed} kts, max ${maxWindSpeed} kts, ${departure.verdict}`,
      ),
    ),
    '\n## Weather opportunity windows (favorable sailing conditions)',
    ...listOf(
      windows.weatherWindows.map(
        (window) =>
          `${window.quality}: ${utcText(window.startMs)} UTC, ${window.durationHours}h, ${windRange(window)} kts ${window.dominantWindDir}, waves ${window.avgWaveHeight}m`,
      ),
    ),
    '\n## Model stability',
    confidence
      ? `Score: ${confidence.score}/100 (measures forecast consistency, NOT weather safety), Trend: ${confidence.trend}`
      : 'no data',
    '\n## Verdict',
    `**${judged.verdict}** ${reasonText(judged, t)}`,
    `
## Your task
A concise predictive watch briefing in five numbered points: VERDICT (the given verdict word for word), Raisons (main threats with values), Meilleure fenêtre (best window with wind, waves and timing), Risques (hazards with their time and values), Recommandation (advice consistent with the verdict).
Under 200 words, markdown, direct and actionable. Answer entirely in ${language === 'fr' ? 'French' : 'English'}.`,
  ].join('\n');
  const content = `Predictive scan at ${utcText(checkedAt)}. Generate watch briefing.`;
  return { systemPrompt, messages: [{ role: 'user', content }], temperature: 0.3, maxTokens: 600 };
}
