import type { ContentLanguage } from '../core/i18n/language';
import type { LlmChatRequest } from '../core/net/languageModel';
import type { RoutePoint } from '../planning/routes/alongRoute';
import { formatSynopticForPrompt } from '../weather/pressure/synopticWords';
import { type BriefingFacts, plainBriefing } from './plainBriefing';
import { buildRouteWeatherContext } from './routeWeatherContext';

export type BriefingForm = 'long' | 'short';

interface BriefingInput {
  routeName: string;
  waypoints: readonly RoutePoint[];
  facts: BriefingFacts;
  /** Lines with the instruments' values; may be empty. */
  vessel: string;
  tides: readonly string[];
  language: ContentLanguage;
}

const LANGUAGES = { en: 'English', fr: 'French' };

const TASKS: Record<BriefingForm, string> = {
  long: `Write a briefing structured exactly in five bold sections, in this order:
**SYNOPSIS**: 2 to 3 sentences on the overall weather pattern and the pressure trend.
**VENT & MER**: wind and sea by phase (departure, mid-passage, arrival), with Beaufort force, sea state and main direction, and when conditions change.
**ZONES CRITIQUES**: where and when the weather is worst on the way.
**REPLI**: the 2 or 3 most relevant refuges if the weather turns.
**DECISION**: the verdict with its reasons; what to wait for, or which precautions to take.
Under 300 words, bold for section headers only, flowing prose without lists.`,
  short: `Write a concise departure briefing in four numbered points:
1. **Verdict**, with clear reasons
2. **Best departure window** within the days that the forecast knows
3. **Risks**: specific ones, with place and time
4. **Recommendation**: brief and actionable
Under 200 words, in markdown.`,
};

/** A section of the prompt; nothing without lines. */
const section = (title: string, lines: readonly string[]) =>
  lines.length > 0 ? [`\n## ${title}`, ...lines] : [];

/** The request for the language model to write a briefing. It explains the given verdict and can't change it. */
export function briefingRequest(
  form: BriefingForm,
  { routeName, waypoints, facts, vessel, tides, language }: BriefingInput,
): LlmChatRequest {
  const { refuges, synopsis } = facts;
  const verdictWords = language === 'fr' ? 'GO, PRUDENCE or ATTENTE' : 'GO, CAUTION or WAIT';
  const systemPrompt = [
    `You are the Brivanta Passage Briefer, an expert maritime meteorologist and navigation officer. You brief a skipper and the crew before departure: concise, actionable, decision-oriented.
Critical rules:
- Use only the data given. Never invent weather values, port names or conditions. Where something is missing or unknown, say "${language === 'fr' ? 'données insuffisantes' : 'insufficient data'}"; unknown is never calm.
- The verdict below was computed and is final. Explain it, and give no other one. Write it in capitals as ${verdictWords}.
- No data on rocks, shoals, traffic lanes or closed areas are given: never say that there are none; the chart tells.
- Waypoints tagged "[TRANSIT — no anchorage possible]" are channels, straits or capes: never recommend stopping or waiting there.`,
    buildRouteWeatherContext({ waypoints, ...facts }),
    ...section('Synoptic Analysis (Isobars & Fronts), at the departure', [
      synopsis ? formatSynopticForPrompt(synopsis, null) : 'insufficient data',
    ]),
    ...section(
      'Refuge Points',
      refuges.map(
        ({ name, kind, offNm, legIndex, bearing, hasBar }) =>
          `- ${name} (${kind}${hasBar ? ', breaks in an onshore sea' : ''}): ${offNm.toFixed(1)}NM off leg ${legIndex + 1}, bearing ${bearing}°`,
      ),
    ),
    ...section('Tidal Data', tides),
    ...(vessel ? [vessel] : []),
    ...section(`The program's own briefing of "${routeName}", with its final verdict`, [
      plainBriefing(facts, 'en'),
    ]),
    `\n## Your Task\n${TASKS[form]}\nIMPORTANT: Answer entirely in ${LANGUAGES[language]}.`,
  ].join('\n');
  const content =
    language === 'fr'
      ? `Génère le briefing de passage pour "${routeName}".`
      : `Generate passage briefing for "${routeName}".`;
  return {
    systemPrompt,
    messages: [{ role: 'user', content }],
    temperature: 0.3,
    maxTokens: form === 'long' ? 1500 : 1000,
  };
}
