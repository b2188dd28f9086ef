/*
 * Builds the chat request that has the language model explain a route's weather and a verdict
 * computed beforehand. Fixed rules, the sections with the data, the task and one user message go
 * to fitToWindow together with the size of the context window. What it returns is completed with a
 * limit for the answer and a temperature. The time and the window size come from the caller.
 */
import { DAY_MS, utcText } from '../../../common/utcTime';
import { type BriefingFacts, verdictText } from '../../briefing/plainBriefing';
import { buildRouteWeatherContext } from '../../briefing/routeWeatherContext';
import type { ContentLanguage } from '../../core/i18n/language';
import type { LlmChatRequest } from '../../core/net/languageModel';
import { nearbyOceanCurrents } from '../../geo/climate/oceanCurrents';
import type { RoutePoint } from '../../planning/routes/alongRoute';
import { fitToWindow } from '../answer/fitToWindow';

interface AnalysisInput {
  facts: BriefingFacts;
  waypoints: readonly RoutePoint[];
  /** The instruments' values as text; may be empty. */
  vessel: string;
  language: ContentLanguage;
  nowMs: number;
  /** Size of the model's context window. */
  windowTokens: number;
}

const fence = '```';
/**
 * The words for the answer's language. The verdict section of the prompt is in English for both.
 */
const VERDICTS = { en: 'GO, CAUTION or WAIT', fr: 'GO, PRUDENCE or ATTENTE' };

/**
 * Each rule is written in the language it demands, because the rest of the rules is in English.
 */
const LANGUAGE_RULE = {
  en: 'IMPORTANT: You MUST answer entirely in English.',
  fr: 'IMPORTANT: Tu DOIS répondre entièrement en français.',
};

const rulesFor = (
  language: ContentLanguage,
) => `You are Brivanta Route Optimizer, an expert marine weather router.

${LANGUAGE_RULE[language]}

You explain the weather, currents and waves of a route, and how it could be sailed better.

- The verdict below was computed and is final. Explain it, and give no other one. Write it in capitals as ${VERDICTS[language]}.
- Use only the data given. What is missing or unknown is never calm: say that it isn't known. Rocks, shoals, traffic lanes and most tidal streams aren't given: never say that there are none.
- Use ONLY place names that appear in the waypoint list. Name a place between them "between WPT X and WPT Y".
- Waypoints tagged [TRANSIT — no anchorage possible] are channels, straits or capes: never recommend waiting there.
- Where the data say NO FORECAST, speak of what is usual in that month, and say that it is no forecast.`;

/**
 * The ROUTE format is a contract with the functions in plan/proposals, which read and strip such
 * lines: change them together.
 */
const TASK = `
## Your task
1. **Route Assessment**
2. **Hazards**: strong winds, high waves, adverse currents, with place and time
3. **Route Optimization**: whether waypoints should be moved, and why
4. **Speed/ETA**
5. **Recommendation**: the verdict with its reasons

If another way is better, propose it in a line of its own at the very end, in EXACTLY this format:
${fence}
ROUTE:Route Name|lat1,lng1|lat2,lng2|...|latN,lngN
${fence}
Use decimal degrees (negative for West/South), 4 to 8 points at sea, from the same departure to the same destination.
Format: markdown headers, bold for important values, concise and actionable.`;

const FORECAST_DAYS = 7;

/** Returns the request that asks the language model to explain a route's weather and its verdict, which is given. */
export function analysisRequest({
  facts,
  waypoints,
  vessel,
  language,
  nowMs,
  windowTokens,
}: AnalysisInput): LlmChatRequest {
  const { passage, judged } = facts;
  // Rounded for the warning's text only: 9.6 days are told as 10. Whether the warning appears
  // depends on the exact difference below.
  const days = Math.round((passage.departureMs - nowMs) / DAY_MS);
  // getUTCMonth counts from 0, so December gives 11 and is passed as 12.
  const currents = nearbyOceanCurrents(waypoints, new Date(passage.departureMs).getUTCMonth() + 1);
  // A departure exactly seven days ahead still counts as within the forecast.
  const isBeyondForecast = passage.departureMs - nowMs > FORECAST_DAYS * DAY_MS;
  const content = [
    `Analyze this route and give me your routing recommendation. Current date: ${utcText(nowMs)} UTC. Planned departure: ${utcText(passage.departureMs)} UTC.`,
    isBeyondForecast &&
      `WARNING: This departure is ${days} days away, beyond the forecast. Speak of what is usual in that month.`,
  ]
    .filter(Boolean)
    .join(' ');
  const prompt = fitToWindow(windowTokens, {
    rules: rulesFor(language),
    sections: [
      `\n## Computed verdict\n${judged.verdict}: ${verdictText(facts, 'en')}`,
      buildRouteWeatherContext({ waypoints, ...facts, currents }),
      vessel,
    ],
    end: TASK,
    messages: [{ role: 'user', content }],
  });
  // Stands after the spread to override its maxTokens: 6000 becomes 4000, while 1500 stays 1500.
  return { ...prompt, maxTokens: Math.min(4000, prompt.maxTokens), temperature: 0.4 };
}
