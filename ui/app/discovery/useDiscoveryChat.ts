import { CHARS_PER_TOKEN, trimAgentHistory } from '../../agent/answer/fitToWindow';
import { useAlarms } from '../../core/alarm/alarms';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { createConversation, type Question } from '../../core/kit/createConversation';
import { onChangeOf } from '../../core/kit/reportFaults';
import { streamAnswer } from '../../core/net/aiWriting';
import { getLlmContextSize } from '../../core/net/languageModel';
import { isPanelOpen } from '../../core/session/chartPanels';
import { useOverlays } from '../../core/session/overlays';
import { useChartPlace } from '../../core/session/useChartPlace';
import { useSidebar } from '../../core/session/useSidebar';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { formatManualExcerpts, searchManual } from '../manual/manual';
import { ActionTagParser, type DiscoveryAction } from './actionTags';
import { executeDiscoveryAction, isUrgent } from './discoveryActions';
import { buildDiscoveryPrompt, type DiscoveryAppState } from './discoveryPrompt';
import { discoveryChat as texts } from './discoveryTexts';
import { endSpotlight } from './spotlight';
import { DISCOVERY_PANEL, useDiscovery } from './useDiscovery';
import { allTabs, marksOnScreen, offeredLayers } from './whatIsThere';

const ANSWER_TOKENS = 800;
const RESERVE_TOKENS = 100;
const EXCERPTS = 4;
/** What is left beside the fixed part of the prompt is for the manual first, then for what was said before. */
const EXCERPTS_SHARE = 0.7;
const DISCOVERY_HISTORY_MAX_CHARS = 4000;
/** Of a small window's history at least the question is left. */
const LEAST_HISTORY_CHARS = 400;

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

/** As many of the manual's sections as there is room for. */
async function excerptsWithin(text: string, room: number): Promise<string> {
  for (let count = EXCERPTS; count > 0; count--) {
    const excerpts = await formatManualExcerpts(text, contentLanguage(), count);
    if (excerpts.length <= room) return excerpts;
  }
  return '';
}

/** Streams the answer, tags included. All that the model is told fits into its window, a small one's too. */
async function* streamDiscoveryAnswer({ text, messages, signal, showRead }: Question) {
  const state = appState();
  const features = { tabs: allTabs(), layers: offeredLayers(), marks: marksOnScreen() };
  const promptTokens = (await getLlmContextSize(signal)) - ANSWER_TOKENS - RESERVE_TOKENS;
  const fixedChars = buildDiscoveryPrompt(state, features, '').length;
  const room = promptTokens * CHARS_PER_TOKEN - fixedChars;
  const excerpts = await excerptsWithin(text, room * EXCERPTS_SHARE);
  const historyChars = Math.max(LEAST_HISTORY_CHARS, room - excerpts.length);
  yield* streamAnswer({
    systemPrompt: buildDiscoveryPrompt(state, features, excerpts),
    messages: trimAgentHistory(messages, Math.min(DISCOVERY_HISTORY_MAX_CHARS, historyChars)),
    temperature: 0.4,
    maxTokens: ANSWER_TOKENS,
    signal,
    onPromptProgress: showRead,
  });
}

const MOST_ACTIONS = 5;

/**
 * Shows what one answer asks for. After an alarm the answer shows nothing more, also once that has ended; with the window
 * folded the sailor is busy with something else.
 */
function demonstration() {
  let left = MOST_ACTIONS;
  const makeWay = () => {
    if (isUrgent()) left = 0;
  };
  const unsubscribe = onChangeOf(useAlarms, makeWay);
  return {
    show(action: DiscoveryAction) {
      makeWay();
      if (left-- > 0 && isPanelOpen(DISCOVERY_PANEL)) executeDiscoveryAction(action);
    },
    end: unsubscribe,
  };
}

/** Questions about the program. The manual's sections are the answer, which the language model puts into words and shows. */
export const useDiscoveryChat = createConversation(async function* (question) {
  const sections = await searchManual(question.text, contentLanguage());
  question.showFound(
    sections.map(({ pageTitle, section, markdown }) => ({
      section: `${pageTitle} › ${section}`,
      text: markdown,
    })),
  );
  const parser = new ActionTagParser();
  const { show, end } = demonstration();
  let isSilent = true;
  let hasTags = false;
  try {
    for await (const piece of streamDiscoveryAnswer(question)) {
      const { displayText, actions } = parser.feed(piece);
      isSilent &&= !displayText.trim();
      hasTags ||= actions.length > 0;
      yield displayText;
      for (const action of actions) show(action);
    }
    yield parser.flush().displayText;
    if (isSilent && hasTags && sections.length > 0) yield textsIn(contentLanguage())(texts.seeManual);
  } finally {
    end();
  }
});

onChangeOf(useDiscovery, ({ isOpen }) => {
  if (isOpen) return;
  useDiscoveryChat.getState().clear();
  endSpotlight();
});
