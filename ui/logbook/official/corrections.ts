/*
 * Turns the replaced versions of an entry or a voyage into sentences that tell when something was
 * corrected and what stood there before. Two tables of facts define which values are compared,
 * under which label and in which order. One generic function goes through a table, compares each
 * version with its successor as text, and works for both kinds. Nothing is stored here: the
 * sentences are derived anew from "earlier" for the requested language.
 */
import { localTime } from '../../core/i18n/clock';
import { formatDate, formatNumber } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';
import { lookUp, type Text } from '../../core/i18n/texts';
import { DOUGLAS_SEA_STATE_LABELS } from '../../core/i18n/weatherNames';
import {
  AIR_FIELDS,
  ENGINE_FIELDS,
  NAVIGATION_FIELDS,
  type NumberField,
  WATER_FIELDS,
  WIND_FIELDS,
} from './numberFields';
import {
  type DavivuFacts,
  type EntryFacts,
  formatLatDms,
  formatLngDms,
  NONE,
  type OfficialLogEntry,
  type OfficialLogSession,
} from './officialLog';
import {
  OFFICIAL_LOG_EVENT_LABELS,
  OFFICIAL_LOG_SAIL_PLAN_LABELS,
  OFFICIAL_LOG_VISIBILITY_LABELS,
  officialLog as texts,
} from './texts';

/** A value that a correction can change. */
type Fact<Facts> = readonly [
  label: Text,
  /** Returns the value as text; empty if there is none. */
  valueText: (facts: Facts, language: ContentLanguage) => string,
  /** Whether the value is normally filled in later, which doesn't count as a correction. */
  isFilledLater?: boolean,
];

const DAY = { day: '2-digit', month: '2-digit', year: 'numeric' } as const;
const MOMENT = { ...DAY, hour: '2-digit', minute: '2-digit' } as const;

/**
 * Accepts a missing label, so that a fact without a value becomes an empty text, which the
 * comparison reads as "none".
 */
const textIn = (label: Text | null | undefined, language: ContentLanguage) =>
  label ? lookUp(label, language) : '';

const numberFacts = (figures: readonly NumberField[]) =>
  figures.map(({ key, label }): Fact<EntryFacts> => {
    // Null becomes empty but 0 becomes "0", so a change from unknown to zero still counts as a
    // correction.
    const valueText = (value: number | null, language: ContentLanguage) =>
      value === null ? '' : formatNumber(value, undefined, language);
    return [label, (entry, language) => valueText(entry[key], language)];
  });

/**
 * The replaced values appear in this order, and a fact must be listed here to be mentioned at all.
 * A planned watch has no text for its sail plan; once it is corrected to a real one, the sentence
 * contains "Entry “Planned” · Sail plan —".
 */
const ENTRY_FACTS: readonly Fact<EntryFacts>[] = [
  [texts.dateTime, ({ timestamp }, language) => localTime(Date.parse(timestamp), MOMENT, language)],
  [texts.position, ({ lat, lng }) => (lat === null ? '' : `${formatLatDms(lat)} ${formatLngDms(lng)}`)],
  ...numberFacts([...NAVIGATION_FIELDS, ...WIND_FIELDS]),
  [
    texts.seaState,
    ({ seaState }, language) =>
      textIn(seaState === null ? null : DOUGLAS_SEA_STATE_LABELS[seaState], language),
  ],
  ...numberFacts(AIR_FIELDS),
  [
    texts.visibility,
    ({ visibility }, language) => textIn(visibility && OFFICIAL_LOG_VISIBILITY_LABELS[visibility], language),
  ],
  [texts.entry, ({ isPlanned }, language) => textIn(isPlanned ? texts.planned : null, language), true],
  [
    texts.sailPlan,
    ({ isPlanned, sailPlan }, language) =>
      textIn(isPlanned ? null : OFFICIAL_LOG_SAIL_PLAN_LABELS[sailPlan], language),
  ],
  ...numberFacts(ENGINE_FIELDS),
  [texts.watchLabel, ({ watch }) => watch ?? ''],
  [texts.watchLeaderLabel, ({ watchLeader }) => watchLeader],
  [texts.eventLabel, ({ event }, language) => textIn(event && OFFICIAL_LOG_EVENT_LABELS[event], language)],
  ...numberFacts(WATER_FIELDS),
  [texts.notes, ({ notes }) => notes],
];

