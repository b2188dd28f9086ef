import { createConversation } from '../../core/kit/createConversation';
import { streamRouteAgentAnswer } from '../answer/streamRouteAgentAnswer';

/** The open conversation with the navigation agent, which answers questions about passages, countries and harbours. */
export const useAgentChat = createConversation(streamRouteAgentAnswer);
