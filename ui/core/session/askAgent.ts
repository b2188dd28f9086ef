import { create } from 'zustand';
import type { Text } from '../i18n/texts';
import { showTab } from './useSidebar';

export const AGENT_TAB = 'agent';

/** Label of the buttons that open the agent. */
export const ASK_AGENT: Text = ['Ask the navigation agent…', 'Demander à l’agent de navigation…'];

/** A question typed outside the agent's chat; null once the chat has taken it over. */
export const useHandedQuestion = create<{ text: string | null }>()(() => ({ text: null }));

/** Opens the agent's chat with a question in its input field. It isn't sent until the sailor does so. */
export function askAgent(text = '') {
  if (text.trim()) useHandedQuestion.setState({ text: text.trim() });
  showTab(AGENT_TAB);
}
