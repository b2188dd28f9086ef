import { messageOf } from '../messageOf';

/**
 * Message of the error that `cheapestWay` throws when it has used up its search budget. Callers recognise the error by it, because
 * a worker passes on only the message.
 */
export const GAVE_UP = 'The search for a way by water has used up its budget';

/** Whether an error means that the search budget was used up. All other errors are real failures. */
export const hasGivenUp = (error: unknown): boolean => messageOf(error) === GAVE_UP;