/**
 * A bare date is parsed as midnight UTC, so it must also be formatted in UTC. In Honolulu,
 * "2026-06-12" would otherwise be printed as the 11th. An empty day stays empty.
 */
const formatDay = (day: string, language: ContentLanguage) =>
  day && formatDate(Date.parse(day), { ...DAY, timeZone: 'UTC' }, language);

/** The facts of a voyage in the official logbook, which the code calls a "davivu". */
const DAVIVU_FACTS: readonly Fact<DavivuFacts>[] = [
  [texts.departurePort, ({ departurePort }) => departurePort],
  [texts.departureDate, ({ departureDate }, language) => formatDay(departureDate, language)],
  [texts.arrivalPort, ({ arrivalPort }) => arrivalPort, true],
  [texts.arrivalDate, ({ arrivalDate }, language) => formatDay(arrivalDate, language), true],
  [texts.vesselName, ({ vesselInfo }) => vesselInfo.name],
  [texts.registration, ({ vesselInfo }) => vesselInfo.registration],
  [texts.flag, ({ vesselInfo }) => vesselInfo.flag],
  [texts.hullType, ({ vesselInfo }) => vesselInfo.hullType],
  [
    texts.length,
    ({ vesselInfo: { length } }, language) => (length ? formatNumber(length, undefined, language) : ''),
  ],
  [texts.homePort, ({ vesselInfo }) => vesselInfo.homePort],
  [texts.skipper, ({ vesselInfo }) => vesselInfo.skipper],
  [texts.crew, ({ vesselInfo }) => vesselInfo.crew.join(', ')],
];

/** Returns a sentence for each correction, with the time and the values that it replaced. */
function describeCorrections<Facts>(
  facts: readonly Fact<Facts>[],
  earlier: readonly (NoInfer<Facts> & { correctedAt: string })[],
  current: NoInfer<Facts>,
  language: ContentLanguage,
): string[] {
  return earlier.map((version, i) => {
    // Versions run from oldest to newest, and the last one was replaced by the current state. With
    // headings 250, 205 and now 206, the first sentence compares 250 with 205 and the second 205
    // with 206.
    const next = earlier[i + 1] ?? current;
    const replacedValues = facts.flatMap(([label, valueText, isFilledLater]) => {
      const oldText = valueText(version, language);
      // Texts are compared rather than values, so a difference that can't be seen in print isn't
      // reported. Filling in an empty arrival port is skipped, but changing "Horta" to another
      // port is listed.
      if (oldText === valueText(next, language) || (isFilledLater && !oldText)) return [];
      const name = lookUp(label, language);
      // A dash says that the value was missing before the correction.
      return oldText ? lookUp(texts.replacedValue, language, { name, was: oldText }) : `${name} ${NONE}`;
    });
    const correctionTime = localTime(Date.parse(version.correctedAt), MOMENT, language);
    return lookUp(texts.corrected, language, { when: correctionTime, before: replacedValues.join(' · ') });
  });
}

/**
 * The entry is itself the newest version, so it serves as the end of its own chain of earlier
 * ones.
 */
export const entryCorrections = (entry: OfficialLogEntry, language: ContentLanguage) =>
  describeCorrections(ENTRY_FACTS, entry.earlier, entry, language);

export const davivuCorrections = (session: OfficialLogSession, language: ContentLanguage) =>
  describeCorrections(DAVIVU_FACTS, session.earlier, session, language);
