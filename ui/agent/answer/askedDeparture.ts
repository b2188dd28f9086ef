import { DAY_MS } from '../../../common/utcTime';
import { MONTHS } from '../../core/i18n/months';
import { textsIn } from '../../core/i18n/texts';
import { departureOf } from '../../planning/passage/usePassagePlan';
import { foldedWords } from '../knowledge/namedPlaces';

const LEAVING =
  /\b(leav(e|ing)|depart\w*|set (off|out|sail)|sail(ing)?|go|head out|cast off|safe(ly)?|partir|pars|part|partons|partez|appareill\w*|naviguer|sortir|y aller)\b/;
/** Begins a question that goes on with the subject of the one before. */
const FOLLOW_UP = /^(and|et|what about|how about)\b/;

const NOW = /\b(now|immediately|maintenant|tout de suite|immediatement)\b/;

/** The words for today, tomorrow and so on. Later ones contain words of earlier ones. */
const DAYS_AHEAD = [
  /\b(today|tonight|this (morning|afternoon|evening)|aujourd hui|ce (matin|soir)|cet apres midi)\b/,
  /\b(tomorrow|demain)\b/,
  /\b(day after tomorrow|apres demain|in (2|two) days|dans (2|deux) jours)\b/,
  /\b(in (3|three) days|dans (3|trois) jours)\b/,
];
/** From Sunday on. */
const WEEKDAYS = [
  /\b(sunday|dimanche)\b/,
  /\b(monday|lundi)\b/,
  /\b(tuesday|mardi)\b/,
  /\b(wednesday|mercredi)\b/,
  /\b(thursday|jeudi)\b/,
  /\b(friday|vendredi)\b/,
  /\b(saturday|samedi|week ?end)\b/,
];
/** The words for a part of the day, and the hour that stands for it. */
const HOURS: readonly [RegExp, number][] = [
  [/\b(morning|matin)\b/, 8],
  [/\b(afternoon|apres midi)\b/, 14],
  [/\b(noon|midday|midi)\b/, 12],
  [/\b(evening|tonight|soir)\b/, 20],
];

const monthWords = MONTHS.map((month) =>
  (['en', 'fr'] as const).flatMap((language) => foldedWords(textsIn(language)(month))).join('|'),
);
/** "2 January", "January 2nd", "le 2 janvier" */
const DATE = new RegExp(
  `\\b(\\d{1,2})(?:st|nd|rd|th|er)?(?: of)? (${monthWords.join('|')})\\b|\\b(${monthWords.join('|')}) (\\d{1,2})(?:st|nd|rd|th)?\\b`,
);

/** How many days ahead the named day is; null if none is named. */
function daysAheadIn(text: string, now: Date): number | null {
  const daysAhead = DAYS_AHEAD.findLastIndex((words) => words.test(text));
  if (daysAhead >= 0) return daysAhead;
  const weekday = WEEKDAYS.findIndex((words) => words.test(text));
  if (weekday >= 0) return (weekday - now.getDay() + 7) % 7;
  const [, dayBefore, monthAfter, monthBefore, dayAfter] = DATE.exec(text) ?? [];
  const name = monthAfter ?? monthBefore;
  if (!name) return null;
  const month = monthWords.findIndex((words) => words.split('|').includes(name));
  const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate());
  const date = new Date(now.getFullYear(), month, Number(dayBefore ?? dayAfter));
  if (date < midnight) date.setFullYear(date.getFullYear() + 1);
  return Math.round((date.getTime() - midnight.getTime()) / DAY_MS);
}

/**
 * The departure that a question names, as in "Is it safe to leave tomorrow?", or in "And on Friday?" after such a question. Undefined
 * if it names none. Days are those of the sailor's clock. Without a time of day the boat leaves at that of the planned departure.
 */
export function askedDeparture(
  question: string,
  {
    nowMs,
    plannedMs,
    questionBefore = '',
  }: { nowMs: number; plannedMs: number; questionBefore?: string | undefined },
): number | undefined {
  const text = foldedWords(question).join(' ');
  if (!LEAVING.test(text) && !(FOLLOW_UP.test(text) && LEAVING.test(foldedWords(questionBefore).join(' '))))
    return undefined;
  const now = new Date(nowMs);
  const daysAhead = daysAheadIn(text, now);
  if (daysAhead === null) return NOW.test(text) ? departureOf({ departureMs: null }, nowMs) : undefined;
  const planned = new Date(plannedMs);
  const hour = HOURS.find(([words]) => words.test(text))?.[1];
  const [hours, minutes] = hour === undefined ? [planned.getHours(), planned.getMinutes()] : [hour, 0];
  const asked = new Date(now.getFullYear(), now.getMonth(), now.getDate() + daysAhead, hours, minutes);
  return departureOf({ departureMs: asked.getTime() }, nowMs);
}
