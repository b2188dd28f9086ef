import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { MONTHS, MONTHS_ABBR } from '../../core/i18n/months';
import { textsIn } from '../../core/i18n/texts';
import { departureOf } from '../../planning/passage/usePassagePlan';
import { foldedWords } from '../knowledge/namedPlaces';

const LEAVING =
  /\b(leav(e|ing)|depart\w*|set (off|out|sail)|sail(ing)?|go|head out|cast off|safe(ly)?|dangerous|partir|pars|part|partons|partez|appareill\w*|naviguer|sortir|y (aller|va)|prendre la mer|quitter|lever l ancre|dangereux)\b/;
/** A question that goes on with the subject of the one before: "And on Friday?", "Tomorrow?" */
const FOLLOW_UP = /^((and|et|what about|how about)\b|\w+( \w+){0,2}$)/;

const NOW = /\b(now|immediately|maintenant|tout de suite|immediatement)\b/;

/** With a day: that isn't when the boat leaves. */
const BEFORE = /\b(before|by|avant)\b/;

/** The words for today, tomorrow and so on. Later ones contain words of earlier ones. */
const DAYS_AHEAD = [
  /\b(today|tonight|overnight|this (morning|afternoon|evening)|aujourd hui|ce (matin|soir)|cet apres midi|cette nuit)\b/,
  /\b(tomorrow|demain)\b/,
  /\b(day after tomorrow|apres demain)\b/,
];
/** "in 4 days", "dans une semaine" */
const IN_DAYS = /\b(?:in|dans) (\w+) (?:(days?|jours?)|weeks?|semaines?)\b/;
/** "in 6 hours", "dans une heure" */
const IN_HOURS = /\b(?:in|dans) (\w+?) ?(?:h|hours?|heures?)\b/;
/** From one on. */
const NUMBERS = [
  /^(an?|one|une?)$/,
  /^(two|deux)$/,
  /^(three|trois)$/,
  /^(four|quatre)$/,
  /^(five|cinq)$/,
  /^six$/,
  /^(seven|sept)$/,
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
  [/\b(midnight|minuit)\b/, 24],
  [/\b(morning|matin)\b/, 8],
  [/\b(afternoon|apres midi)\b/, 14],
  [/\b(noon|midday|midi)\b/, 12],
  [/\b(evening|tonight|soir)\b/, 20],
  [/\b(night|overnight|nuit)\b/, 22],
];
/** "at 18:00", "at 6 pm", "à 18 h 30", but not "at 6 knots" */
const CLOCK =
  /\b(?:at|a|around|vers) ([01]?\d|2[0-3])(?: ?(?:h|heures?|o clock))?(?: ?([0-5]\d))?(?: ?([ap]m))?\b(?! (?:kn|kts?|knots?|noeuds?|nm|miles?|milles?|m|met(?:re|er)s?|feet|foot|ft|hours?|days?|jours?|years?|degrees?|degres?)\b)/;
/** As the program shows the times of a passage. */
const UTC = /\b(utc|gmt)\b/;
const MINUTE_MS = 60_000;
/** Words for a day that isn't known: a time of day beside them isn't that of today. */
const LATER = /\b(next|prochaine?|weeks?|semaines?|fortnight|quinzaine|months?|mois)\b/;

const monthWords = MONTHS.map((month, i) =>
  [month, MONTHS_ABBR[i] ?? month]
    .flatMap((name) => (['en', 'fr'] as const).flatMap((language) => foldedWords(textsIn(language)(name))))
    .join('|'),
);
/** "2 January", "January 2nd", "le 2 janvier" */
const DATE = new RegExp(
  `\\b(\\d{1,2})(?:st|nd|rd|th|er)?(?: of)? (${monthWords.join('|')})\\b|\\b(${monthWords.join('|')}) (\\d{1,2})(?:st|nd|rd|th)?\\b`,
);

/** 0 for a word that is no number. */
const numberIn = (word: string) => Number(word) || NUMBERS.findIndex((words) => words.test(word)) + 1;

