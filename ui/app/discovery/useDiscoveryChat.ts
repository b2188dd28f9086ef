import { CHARS_PER_TOKEN, trimAgentHistory } from '../../agent/answer/fitToWindow';
import { useAlarms } from '../../core/alarm/alarms';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { createConversation, type Question } from '../../core/kit/createConversation';
import { onChangeOf } from '../../core/kit/reportFaults';
import { streamReply } from '../../core/net/aiWriting';
import { getLlmContextSize } from '../../core/net/languageModel';
import { isPanelOpen } from '../../core/session/chartPanels';
import { useOverlays } from '../../core/session/overlays';
import { useChartPlace } from '../../core/session/useChartPlace';
import { useSidebar } from '../../core/session/useSidebar';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { formatManualExcerpts, searchManual } from '../manual/manual';
import { ActionTagParser, type DiscoveryAction } from './actionTags';
import { allTabs, marksOnScreen, offeredLayers } from './appFeatures';
import { executeDiscoveryAction, isUrgent } from './discoveryActions';
import { buildDiscoveryPrompt, type DiscoveryAppState } from './discoveryPrompt';
import { discoveryChat as texts } from './discoveryTexts';
import { DISCOVERY_PANEL, useDiscovery } from './useDiscovery';
import { endSpotlight } from './useSpotlight';

const REPLY_TOKENS = 800;
/** Safety margin, because the length of the prompt in tokens is only estimated. */
const RESERVE_TOKENS = 100;
const MAX_EXCERPTS = 4;
/** The share of the free context window that excerpts of the manual may fill. The chat history gets the rest. */
const EXCERPTS_SHARE = 0.7;
const DISCOVERY_HISTORY_MAX_CHARS = 4000;
/** Room for at least the question, even in a small context window. */
const MIN_HISTORY_CHARS = 400;

function appState(): DiscoveryAppState {
  const { center, zoom } = useChartPlace.getState();
  return {
    sidebarTab: useSidebar.getState().chosen[''] ?? allTabs()[0]?.id ?? '',
    overlays: useOverlays.getState(),
    mapCenter: center,
    mapZoom: zoom,
    waypointCount: activeRoute(useUserRoutes.getState())?.waypoints.length ?? 0,
    lang: contentLanguage(),
  };
}

/** The excerpts of the manual for a question: as many as fit into `maxChars`. */
async function excerptsWithin(question: string, maxChars: number): Promise<string> {
  for (let count = MAX_EXCERPTS; count > 0; count--) {
    const excerpts = await formatManualExcerpts(question, contentLanguage(), count);
    if (excerpts.length <= maxChars) return excerpts;
  }
  return '';
}

/**
 * Streams the model's reply, including the tags with actions for the program. The prompt is cut to fit into the model's context
 * window.
 */
async function* streamDiscoveryReply({ text, messages, signal, showRead }: Question) {
  const state = appState();
  const features = { tabs: allTabs(), layers: offeredLayers(), marks: marksOnScreen() };
  const promptTokens = (await getLlmContextSize(signal)) - REPLY_TOKENS - RESERVE_TOKENS;
  const fixedChars = buildDiscoveryPrompt(state, features, '').length;
  const freeChars = promptTokens * CHARS_PER_TOKEN - fixedChars;
  const excerpts = await excerptsWithin(text, freeChars * EXCERPTS_SHARE);
  const historyChars = Math.max(MIN_HISTORY_CHARS, freeChars - excerpts.length);
  yield* streamReply({
    systemPrompt: buildDiscoveryPrompt(state, features, excerpts),
    messages: trimAgentHistory(messages, Math.min(DISCOVERY_HISTORY_MAX_CHARS, historyChars)),
    temperature: 0.4,
    maxTokens: REPLY_TOKENS,
    signal,
    onPromptProgress: showRead,
  });
}

const MAX_ACTIONS = 5;

/**
 * Carries out the actions of one reply, at most five. After an alarm, the other actions of the reply are skipped. So are all
 * actions while the assistant's panel is folded, because the user is doing something else.
 */
function startDemonstration() {
  let remainingActions = MAX_ACTIONS;
  const stopIfUrgent = () => {
    if (isUrgent()) remainingActions = 0;
  };
  const unsubscribe = onChangeOf(useAlarms, stopIfUrgent);
  return {
    show(action: DiscoveryAction) {
      stopIfUrgent();
      if (remainingActions-- > 0 && isPanelOpen(DISCOVERY_PANEL)) executeDiscoveryAction(action);
    },
    end: unsubscribe,
  };
}

/**
 * The conversation with the discovery assistant. It first finds the matching sections of the manual. A language model, if there
 * is one, then explains them and demonstrates them on the screen.
 */
export const useDiscoveryChat = createConversation(async function* (question) {
  const sections = await searchManual(question.text, contentLanguage());
  question.showFound(
    sections.map(({ pageTitle, section, markdown }) => ({
      section: `${pageTitle} › ${section}`,
      text: markdown,
    })),
  );
  const parser = new ActionTagParser();
  const { show, end } = startDemonstration();
  let hasText = false;
  let hasTags = false;
  try {
    for await (const piece of streamDiscoveryReply(question)) {
      const { displayText, actions } = parser.feed(piece);
      hasText ||= displayText.trim() !== '';
      hasTags ||= actions.length > 0;
      yield displayText;
      for (const action of actions) show(action);
    }
    yield parser.flush().displayText;
    if (!hasText && hasTags && sections.length > 0) yield textsIn(contentLanguage())(texts.seeManual);
  } finally {
    end();
  }
});

onChangeOf(useDiscovery, ({ isOpen }) => {
  if (isOpen) return;
  useDiscoveryChat.getState().clear();
  endSpotlight();
});
