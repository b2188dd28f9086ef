import { departureOf } from '../../planning/passage/usePassagePlan';
import { topicOf } from '../knowledge/topicOf';
import { plainWords, timesIn } from './timesInWords';

const LEAVE =
  'leav(?:e|ing)|depart\\w*|set (?:off|out|sail)|cast off|wait(?:ing)?|stay in (?:port|harbour)|is it (?:safe|dangerous)|partir|pars|part|partons|partez|appareill\\w*|prendre la mer|sortir|quitter|lever l ancre|attend\\w*|rester au port|(?:est ce|c est) (?:\\w+ )?(?:sur|dangereux)';
const LEAVING = new RegExp(`\\b(?:${LEAVE})\\b`);

/** A question that goes on with the subject of the one before: "And on Friday?", "Tomorrow?" */
const FOLLOW_UP = /^((and|et|what about|how about)\b|\w+( \w+){0,2}$)/;

/** When the boat must be somewhere, up to where the question comes back to leaving. */
const OTHER_TIME = new RegExp(
  `\\b(?:before|by|avant|arriv\\w*|(?:be|get) (?:back|home|there|in|at|to)|etre (?:de retour|rentres?|a))\\b.*?(?=\\b(?:${LEAVE})\\b|$)`,
  'g',
);

/** Whether a question is about leaving, also if it names no time. */
export const asksToLeave = (question: string) => LEAVING.test(plainWords(question));

/**
 * The departures that a question names, as in "Is it safe to leave tomorrow?", or in "And on Friday?" after such a question: several if
 * it compares them. None if it names none, or only in words that aren't known: the answer then says that it is about the planned one.
 */
export function askedDepartures(
  question: string,
  { nowMs, plannedMs, askedBefore }: { nowMs: number; plannedMs: number; askedBefore: readonly string[] },
): number[] {
  const subject =
    [...askedBefore, question].findLast((asked) => !FOLLOW_UP.test(plainWords(asked))) ?? question;
  if (!asksToLeave(subject) && topicOf(subject) !== 'passages') return [];
  const times = timesIn(plainWords(question).replace(OTHER_TIME, ' '), nowMs, plannedMs);
  const departures = times.map((departureMs) => departureOf({ departureMs }, nowMs));
  return [...new Set(departures)].sort((a, b) => a - b);
}
