import { messageOf } from '../messageOf';

/**
 * Message of the error that `cheapestWay` throws when it has used up its search budget. Callers recognise the error by it, because
 * a worker passes on only the message.
 */
export const GAVE_UP = 'The search for a way by water has used up its budget';

/** Whether an error means that the search budget was used up. All other errors are real failures. */
export const hasGivenUp = (error: unknown): boolean => messageOf(error) === GAVE_UP;

/**
 * Search budget for the way to a possible refuge: enough for any within 60 miles in the densest archipelagos, one or two seconds. A
 * harbour that needs more is too far off.
 */
export const REFUGE_PLACES = 300_000;
