import { contentLanguage } from '../../core/i18n/language';
import type { FoundPassage, Question } from '../../core/kit/createConversation';
import { getLlmContextSize, streamUntilSilent } from '../../core/net/languageModel';
import { takeModel } from '../../core/net/modelTurns';
import { findKnowledge } from '../knowledge/findKnowledge';
import { agentContextNow, buildCurrentContextSection } from './agentContext';
import { fitToWindow } from './fitToWindow';
import { buildNearbyPoisSection, nearbyHarbours } from './nearbyHarbours';
import { ROUTE_AGENT_SYSTEM_PROMPT } from './routeAgentPrompt';
import { gatherVerifiedFacts } from './routeAgentTools';

/** Facts are worth waiting for, but not for long: a model without a graphics card reads slowly. */
const FACTS_MS = 45_000;
const ENOUGH_BEFORE = 1500;

const LANGUAGES = { en: 'English', fr: 'French' };

/** The last questions before this one, which it may go on from. */
const askedBefore = (messages: Question['messages']) =>
  messages
    .filter(({ role }) => role === 'user')
    .slice(-3, -1)
    .map(({ content }) => content)
    .join('\n')
    .slice(-ENOUGH_BEFORE);

const buildKnowledgeSection = (found: readonly FoundPassage[]) =>
  found.length === 0
    ? '## Sources\nNothing was found on this question.'
    : ['## Sources', ...found.map(({ section, text }, i) => `[${i + 1}] **${section}**\n${text}`)].join(
        '\n\n',
      );

/** Shows what the program knows on a question, then streams what the language model makes of it. */
export async function* streamRouteAgentAnswer(question: Question): AsyncGenerator<string> {
  const { text, messages, signal, showFound, showRead } = question;
  const language = contentLanguage();
  const before = askedBefore(messages);
  const context = agentContextNow();
  const nearby = nearbyHarbours(context, signal);
  const found = await findKnowledge(text, language, { before, nearby });
  showFound(found);
  const release = await takeModel(signal);
  try {
    const windowTokens = await getLlmContextSize(signal);
    const factsSignal = AbortSignal.any([signal, AbortSignal.timeout(FACTS_MS)]);
    const facts = await gatherVerifiedFacts(
      `${before}\n${text}`,
      context.boat ?? context.mapCenter,
      factsSignal,
    ).catch(
      () => '', // the answer does without
    );
    signal.throwIfAborted();
    const told = fitToWindow(windowTokens, {
      rules: ROUTE_AGENT_SYSTEM_PROMPT,
      sections: [
        buildKnowledgeSection(found),
        facts,
        await buildCurrentContextSection(context, language),
        buildNearbyPoisSection(await nearby),
      ],
      end: `\nIMPORTANT: Answer entirely in ${LANGUAGES[language]}.`,
      messages,
    });
    yield* streamUntilSilent({ ...told, temperature: 0.6, signal, onRead: showRead });
  } finally {
    release();
  }
}
