import { departureOf } from '../../planning/passage/usePassagePlan';
import { asksAbout, isQuestion, LEAVING, RETURNING, topicOf } from '../knowledge/subjects';
import { troubleIn } from '../knowledge/trouble';
import { plainWords } from './plainWords';
import { namesDay, timesIn } from './timesInWords';

/** A question or clause that goes on with the subject of the one before: "And on Friday?", "with the kids", "at 6 in the morning" */
const GOES_ON = /^(and|et|or|so|alors|donc|what about|how about|with|without|avec|sans|(at|a|vers) \d+)\b/;
/** "Tomorrow?" */
const IS_SHORT = /^\w+( \w+){0,2}$/;

/** The full stop in "Sat. noon" ends no clause. */
const CLAUSE_END =
  /(?!(?<=\b(?:sun|mon|tues?|wed|thu(?:rs?)?|fri|sat|dim|lun|mar|mer|jeu|ven|sam))\.)[.,;:!?]+(?=\s|$)|\b(?:if|si|s['’]il|because|car|so that|now that|maintenant que)\b/i;

/** When the boat must be somewhere, up to where the question comes back to leaving. */
const OTHER_TIME = new RegExp(
  `\\b(?:(?<!\\b(?:leave|go|sail|off|out|partir|part|aller|appareiller) )(?:before|avant)|by|arriv\\w*|(?:be|get) (?:back|home|there|in|at|to)|etre (?:de retour|rentres?|a)|(?:and|et) (?:${RETURNING}))\\b.*?(?=\\b(?:${LEAVING})\\b|$)`,
  'g',
);

const asksToLeave = (question: string) => asksAbout(question, 'leaving');

/** The words of the clauses on leaving, or of the whole question if it has none, and those of all its clauses. */
function clausesOf(question: string): { onLeaving: string; all: string } {
  const clauses = question.split(CLAUSE_END).map((clause) => plainWords(clause).replace(OTHER_TIME, ' '));
  const isOnLeaving = (clause: string) =>
    asksToLeave(clause) || GOES_ON.test(clause) || IS_SHORT.test(clause);
  const onLeaving = clauses.filter(isOnLeaving).join(' ');
  const others = clauses.filter((clause) => !isOnLeaving(clause));
  const all = [onLeaving, ...others].join(' ');
  return { onLeaving: onLeaving.trim() ? onLeaving : all, all };
}

/**
 * The words of a question that tell when the boat leaves: not those of "will it blow on Friday?" after "If I leave tomorrow". The others
 * count where these name no day, as in "High water is at 11:30 tomorrow, can I leave at 9?"
 */
function wordsOnLeaving(question: string): string {
  const { onLeaving, all } = clausesOf(question);
  return namesDay(onLeaving) ? onLeaving : all;
}

const isOnPassage = (question: string) => asksToLeave(question) || topicOf(question) === 'passages';

/** Whether a text asks something or names a time, unlike "no pulse". */
const isOnDeparture = (text: string, words: string) =>
  isQuestion(text) ||
  namesDay(words) ||
  /\d/.test(words) ||
  asksAbout(text, 'leaving', 'passage', 'weather', 'tide');

function isFollowUp(question: string): boolean {
  const words = plainWords(question);
  const goesOn = GOES_ON.test(words) || (IS_SHORT.test(words) && isOnDeparture(question, words));
  return goesOn && topicOf(question) === 'passages';
}

/**
 * A question together with the one that it goes on with, if it is a follow-up. One about leaving goes on only with another one about
 * leaving: "Do we leave on Saturday?" can follow on anything.
 */
export function withSubject(question: string, askedBefore: readonly string[]): string {
  const trouble = troubleIn([...askedBefore.slice(-2), question].join('\n'));
  if (trouble !== null) return trouble === question ? question : `${trouble}\n${question}`;
  const subject = askedBefore.findLast((asked) => asksToLeave(asked) || !isFollowUp(asked)) ?? askedBefore[0];
  const goesOn =
    subject !== undefined &&
    isFollowUp(question) &&
    (asksToLeave(subject) || !asksToLeave(question)) &&
    troubleIn(subject) === null; // "We are aground", then "Too windy tomorrow?"
  return goesOn ? `${subject}\n${question}` : question;
}

/**
 * The departures that a question names, as in "Is it safe to leave tomorrow?", or in "And on Friday?" after such a question: several if
 * it compares them. None if it names none: the answer then says that it is about the planned one. Null if it names a time that isn't
 * understood.
 */
export function askedDepartures(
  question: string,
  {
    nowMs,
    plannedMs,
    askedBefore,
  }: { nowMs: number; plannedMs: number | null; askedBefore: readonly string[] },
): number[] | null {
  const asked = withSubject(question, askedBefore);
  if (!isOnPassage(asked)) return [];
  const words = wordsOnLeaving(question);
  // "And at 18:00?" or "Would 9 am be better?" after "Can I leave on Saturday?"
  const wordsBefore = namesDay(words)
    ? ''
    : askedBefore.filter(isOnPassage).map(wordsOnLeaving).findLast(namesDay);
  const context = { nowMs, plannedMs, wordsBefore };
  // "We have been here for three days. Can we leave?" is clear.
  if (timesIn(clausesOf(question).onLeaving, context) === null) return null;
  const times = timesIn(words, context) ?? [];
  // "Are you sure?" is about the departure of the question before.
  if (times.length === 0 && asked !== question && !namesDay(words))
    return askedDepartures(askedBefore.at(-1) ?? '', {
      nowMs,
      plannedMs,
      askedBefore: askedBefore.slice(0, -1),
    });
  const departures = times.map((departureMs) => departureOf({ departureMs }, nowMs));
  return [...new Set(departures)].sort((a, b) => a - b);
}
