import { BotMessageSquare } from 'lucide-react';
import type { Feature } from '../core/feature';
import { AGENT_TAB } from '../core/session/askAgent';
import { useSidebar } from '../core/session/useSidebar';
import { forPassageAhead } from '../planning/routes/forActiveRoute';
import { agent } from './texts';

const view = async () => (await import('./chat/AgentChat')).AgentChat;

/** The navigation agent: a chat about passages, destinations and formalities, and the analysis of the active route. */
export const feature: Feature = {
  tabs: [{ id: AGENT_TAB, order: 4, icon: BotMessageSquare, label: agent.tab, description: agent.tabDesc }],
  panels: [
    { id: 'agentChat', place: `tab:${AGENT_TAB}`, order: 1, view },
    {
      id: 'agent',
      place: 'chart',
      order: 30,
      icon: BotMessageSquare,
      label: agent.navigationAgent,
      width: 380,
      useShown: () => useSidebar((s) => !s.isOpen),
      tools: async () => (await import('./chat/ExpandChat')).ExpandChat,
      view,
    },
    {
      id: 'routeAnalysis',
      place: 'tab:route/stats/safety',
      order: 90,
      view: async () => forPassageAhead((await import('./analysis/RouteAnalysis')).RouteAnalysis),
    },
  ],
  session: [
    () => {
      void import('./moveOldRecords').then(({ moveOldRecords }) => moveOldRecords());
      return () => {};
    },
  ],
};
