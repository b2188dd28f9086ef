import { contentLanguage } from '../../core/i18n/language';
import type { FoundPassage, Question } from '../../core/kit/createConversation';
import { getLlmContextSize, isLlmReachable, streamWithStallTimeout } from '../../core/net/languageModel';
import { acquireModel } from '../../core/net/modelQueue';
import { findKnowledge } from '../knowledge/findKnowledge';
import { agentContextNow, buildCurrentContextSection } from './agentContext';
import { fitToWindow } from './fitToWindow';
import { buildNearbyPoisSection, nearbyHarbours } from './nearbyHarbours';
import { ROUTE_AGENT_SYSTEM_PROMPT } from './routeAgentPrompt';
import { gatherVerifiedFacts } from './routeAgentTools';

/** Facts are worth waiting for, but not for long: a model without a graphics card reads slowly. */
const FACTS_MS = 45_000;
/** One that is too slow for it isn't asked to look anything up again until the next start. */
let isTooSlow = false;
/** Of the last questions, which this one may go on from. */
const ENOUGH_BEFORE = 1500;

const LANGUAGES = { en: 'English', fr: 'French' };

const buildKnowledgeSection = (found: readonly FoundPassage[]) =>
  found.length === 0
    ? '## Sources\nNothing was found on this question.'
    : ['## Sources', ...found.map(({ section, text }, i) => `[${i + 1}] **${section}**\n${text}`)].join(
        '\n\n',
      );

/** Shows what the program knows on a question, then streams what the language model makes of it. */
export async function* streamRouteAgentAnswer(question: Question): AsyncGenerator<string> {
  const { text, messages, askedBefore, signal, showFound, showRead } = question;
  const language = contentLanguage();
  const before = askedBefore.slice(-2).join('\n').slice(-ENOUGH_BEFORE);
  const context = agentContextNow();
  const nearby = nearbyHarbours(context, signal);
  const current = buildCurrentContextSection(context, language);
  const found = await findKnowledge(text, language, { before, nearby });
  showFound(found);
  // Or a computer that is switched off would be waited for.
  if (!(await isLlmReachable())) throw new TypeError('No language model answers');
  const release = await acquireModel(signal);
  try {
    const windowTokens = await getLlmContextSize(signal);
    const tooLate = AbortSignal.timeout(FACTS_MS);
    const near = context.boat ?? context.mapCenter;
    const facts = isTooSlow
      ? ''
      : await gatherVerifiedFacts(`${before}\n${text}`, near, AbortSignal.any([signal, tooLate])).catch(
          () => {
            isTooSlow = tooLate.aborted;
            return ''; // the answer does without
          },
        );
    signal.throwIfAborted();
    const told = fitToWindow(windowTokens, {
      rules: ROUTE_AGENT_SYSTEM_PROMPT,
      sections: [buildKnowledgeSection(found), facts, await current, buildNearbyPoisSection(await nearby)],
      end: `\nIMPORTANT: Answer entirely in ${LANGUAGES[language]}.`,
      messages,
    });
    yield* streamWithStallTimeout({
      ...told,
      temperature: 0.6,
      signal,
      onPromptProgress: showRead,
      mustBeComplete: true,
    });
  } finally {
    release();
  }
}
