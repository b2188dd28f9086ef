import { createConversation } from '../../core/kit/createConversation';
import { streamRouteAgentAnswer } from '../answer/streamRouteAgentAnswer';

export const useAgentChat = createConversation(streamRouteAgentAnswer);
