import { createConversation } from '../../core/kit/createConversation';
import { streamRouteAgentAnswer } from '../answer/streamRouteAgentAnswer';

/** The agent's open conversation. */
export const useAgentChat = createConversation(streamRouteAgentAnswer);