/** How many days ahead the days are that a text names. */
function daysAheadIn(text: string, now: Date): number[] {
  const daysAhead = DAYS_AHEAD.findLastIndex((words) => words.test(text));
  const others = text.replace(DAYS_AHEAD[daysAhead] ?? '', '');
  if (daysAhead >= 0) return [daysAhead, ...daysAheadIn(others, now)];
  const [, count = '', day] = IN_DAYS.exec(text) ?? [];
  const number = numberIn(count);
  if (number > 0) return [day ? number : 7 * number];
  const [, dayBefore, monthAfter, monthBefore, dayAfter] = DATE.exec(text) ?? [];
  const name = monthAfter ?? monthBefore;
  if (name) {
    const month = monthWords.findIndex((words) => words.split('|').includes(name));
    const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate());
    const date = new Date(now.getFullYear(), month, Number(dayBefore ?? dayAfter));
    if (date < midnight) date.setFullYear(date.getFullYear() + 1);
    return [Math.round((date.getTime() - midnight.getTime()) / DAY_MS)];
  }
  return WEEKDAYS.flatMap((words, weekday) => {
    if (!words.test(text)) return [];
    const days = (weekday - now.getDay() + 7) % 7;
    return [days === 0 && /\b(next|prochain)\b/.test(text) ? 7 : days];
  });
}

/** The time of day that a question names, as hours and minutes. */
function clockIn(text: string): [number, number] | null {
  const [, hours, minutes = 0, half] = CLOCK.exec(text) ?? [];
  if (hours) return [(Number(hours) % (half ? 12 : 24)) + (half === 'pm' ? 12 : 0), Number(minutes)];
  const hour = HOURS.find(([words]) => words.test(text))?.[1];
  return hour === undefined ? null : [hour, 0];
}

/**
 * The departure that a question names, as in "Is it safe to leave tomorrow?", or in "And on Friday?" after such a question. Undefined
 * if it names none, several days, or words that aren't known: the answer then says that it is about the planned one. Days and hours are those of
 * the sailor's clock. Without a time of day the boat leaves at that of the planned departure, without a day at the next such time.
 */
export function askedDeparture(
  question: string,
  { nowMs, plannedMs, askedBefore }: { nowMs: number; plannedMs: number; askedBefore: readonly string[] },
): number | undefined {
  const questions = [...askedBefore, question].map((asked) => foldedWords(asked).join(' '));
  const text = questions.at(-1) ?? '';
  const subject = questions.findLast((asked) => LEAVING.test(asked) || !FOLLOW_UP.test(asked));
  if (!subject || !LEAVING.test(subject)) return undefined;
  if (NOW.test(text)) return departureOf({ departureMs: null }, nowMs);
  const hoursAhead = numberIn(IN_HOURS.exec(text)?.[1] ?? '');
  if (hoursAhead > 0) return departureOf({ departureMs: null }, nowMs + hoursAhead * HOUR_MS);
  const now = new Date(nowMs);
  const [daysAhead, ...otherDays] = new Set(daysAheadIn(text, now));
  const isNextTime = daysAhead === undefined && CLOCK.test(text) && !LATER.test(text);
  if (daysAhead === undefined ? !isNextTime : otherDays.length > 0 || BEFORE.test(text)) return undefined;
  const planned = new Date(plannedMs);
  const [hours, minutes] = clockIn(text) ?? [planned.getHours(), planned.getMinutes()];
  const timeOn = (days: number) => {
    const time = new Date(now.getFullYear(), now.getMonth(), now.getDate() + days, hours, minutes);
    return time.getTime() - (UTC.test(text) ? time.getTimezoneOffset() * MINUTE_MS : 0);
  };
  const departureMs = timeOn(daysAhead ?? 0);
  return departureOf({ departureMs: isNextTime && departureMs < nowMs ? timeOn(1) : departureMs }, nowMs);
}
