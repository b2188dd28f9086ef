import { messageOf } from '../messageOf';

/** Message of the error of a search for a way that has reached its limit. The worker passes on only an error's message. */
export const GAVE_UP = 'There are too many places to look at on the way';

/** Whether a search for a way has reached its limit, rather than failed. */
export const hasGivenUp = (error: unknown): boolean => messageOf(error) === GAVE_UP;
