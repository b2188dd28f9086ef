import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import type { FoundPassage, Question } from '../../core/kit/createConversation';
import { getLlmContextSize, isLlmReachable, streamChatCompletion } from '../../core/net/languageModel';
import { acquireModel } from '../../core/net/modelQueue';
import { activeRoute, nextDepartureOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { tellsToLeave } from '../../routing/words/verdictInWords';
import { chat as texts } from '../agentTexts';
import { findKnowledge } from '../knowledge/findKnowledge';
import { mentionsIn } from '../knowledge/mentionsIn';
import { asksAbout } from '../knowledge/subjects';
import { troubleIn } from '../knowledge/trouble';
import { agentContextNow, buildCurrentContextSection, verdictLine } from './agentContext';
import { askedDepartures, asksForConditions, withSubject } from './askedDepartures';
import { badWeatherAhead } from './badWeatherAhead';
import { distanceSources } from './distanceSources';
import { fitToWindow } from './fitToWindow';
import { isOnWay } from './isOnWay';
import { judgeRoute } from './judgeRoute';
import { buildNearbyPoisSection, nearbyHarbours } from './nearbyHarbours';
import { ROUTE_AGENT_SYSTEM_PROMPT } from './routeAgentPrompt';
import { gatherVerifiedFacts } from './routeAgentTools';
import { isFarOff } from './timesInWords';
import { verdictSources } from './verdictSources';

/** Timeout of the model's tool calls, which are slow without a graphics card. */
const TOOLS_TIMEOUT_MS = 45_000;
/**
 * Set after a timeout: the model gets no more tool calls until the program is restarted. A singleton, because there is
 * only one model.
 */
let isTooSlowForTools = false;

/** Maximum length of the earlier questions that are searched together with a follow-up question. */
const MAX_EARLIER_CHARS = 1500;

const LANGUAGES = { en: 'English', fr: 'French' };

const buildKnowledgeSection = (passages: readonly FoundPassage[]) =>
  passages.length === 0
    ? '## Sources\nNothing was found on this question.'
    : ['## Sources', ...passages.map(({ section, text }, i) => `[${i + 1}] **${section}**\n${text}`)].join(
        '\n\n',
      );

/** Returns the results of the model's tool calls as a section of the prompt; empty if they fail or take too long. */
async function lookUpFacts(
  query: string,
  near: Parameters<typeof gatherVerifiedFacts>[1],
  signal: AbortSignal,
): Promise<string> {
  if (isTooSlowForTools) return '';
  const timeout = AbortSignal.timeout(TOOLS_TIMEOUT_MS);
  return gatherVerifiedFacts(query, near, AbortSignal.any([signal, timeout])).catch(() => {
    isTooSlowForTools = timeout.aborted;
    return '';
  });
}

/** A question that asks nothing. Together with the earlier questions it would find the last answer's sources again. */
const THANKS = /^\s*(thanks?( you)?( (very|so) much| a lot)?|thx|cheers|merci( beaucoup| bien)?)[\s.!]*$/i;
const GREETING = /^\s*(hello|hi|hey|ahoy|good (morning|afternoon|evening)|bonjour|bonsoir|salut)[\s.!]*$/i;

/** Shows the sources for a question, then streams the language model's answer. */
export async function* streamRouteAgentAnswer(question: Question): AsyncGenerator<string> {
  const { text, messages, askedBefore, signal, showFound, showRead } = question;
  const language = contentLanguage();
  if (THANKS.test(text) || GREETING.test(text)) {
    yield textsIn(language)(THANKS.test(text) ? texts.welcome : texts.intro);
    return;
  }
  const earlierQuestions = askedBefore.slice(-2).join('\n').slice(-MAX_EARLIER_CHARS);
  const context = agentContextNow();
  const nearby = nearbyHarbours(context, text, signal);
  const departures = askedDepartures(text, {
    nowMs: context.nowMs,
    plannedMs: nextDepartureOf(activeRoute(useUserRoutes.getState())),
    askedBefore,
  });
  const isUnclear = departures === null;
  const namesDeparture = !isUnclear && departures.length > 0;
  const asked = withSubject(text, askedBefore);
  const asksToLeave = asksAbout(asked, 'leaving') && !asksAbout(asked, 'turning');
  const judging = judgeRoute(departures ?? [], asksToLeave);
  const contextSection = judging.then(({ passages }) =>
    buildCurrentContextSection(context, passages, { namesDeparture, language }),
  );
  const distances = distanceSources(text, context, language);
  const knowledge = await findKnowledge(text, language, {
    earlierQuestions,
    namesDeparture,
    isUnclear,
    near: context.boat ?? context.mapCenter,
    nearby,
  });
  showFound(knowledge);
  const verdicts = await verdictSources({
    asked,
    isUnmatched: knowledge.length === 0,
    context,
    judging: judging.then(({ passages }) => passages),
    tooLate: judging.then(({ tooLate }) => tooLate),
    namesDeparture,
    isUnclear,
    language,
  });
  const { activeRoute: route, boat } = context;
  const onWeather = asksForConditions(text, []) ? text : asked; // "And on Sunday?" after "Any gale in Malta?" is about Malta
  const showsBadWeather =
    asksForConditions(text, askedBefore) &&
    !isFarOff(onWeather) &&
    isOnWay(await mentionsIn(onWeather, [...(route?.waypoints ?? []), ...(boat ? [boat] : [])]), route, boat);
  const [judged] = showsBadWeather ? (await judging).passages : [];
  const badWeather = judged ? await badWeatherAhead(judged.passage, language, signal) : [];
  const onWay = [...badWeather, ...verdicts, ...(await distances)];
  const sources = troubleIn(asked) === null ? [...onWay, ...knowledge] : [...knowledge, ...onWay];
  showFound(sources);
  // Checked first: if the model's computer is switched off, a request would wait for its timeout.
  if (!(await isLlmReachable())) throw new TypeError('No language model answers');
  const release = await acquireModel(signal);
  try {
    const windowTokens = await getLlmContextSize(signal);
    const near = context.boat
      ? ({ what: 'Boat', place: context.boat } as const)
      : ({ what: 'Map center', place: context.mapCenter } as const);
    const facts = await lookUpFacts(`${earlierQuestions}\n${text}`, near, signal);
    signal.throwIfAborted();
    const prompt = fitToWindow(windowTokens, {
      rules: ROUTE_AGENT_SYSTEM_PROMPT,
      sections: [
        buildKnowledgeSection(sources),
        facts,
        await contextSection,
        buildNearbyPoisSection(await nearby),
      ],
      end: `\nIMPORTANT: Answer entirely in ${LANGUAGES[language]}.`,
      messages,
    });
    let answer = '';
    for await (const piece of streamChatCompletion({
      ...prompt,
      temperature: 0.6,
      signal,
      onPromptProgress: showRead,
      mustBeComplete: true,
    })) {
      answer += piece;
      yield piece;
    }
    for (const { passage, judged } of tellsToLeave(answer) ? (await judging).passages : []) {
      if (judged.verdict === 'GO') continue;
      const verdict = verdictLine(judged, language);
      const departure = dayAndClockText(passage.departureMs, language);
      yield `\n\n${textsIn(language)(texts.verdictDiffers, { departure, verdict })}`;
    }
  } finally {
    release();
  }
}
