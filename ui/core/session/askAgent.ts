import { create } from 'zustand';
import type { Text } from '../i18n/texts';
import { showTab } from './useSidebar';

export const AGENT_TAB = 'agent';

/** Label of whatever hands it a question. */
export const ASK_AGENT: Text = ['Ask the navigation agent…', 'Demander à l’agent de navigation…'];

/** What was typed elsewhere and is handed to the agent; null once its chat has taken it. */
export const useHandedQuestion = create<{ text: string | null }>()(() => ({ text: null }));

/** Opens the agent's chat with a question in its field. The sailor sends it. */
export function askAgent(text = '') {
  if (text.trim()) useHandedQuestion.setState({ text: text.trim() });
  showTab(AGENT_TAB);
}
