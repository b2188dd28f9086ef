import { departureOf } from '../../planning/passage/usePassagePlan';
import {
  asksAbout,
  asksForBadWeather,
  isOnProgram,
  isQuestion,
  LEAVING,
  RETURNING,
  topicOf,
} from '../knowledge/subjects';
import { troubleIn } from '../knowledge/trouble';
import { plainWords } from './plainWords';
import { hasUnreadTime, isOnlyTime, namesDay, timesIn } from './timesInWords';

/** A question or clause that goes on with the subject of the one before: "And on Friday?", "with the kids", "at 6 in the morning" */
const GOES_ON = /^(and|et|or|so|alors|donc|what about|how about|with|without|avec|sans|(at|a|vers) \d+)\b/;
/** "Tomorrow?" */
const IS_SHORT = /^\w+( \w+){0,2}$/;

/** The full stop in "Sat. noon" ends no clause. */
const CLAUSE_END =
  /(?!(?<=\b(?:sun|mon|tues?|wed|thu(?:rs?)?|fri|sat|dim|lun|mar|mer|jeu|ven|sam))\.)[.,;:!?]+(?=\s|$)|\b(?:if|si|s['’]il|because|car|so that|now that|maintenant que)\b/i;

const DEPART =
  'leav(?:e|ing)|go(?:ing)?|sail(?:ing)?|off|out|away|part|pars|partir|partons|aller|appareill\\w*|depart\\w*';
/** When the boat must be somewhere, up to where the question comes back to leaving: "before dark", but not after "leave". */
const OTHER_TIME = new RegExp(
  `\\b(?:(?<!\\b(?:${DEPART})\\b.*)(?:before|avant|by)|arriv\\w*|(?:be|get) (?:back|home|there|in|at|to)|etre (?:de retour|rentres?|a)|(?:and|et) (?:${RETURNING}))\\b.*?(?=\\b(?:${LEAVING})\\b|$)`,
  'g',
);
/** "back on Sunday" after "Leaving on Saturday" */
const WAY_BACK = new RegExp(`\\b(?:back|home|${RETURNING})\\b.*?(?=\\b(?:${LEAVING})\\b|$)`);

const asksToLeave = (question: string) => asksAbout(question, 'leaving');

/** The plain words of a question's clauses, without when the boat must be somewhere or comes back. */
function clausesOf(question: string): string[] {
  const clauses: string[] = [];
  for (const clause of question.split(CLAUSE_END)) {
    const words = plainWords(clause).replace(OTHER_TIME, ' ');
    const before = [...clauses, words.slice(0, Math.max(0, words.search(WAY_BACK)))].join(' ');
    clauses.push(namesDay(before) ? words.replace(WAY_BACK, ' ') : words);
  }
  return clauses;
}

/**
 * The clauses of a question that tell when the boat leaves: not "will it blow on Friday?" after "If I leave tomorrow". The others count
 * where those on leaving name no day, as in "High water is at 11:30 tomorrow, can I leave at 9?"
 */
function clausesOnLeaving(question: string): { onLeaving: string[]; telling: string[] } {
  const clauses = clausesOf(question);
  const isOnLeaving = (clause: string) =>
    asksToLeave(clause) || GOES_ON.test(clause) || IS_SHORT.test(clause) || isOnlyTime(clause);
  const first = clauses.filter(isOnLeaving);
  const all = [...first, ...clauses.filter((clause) => !isOnLeaving(clause))];
  const onLeaving = first.join('').trim() ? first : all;
  return { onLeaving, telling: namesDay(onLeaving.join(' ')) ? onLeaving : all };
}

const joined = (clauses: readonly string[]) => clauses.join(' ').replace(/ +/g, ' ');
const wordsOnLeaving = (question: string) => joined(clausesOnLeaving(question).telling);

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

/** Whether a question, or the one that it goes on with, is about the weather on the way, not about leaving: "Is it calm on Sunday?" */
export function asksForConditions(question: string, askedBefore: readonly string[]): boolean {
  if (asksForBadWeather(question)) return true;
  if (asksAbout(question, 'leaving', 'returning', 'turning', 'harbours', 'shelter', 'staying', 'here'))
    return false;
  if (asksAbout(question, 'conditions')) return !isOnProgram(question) && troubleIn(question) === null;
  const [before, ...earlier] = askedBefore.toReversed();
  return before !== undefined && isFollowUp(question) && asksForConditions(before, earlier.toReversed());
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
  const { onLeaving, telling } = clausesOnLeaving(question);
  if (onLeaving.some(hasUnreadTime) || timesIn(joined(onLeaving), context) === null) return null;
  // "We have been here for three days. Can we leave?" is clear.
  const times = timesIn(words, context) ?? [];
  if (times.length > 0 && telling.some(hasUnreadTime)) return null;
  // "Are you sure?" is about the departure of the question before.
  if (times.length === 0 && asked !== question && !namesDay(words) && !asksForBadWeather(question))
    return askedDepartures(askedBefore.at(-1) ?? '', {
      nowMs,
      plannedMs,
      askedBefore: askedBefore.slice(0, -1),
    });
  const departures = times.map((departureMs) => departureOf({ departureMs }, nowMs));
  return [...new Set(departures)].sort((a, b) => a - b);
}
